#include "core/calls.h"

#include "core/event_bus.h"
#include "farm/input/base_handler.h"
#include "items/kinds/building.h"

namespace tundrel {

using FarmOrMap = BaseHandler::BaseUpdateState;

void LookAt(engine::Vec3 place, std::function<void()> arrived) {
    Bus::TriggerEventGeneric(EventName::BlendToPosition,
                             {EventArgSpec(std::vector{place}), EventArgSpec(std::move(arrived))});
}

void LookAt(engine::Vec3 place, float seconds) {
    Bus::TriggerEventGeneric(EventName::BlendToPosition, {EventArgSpec(std::vector{place}, {.valueFloat = seconds})});
}

void GoToFarm() {
    Bus::TriggerEventWithID(EventName::SwitchBaseUpdateState_WithIdx, int(FarmOrMap::BaseSimulationUpdate));
}

void GoToWorldMap() {
    Bus::TriggerEventWithID(EventName::SwitchBaseUpdateState_WithIdx, int(FarmOrMap::OverWorldMapUpdate));
}

void SetFarmState(BaseState state) { Bus::TriggerEventWithID(EventName::SetState, int(state)); }

void SelectRoom(const Building& room) {
    Bus::TriggerEventGeneric(
        EventName::SelectBuildingRoom,
        {EventArg{.ID = room.GridID, .valueString = room.ItemTypeName(), .valueInt = room.GetRoomID()}});
}

void SelectNoRoom() { Bus::TriggerEventGeneric(EventName::SelectBuildingRoom, EventArgs(EventArg{})); }

void ShowReward(std::vector<engine::Shared<Item>> things, const std::string& box) {
    Bus::TriggerEventGeneric(EventName::OpenRewardPanel,
                             {EventArgSpec(std::move(things), {.valueString = box, .valueBool = !box.empty()})});
}

}  // namespace tundrel
