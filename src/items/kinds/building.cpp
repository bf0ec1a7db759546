#include "items/kinds/building.h"

#include <algorithm>

#include "core/event_bus.h"
#include "engine/data/json.h"
#include "items/inventory.h"
#include "items/kinds/stored_text.h"

namespace tundrel {

static const Item::Kind kind{Item::BUILDINGTYPE, Item::TYPEBUILDING, &Building::Read, &Building::Read};

Building::Building(uint level, const std::string& typeName, InventoryOwner owner)
    : Item(level, typeName, owner),
      GridIndicies(std::make_shared<std::vector<int>>()),
      roomInformation(std::make_shared<RoomInformation>()),
      combinedRooms(std::make_shared<std::vector<int>>()) {}

engine::Shared<Building> Building::Create(uint uniqueID, uint level, const std::string& typeName, bool validate,
                                          InventoryOwner owner) {
    auto building = std::make_shared<Building>(level, typeName, owner);
    building->Store(uniqueID, validate);
    KVREventManager::TriggerEvent(EventName::UpdateUI);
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

// --- Saved games

std::vector<std::string> Building::ItemToPairs() const {
    auto pairs = Item::ItemToPairs();
    pairs.push_back(Pair(ITEMTYPE, TYPEBUILDING));
    pairs.push_back(Pair(GRIDID, GridID));
    pairs.push_back(PairFlag(BUILDINGSTATE, IsBuilded));
    pairs.push_back(Pair(BUILDINGINFORMATION, roomInformation->ToString()));
    pairs.push_back(Pair(GRIDINDEX, stored::Join(*GridIndicies, Datasep)));
    return pairs;
}

IBM Building::GetIBM() const {
    IBM record = Item::GetIBM();
    record.IT = BUILDINGTYPE;
    record.iD = {GridID, IsBuilded};
    record.sD = {roomInformation->ToString(), stored::Join(*GridIndicies, Datasep)};
    return record;
}

engine::Shared<Item> Building::Read(const ItemInfo& pairs) {
    const stored::Head saved(pairs);
    auto building = Create(saved.uniqueID, saved.level, saved.typeName, false, saved.owner);
    building->AssignedUniqueID = GetValue<uint>(ASSIGNEDUNIQUEID, pairs);
    building->GridID = GetValue<int>(GRIDID, pairs);
    building->IsBuilded = GetValue<bool>(BUILDINGSTATE, pairs);
    if (const auto old = GetValue(BUILDINGINFORMATION_OLD, pairs); !old.empty())
        *building->roomInformation = engine::json::Read<RoomInformation>(old).value_or(RoomInformation{});
    if (const auto text = GetValue(BUILDINGINFORMATION, pairs); !text.empty()) building->roomInformation->SetData(text);
    *building->GridIndicies = stored::Numbers(GetValue(GRIDINDEX, pairs), Datasep);
    return building;
}

engine::Shared<Item> Building::Read(const IBM& record, const std::string& typeName, bool) {
    auto building = Create(record.UI, record.L, typeName, false, record.O);
    building->AssignedUniqueID = record.AI;
    building->GridID = record.Int(0);
    building->IsBuilded = record.Int(1) == 1;
    if (!record.Text(0).empty()) building->roomInformation->SetData(record.Text(0));
    *building->GridIndicies = stored::Numbers(record.Text(1), Datasep);
    return building;
}

}  // namespace tundrel
