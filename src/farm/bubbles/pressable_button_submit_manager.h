#pragma once

#include <cstdint>
#include <functional>
#include <string>
#include <vector>

#include "data/ids.h"
#include "engine/base/shared.h"
#include "engine/input/picking.h"
#include "engine/render/sprite_renderer.h"
#include "engine/scene/object.h"
#include "farm/jobs/job_table.h"
#include "items/item.h"

namespace tundrel {

class BaseRoom;
class Building;

/// A bubble over a room or a character that wants to be tapped.
class PressButtonUI : public engine::Component {
public:
    int Priority = 1;  // 0 gets the tap first
    engine::Ref<engine::BoxCollider> ClickCollider;
    engine::Ref<engine::SpriteRenderer> ButtonImage, BackGroundIndicator;

    engine::Shared<Item> spawnable;  // whose body it floats over
    uint DynamicID = 0;              // of a character; 0 for a room
    GridId GridID;
    RoomId RoomID;
    int EventType = 0;
    uint EventData = 0, EventData2 = 0;

    bool IsFull = false;
    void SetFull(bool isFull);  ///< pale, with a full line: nothing more fits into the storage room
    bool IsUnder(const engine::Ray& tap) const { return ClickCollider && ClickCollider->Hit(tap); }
    void SetPicture(const std::string& sprite);

private:
    void Created() override;

    BOOST_DESCRIBE_CLASS(PressButtonUI, (engine::Component),
                         (Priority, ClickCollider, ButtonImage, BackGroundIndicator), (), ())
};

/// Stays over a room or over somebody's head.
class FollowObject : public engine::Component {
public:
    engine::Ref<engine::Object> target;
    engine::Vec3 Offset{0};
    bool ForceZOffsetPos = false;  // that depth, wherever the target stands
    void StayOver(const BaseRoom& room, engine::Vec3 fromItsMiddle = engine::Vec3(0));
    void UpdatePos();

private:
    void LateFrame() override { UpdatePos(); }

    BOOST_DESCRIBE_CLASS(FollowObject, (engine::Component), (Offset, ForceZOffsetPos), (), ())
};

/// All bubbles of the farm: for what is ready, for wishes, and for stories. One for each room and character.
class PressableButtonSubmitManager : public engine::Component {
public:
    static inline engine::Ref<PressableButtonSubmitManager> Instance;

    bool ClickOnButton();                        ///< a bubble took the tap
    bool ClickOnFinished(const Building& room);  ///< its builders are ready, and the tap lets them go
    void AddPressableToRoom(const engine::Shared<Item>& room, GridId grid, RoomId id, int EventType, uint eventData,
                            uint eventData2);
    void AddDynamicPressable(UniqueId id, int EventType, uint eventData, uint eventData2);
    void AddActivityPressable(const engine::Object& prototype, const engine::Shared<Item>& item, int EventType);
    void AddStoryPressable(const engine::Object& prototype, const engine::Shared<Item>& item);

    void RemoveDynamicSubmitButton(UniqueId id);
    void RemoveRoomSubmitButton(GridId grid, RoomId room);
    void RemoveDynamicAcitvityButton(UniqueId id, bool ResetActivity);
    void RemoveRoomAcitvityButton(GridId grid, RoomId room, bool ResetActivity);
    void RemoveStoryButton(UniqueId id);
    bool HasAllreadySubmitButton(UniqueId id) const;
    bool HasAllreadySubmitButtonByRoom(GridId grid, RoomId room) const;

    const std::vector<engine::Ref<PressButtonUI>>& PressButtonUIs() const { return pressButtonUIs; }

    /// Hands out what is ready, without a tap: somebody leaves the room.
    void TriggerCompleteButtonDynamic(UniqueId id, GridId grid, RoomId room);
    void SpawnResourceItemParticle(const std::string& itemType, int level);

    void ResetAllButton();
    void EnableButtons() { SetShown(true); }
    void DisableButtons() { SetShown(false); }
    void HideBehindPaper(bool on);  ///< besides: those who stay away come back only when both allow it

    static float EmoteScale(float cameraZ);  ///< from afar they are larger
    /// Signs don't grow on the screen any more when the view is nearer than this.
    static float NearScale(float cameraZ, float nearest);

private:
    using Bubbles = std::vector<engine::Ref<PressButtonUI>>;

    void Created() override;
    void Frame() override;
    PressButtonUI* AddOver(Bubbles& list, const engine::Object& prototype, const engine::Shared<Item>& item,
                           engine::Vec3 beside = engine::Vec3(0));
    void RemoveActivity(const std::function<bool(const PressButtonUI&)>& fits, bool reset);
    void ShowFull(const Building& generator);
    void SetShown(bool on);

    bool ClickOnStory(const engine::Ray& tap);
    bool ClickOnActivity(const engine::Ray& tap);
    void CollectFromCreature(PressButtonUI& bubble);
    bool CollectFromRoom(PressButtonUI& bubble, bool isTap);
    void AnswerWhoeverLeaves(UniqueId id, GridId grid, RoomId room);
    void CompleteForCreature(PressButtonUI& bubble);
    void CompleteForRoom(PressButtonUI& bubble);
    void TakeOut(PressButtonUI& bubble);
    std::vector<uint> TakeReadyJobs(const Building& room, RoomProcess process);

    Bubbles pressButtonUIs, pressButtonAcitvity, pressButtonStory;
    bool m_isShown = true, m_isBehindPaper = false;
    std::int64_t LastRemovedTick = 0;  // a room's next bubble comes half a second after the last tap
};

}  // namespace tundrel
