#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "core/activity_queue_element.h"
#include "data/ids.h"
#include "engine/base/shared.h"
#include "engine/scene/object.h"
#include "farm/jobs/job_table.h"
#include "items/item.h"

namespace tundrel {

/// A kind of activity: its sign and its times. In layouts "type:subtype:category:sign:start:reset", such as
/// "5:0:0:Slice:90:1800".
struct ActivitySetup {
    int EventType = 0, SubType = 0, EventCategory = 0;  // category 0 is a room, 1 an alpaca
    std::string ClickableObject;                        // below the template farm/Calls
    int SecsToStart = 0, SecsToReset = 0;               // both from when it was queued
};
bool FromText(std::string_view text, ActivitySetup& setup);

/// Little games that the farm invites to, some time after something was collected. One of each kind at a time.
class FarmActivityManager : public engine::Component {
public:
    static engine::Ref<FarmActivityManager> Instance;
    static constexpr int Shearing = int(DynamicProcess::Shearing), Producing = int(RoomProcess::GenerateResources);

    void CheckEvent(const engine::Shared<Item>& item, int eventType);           ///< it was collected there
    void TriggerFarmActivity(const engine::Shared<Item>& item, int eventType);  ///< its sign was tapped
    void ResetActivity(const Item& item, int eventType);                        ///< its sign has gone
    void ResetActivity(int eventType, int eventCategory, int subType);
    void RemoveActivityByID(UniqueId id);  ///< of that room or alpaca, with its sign
    bool hasTypeInQueue(int eventType, int eventCategory, int subType) const;

private:
    void Created() override;
    void Frame() override;
    void Destroyed() override;
    const ActivitySetup* SetupOf(int eventType, int eventCategory) const;
    const engine::Object* GetClickableObjectbyType(int eventType, int eventCategory, const Item& item) const;
    void Queue(const Item& item, int eventType, int eventCategory, int subType);
    void Complete(int eventType, int eventCategory, int subType);
    void StartEvent(const engine::Shared<Item>& item, int eventType);

    std::vector<ActivitySetup> activityButtons;
    float GlobalLockSecs = 60;  // between two signs
    float m_globalLockCounter = 0, updateTick = 0;

    BOOST_DESCRIBE_CLASS(FarmActivityManager, (engine::Component), (), (), (activityButtons, GlobalLockSecs))
};

}  // namespace tundrel
