#pragma once

#include <memory>
#include <string>
#include <utility>
#include <vector>

#include "data/ids.h"
#include "engine/base/shared.h"
#include "items/item.h"
#include "items/kinds/room_information.h"
#include "items/spawnable.h"

namespace tundrel {

/// A room on a grid, as it is owned and saved. Equal neighbours form a group that one of them controls.
class Building : public Item, public Spawnable {
public:
    Building(uint level, const std::string& typeName, InventoryOwner owner);
    static engine::Shared<Building> Create(uint uniqueID, uint level, const std::string& typeName, bool validate,
                                           InventoryOwner owner);
    /// The same room for another owner, such as its stand-in while the farm is edited. It shares the cells of its
    /// source.
    static engine::Shared<Building> CreateEditCopy(const Building& source, InventoryOwner owner);

    static bool IsField(const std::string& type) { return type.find("Field") != type.npos; }
    static bool IsStairs(const std::string& type) { return type.find("Stairs") != type.npos; }
    bool IsField() const { return IsField(ItemTypeName()); }
    bool IsStairs() const { return IsStairs(ItemTypeName()); }

    std::shared_ptr<std::vector<int>> GridIndicies;  // the cells, left to right; the first one is the room id
    int GridID = 0;
    bool IsBuilded = false;  // false while it is built or upgraded
    engine::Shared<RoomInformation> roomInformation;
    std::shared_ptr<std::vector<int>> combinedRooms;  // room ids of the group; kept by the controller

    RoomId GetRoomID() const { return RoomId(GridIndicies->empty() ? -1 : GridIndicies->front()); }
    GridId GetGridID() const { return GridId(GridID); }
    const std::vector<int>& GetGridIndicies() const { return *GridIndicies; }
    std::pair<int, int> GetRoomGridSize() const { return {int(GridIndicies->size()), 1}; }
    engine::Vec2 GetRoomGridCenterPosition() const;
    int GetUsedCells() const;

    int controllerRoom() const { return m_controllerRoom; }
    void SetControllerRoom(int roomID);  ///< farm/rooms/building_groups.cpp

    bool IsNotOnUpgrade() const;
    bool HasUpgradeRunning() const;  ///< farm/jobs/busy.cpp
    bool IsConnected() const;

    bool IsCombinable(bool baseIsOnUpgrade) const;
    std::vector<int> GetSameTypeID() const;  ///< the row of rooms that one upgrade covers
    void CheckCombine(bool add);             ///< joins the group of its neighbours, or leaves it

    void BuildingAlpacaSequence();  ///< the builders come and shorten the time: farm/rooms/builders.cpp

    void Delete() override;
    static const SavedKind Saved;

private:
    int m_controllerRoom = -1;
};

engine::Shared<Building> FindRoom(const std::string& type);  ///< the player's first one

}  // namespace tundrel
