#include <algorithm>

#include "farm/base_grid_system.h"
#include "farm/base_room.h"
#include "farm/jobs/process_manager.h"
#include "items/kinds/building.h"

// Equal rooms side by side work as one. A group grows from its leading end, and the room there controls it.
namespace tundrel {

namespace {

constexpr int FarmhouseGrid = 2;  // its rows run the other way

engine::Shared<Building> Neighbour(const Building& room, RoomDirection side) {
    const auto grid = BaseGridSystem::Instance;
    RoomDirection comeIn = side;
    auto found = grid ? grid->GetNeighbours(room, side, comeIn) : nullptr;
    return found.get() == &room ? nullptr : found;
}

engine::Shared<Building> Leading(const Building& room) {
    return Neighbour(room, room.GridID == FarmhouseGrid ? RoomDirection::Right : RoomDirection::Left);
}

engine::Shared<Building> Trailing(const Building& room) {
    return Neighbour(room, room.GridID == FarmhouseGrid ? RoomDirection::Left : RoomDirection::Right);
}

engine::Shared<Building> RoomOnGridOf(const Building& room, int roomID) {
    const auto grid = BaseGridSystem::Instance;
    return grid ? grid->getRoom(RoomId(roomID), room.GetGridID()) : nullptr;
}

bool IsSameKind(const Building& a, const Building& b) {
    return a.ItemTypeName() == b.ItemTypeName() && a.Level() == b.Level();
}

void SetControllerOfAll(const Building& anyRoom, const std::vector<int>& group, int controller) {
    for (const int id : std::vector(group))
        if (const auto room = RoomOnGridOf(anyRoom, id)) room->SetControllerRoom(controller);
}

void Strike(std::vector<int>& group, int roomID) {
    if (const auto at = std::ranges::find(group, roomID); at != group.end()) group.erase(at);
}

void StandAlone(Building& room) {
    room.combinedRooms = std::make_shared<std::vector<int>>(1, room.GetRoomID());
    room.SetControllerRoom(room.GetRoomID());
}

void JoinGroup(Building& room) {
    const int id = room.GetRoomID();
    const auto fits = [&room](const engine::Shared<Building>& other) {
        return other && other->IsCombinable(room.roomInformation->wasCombinedOnUpgrade) && IsSameKind(*other, room);
    };
    const auto next = Trailing(room);
    const auto before = Leading(room);

    // A neighbour that has no group yet joins this room when its own turn comes.
    if (fits(before) && before->IsBuilded == room.IsBuilded && before->controllerRoom() != -1) {
        room.SetControllerRoom(before->controllerRoom());
        if (const auto controller = RoomOnGridOf(room, room.controllerRoom())) {
            auto& group = *controller->combinedRooms;
            if (!std::ranges::count(group, id)) group.push_back(id);
            SetControllerOfAll(room, group, room.controllerRoom());
        }
        if (fits(next) && next->IsBuilded == room.IsBuilded) next->CheckCombine(true);
        return;
    }
    if (!fits(next)) return StandAlone(room);

    // Who follows this room already keeps no list of its own.
    auto group =
        std::make_shared<std::vector<int>>(next->controllerRoom() == id ? *room.combinedRooms : *next->combinedRooms);
    Strike(*group, id);
    group->insert(group->begin(), id);
    room.combinedRooms = group;
    SetControllerOfAll(room, *group, id);
}

void LeaveGroup(const Building& room) {
    const int id = room.GetRoomID();
    const auto controller = RoomOnGridOf(room, room.controllerRoom());
    if (!controller) return;
    if (controller.get() != &room) {
        // Who comes after this room is cut off from the others and goes on alone
        auto& group = *controller->combinedRooms;
        const auto gap = std::ranges::find(group, id);
        if (gap == group.end()) return;
        const auto rest = std::make_shared<std::vector<int>>(gap + 1, group.end());
        group.erase(gap, group.end());
        SetControllerOfAll(room, group, room.controllerRoom());
        if (rest->empty()) return;
        if (const auto first = RoomOnGridOf(room, rest->front())) first->combinedRooms = rest;
        return SetControllerOfAll(room, *rest, rest->front());
    }

    const auto next = std::ranges::find_if(*room.combinedRooms, [id](int member) { return member != id; });
    const auto heir = next == room.combinedRooms->end() ? nullptr : RoomOnGridOf(room, *next);
    if (!heir) return;
    Strike(*room.combinedRooms, id);
    heir->combinedRooms = room.combinedRooms;
    SetControllerOfAll(room, *room.combinedRooms, heir->GetRoomID());
}

}  // namespace

engine::Vec2 Building::GetRoomGridCenterPosition() const {
    const auto cell = BaseGridSystem::Instance->cellSize;
    return {cell.x * float(GridIndicies->size()) * 0.5f, cell.y * 0.5f};
}

bool Building::IsConnected() const {
    const auto room = BaseRoom::Of(*this);
    return room && room->IsConnected();
}

void Building::SetControllerRoom(int roomID) {
    const bool wasLeading = m_controllerRoom != -1 && m_controllerRoom == GetRoomID();
    m_controllerRoom = roomID;
    if (wasLeading && roomID != GetRoomID() && Owner() == InventoryOwner::Me && ProcessManager::Instance)
        ProcessManager::Instance->FollowLeader(*this);
    if (const auto room = BaseRoom::Of(*this)) room->SetMesh(true);
}

bool Building::IsCombinable(bool baseIsOnUpgrade) const {
    if (IsStairs() || ItemTypeName() == "LoveShack") return false;
    const bool isUpgradedTogether = roomInformation->wasCombinedOnUpgrade;
    const bool isSettled = IsBuilded != isUpgradedTogether;
    return isSettled && (!baseIsOnUpgrade || isUpgradedTogether);
}

std::vector<int> Building::GetSameTypeID() const {
    if (!IsCombinable(roomInformation->wasCombinedOnUpgrade)) return {};
    std::vector<int> row{GetRoomID()};
    const auto next = Trailing(*this);
    if (!next || next->Level() != Level()) return row;
    const bool isField = IsField();
    if (isField ? next->IsDeleted : next->ItemTypeName() != ItemTypeName()) return row;
    const auto rest = next->GetSameTypeID();
    row.insert(row.end(), rest.begin(), rest.end());
    return row;
}

void Building::CheckCombine(bool add) {
    if (!IsCombinable(roomInformation->wasCombinedOnUpgrade))
        StandAlone(*this);
    else if (add)
        JoinGroup(*this);
    else
        LeaveGroup(*this);
}

}  // namespace tundrel
