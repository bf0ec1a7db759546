#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "data/ids.h"
#include "engine/base/shared.h"
#include "engine/input/picking.h"
#include "engine/render/sprite_renderer.h"
#include "engine/scene/object.h"
#include "items/item.h"

namespace tundrel {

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
    void SetFull(bool isFull);  ///< red: nothing more fits into the storage room

    BOOST_DESCRIBE_CLASS(PressButtonUI, (engine::Component),
                         (Priority, ClickCollider, ButtonImage, BackGroundIndicator), (), ())
};

/// Stays over somebody's head.
class FollowObject : public engine::Component {
public:
    engine::Ref<engine::Object> target;
    engine::Vec3 Offset{0};
    bool ForceZOffsetPos = false;
    void UpdatePos();

    BOOST_DESCRIBE_CLASS(FollowObject, (engine::Component), (Offset, ForceZOffsetPos), (), ())
};

/// All bubbles of the farm: for what is ready, for wishes, and for stories. One for each room and character.
class PressableButtonSubmitManager : public engine::Component {
public:
    static engine::Ref<PressableButtonSubmitManager> Instance;

    bool ClickOnButton();  ///< a bubble took the tap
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

    /// Hands out what is ready, without a tap: somebody leaves the room.
    void TriggerCompleteButtonDynamic(UniqueId id, GridId grid, RoomId room);
    void SpawnResourceItemParticle(const std::string& itemType, int level);

    void ResetAllButton();
    void EnableButtons() { Show(true); }
    void DisableButtons() { Show(false); }

private:
    void Created() override;
    PressButtonUI& AddBubble(int EventType, uint eventData, uint eventData2);
    void Show(bool on);

    using Bubbles = std::vector<engine::Ref<PressButtonUI>>;
    Bubbles pressButtonUIs, pressButtonAcitvity, pressButtonStory;
    std::int64_t LastRemovedTick = 0;  // a room's next bubble comes half a second after the last tap
};

}  // namespace tundrel
