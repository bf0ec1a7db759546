#include "items/kinds/building.h"

#include "core/event_bus.h"
#include "engine/data/json.h"
#include "items/inventory.h"
#include "items/saved_kind.h"

namespace tundrel {

Building::Building(uint level, const std::string& typeName, InventoryOwner owner)
    : Item(level, typeName, owner),
      GridIndicies(std::make_shared<std::vector<int>>()),
      roomInformation(std::make_shared<RoomInformation>()),
      combinedRooms(std::make_shared<std::vector<int>>()) {}

engine::Shared<Building> Building::Create(uint uniqueID, uint level, const std::string& typeName, bool validate,
                                          InventoryOwner owner) {
    auto building = std::make_shared<Building>(level, typeName, owner);
    building->Store(uniqueID, validate);
    Bus::TriggerEvent(EventName::UpdateUI);
    return building;
}

engine::Shared<Building> Building::CreateEditCopy(const Building& source, InventoryOwner owner) {
    auto copy = std::make_shared<Building>(source.Level(), source.ItemTypeName(), owner);
    copy->GridIndicies = source.GridIndicies;
    copy->roomInformation = std::make_shared<RoomInformation>(*source.roomInformation);
    copy->GridID = source.GridID;
    copy->IsBuilded = source.IsBuilded;
    copy->Store(0, true);
    return copy;
}

void Building::Delete() {
    Item::Delete();
    DestroyItem();
}

int Building::GetUsedCells() const {
    return m_controllerRoom == GetRoomID() ? int(combinedRooms->size() * GridIndicies->size()) : 0;
}

bool Building::IsNotOnUpgrade() const { return IsBuilded && !HasUpgradeRunning(); }

engine::Shared<Building> FindRoom(const std::string& type) {
    const auto rooms = Inventory::Instance().GetItemByName(type, InventoryOwner::Me);
    return rooms.empty() ? nullptr : engine::Cast<Building>(rooms.front());
}

// --- Saved games

const SavedKind Building::Saved{BUILDINGTYPE,
                                TYPEBUILDING,
                                &SavedKind::New<Building>,
                                {{GRIDID, iD[0], &Building::GridID},
                                 {BUILDINGSTATE, iD[1], &Building::IsBuilded},
                                 SavedField::Older(BUILDINGINFORMATION_OLD, NoPlace, &Building::roomInformation),
                                 {BUILDINGINFORMATION, sD[0], &Building::roomInformation},
                                 {GRIDINDEX, sD[1], &Building::GridIndicies}}};

}  // namespace tundrel
