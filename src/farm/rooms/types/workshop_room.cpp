#include "farm/rooms/types/workshop_room.h"

#include <algorithm>

#include "core/event_bus.h"
#include "economy/gamedata_handler.h"
#include "engine/scene/type.h"
#include "farm/jobs/process_manager.h"
#include "items/inventory.h"
#include "items/kinds/building.h"
#include "items/kinds/useables_loadout.h"

namespace tundrel {

namespace {

const engine::KnownType<WorkshopRoom> knownWorkshop;
const engine::KnownType<ResearchRoom> knownResearch;

struct Workshop {
    const char* room;
    EventName panel;
    RoomActionsData action;
};
const Workshop workshops[] = {
    {"DecorationWorkshop", EventName::OpenDecorationCraftingUI, {"DecorationWorkshop", "icon-build"}},
    {"Spindle", EventName::OpenSpindleCraftingUI, {"Spindle", "item-Yarn"}},
    {"HeavySpindle", EventName::OpenCraftingUI, {"HeavySpindle", "item-Yarn"}},
    {"Knittery", EventName::OpenCraftingUI, {"Knittery", "item-Socks"}},
    {"Stitchery", EventName::OpenCraftingUI, {"Stitchery", "item-Pillow"}},
    {"Tailor", EventName::OpenCraftingUI, {"Tailor", "item-Pullover"}},
    {"Weavery", EventName::OpenCraftingUI, {}},  // has no button
    {"Research", EventName::OpenUseablesCraftingUI, {"Research", "icon-flask"}},
};

const Workshop* Find(const Building& building) {
    const auto found = std::ranges::find(workshops, building.ItemTypeName(), &Workshop::room);
    return found == std::end(workshops) ? nullptr : &*found;
}

}  // namespace

const RoomActionsData* WorkshopRoom::GetProduceData() const {
    const auto* workshop = IsBuilt() ? Find(*m_buildingData) : nullptr;
    return workshop && !workshop->action.ActionName.empty() ? &workshop->action : nullptr;
}

void WorkshopRoom::StartProduce() {
    if (const auto* workshop = Find(*m_buildingData))
        Bus::TriggerEventGeneric(workshop->panel, {EventArgSpec(m_buildingData)});
}

std::vector<IDRef> ResearchRoom::GetProcesses() const {
    return ProcessManager::Instance->GetProcessesByRoom(GridID, RoomID, true);
}

void ResearchRoom::Upgrade(bool InstantUpgrade) {
    PreUpgrade(InstantUpgrade);
    auto& inventory = Inventory::Instance();
    const uint places = uint(GamedataHandler::GetUseableRoomInfo(m_buildingData->Level()).SlotSize);
    if (const auto loadout = inventory.OwnLoadout(); loadout && InstantUpgrade)
        if (loadout->Level() < places) loadout->ChangeLevel(places);
    inventory.SaveInventory(false);
}

}  // namespace tundrel
