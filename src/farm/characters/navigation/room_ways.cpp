#include "farm/characters/navigation/room_ways.h"

#include <algorithm>
#include <limits>

#include "farm/base_grid_system.h"
#include "items/kinds/building.h"

namespace tundrel {

using enum RoomDirection;

static constexpr int Nowhere = -1, Unreached = std::numeric_limits<int>::max();

/// While the farm is edited, of the copy that is edited.
template <class Call>
static void ForEachCell(Call call) {
    if (!BaseGridSystem::Instance) return;
    const bool isEditing = BaseGridSystem::Instance->IsEditing();
    for (const auto& grid : BaseGridSystem::Instance->gridSystems) {
        const auto& cells = isEditing ? grid->m_EditcellGrid : grid->m_cellGrid;
        for (int x = 0; x < cells.Size().x; ++x)
            for (int y = 0; y < cells.Size().y; ++y) call(*cells.At({x, y}));
    }
}

void RoomWays::Refresh() {
    m_now.clear();
    ForEachCell([&](const Cell& cell) {
        const auto* view = cell.room ? cell.room->SpawnedMesh.Get() : nullptr;
        m_now.push_back({cell.room.get(), view ? view->InstanceId() : 0});
    });
    if (m_now == m_seen) return;
    m_seen = m_now;

    m_rooms.clear();
    m_numbers.clear();
    m_ways.clear();
    m_firstWay.clear();
    m_longest = 1;
    ForEachCell([&](const Cell& cell) {
        const bool canBeEntered = cell.room && cell.room->SpawnedMesh && cell.room->SpawnedMesh->Get<NavRoomModul>();
        if (canBeEntered && m_numbers.try_emplace(cell.room.get(), int(m_rooms.size())).second)
            m_rooms.push_back({cell.room});
    });
    for (auto& room : m_rooms) Connect(room);
    m_firstWay.push_back(int(m_ways.size()));
}

/// Up and down one comes only from stairs to stairs; out of the first room every way will do.
void RoomWays::Connect(Room& room) {
    const auto& grids = *BaseGridSystem::Instance;
    const auto modul = room.building->SpawnedMesh->Get<NavRoomModul>();
    struct Door {
        int place = Nowhere;
        bool isFlat = true;
    };
    std::array<Door, Sides> doors;
    for (const auto out : {Top, Bottom, Left, Right}) {
        auto comeIn = Opposite(out);
        const auto next = grids.GetNeighbours(*room.building, out, comeIn);
        const int there = next ? IndexOf(*next) : Nowhere;
        if (there == Nowhere) continue;
        const bool isFlat = out == Left || out == Right || (room.building->IsStairs() && next->IsStairs());
        doors[std::size_t(out)] = {there * Sides + int(comeIn), isFlat};
    }
    for (const auto in : {Top, Bottom, Left, Right, Center}) {
        m_firstWay.push_back(int(m_ways.size()));
        for (const auto& path : modul->ConnectionPoints(in)) {
            const auto out = modul->RoomOutDirection(*path);
            const auto& door = doors[std::size_t(out)];
            auto& middle = room.toTheMiddle[std::size_t(out)];
            if (in == Center && !middle) middle = path.Get();
            if (door.place == Nowhere || (in != Center && !door.isFlat)) continue;
            const int points = std::max(int(path->Elements.size()), 1);
            m_ways.push_back({path.Get(), door.place, points});
            m_longest = std::max(m_longest, points);
        }
    }
}

int RoomWays::IndexOf(const Building& building) const {
    const auto found = m_numbers.find(&building);
    return found == m_numbers.end() ? Nowhere : found->second;
}

/// An equally long way that was found earlier stays.
void RoomWays::Reach(int place, const Reached& reached) {
    auto& best = m_reached[std::size_t(place)];
    if (reached.points >= best.points) return;
    best = reached;
    m_next[std::size_t(reached.points) % m_next.size()].push_back(place);
}

std::vector<RoomWays::Step> RoomWays::Find(const Building& from, const Building& to) {
    Refresh();
    const int start = IndexOf(from), target = IndexOf(to);
    if (start == Nowhere || target == Nowhere) return {};
    m_reached.assign(m_rooms.size() * Sides, {Unreached, Nowhere, nullptr});
    m_next.resize(std::size_t(m_longest) + 1);
    for (auto& places : m_next) places.clear();

    const auto goOn = [&](int place, int points) {
        for (int i = m_firstWay[std::size_t(place)]; i < m_firstWay[std::size_t(place) + 1]; ++i) {
            const auto& way = m_ways[std::size_t(i)];
            Reach(way.place, {points + way.points, place, way.path});
        }
    };
    // At the gate one stands in the open, and leaves it as one who passes through.
    const bool isGate = from.ItemTypeName() == "Entrance";
    for (const auto side : {Top, Bottom, Left, Right, Center})
        if ((side == Center) != isGate) goOn(start * Sides + int(side), 0);

    int arrived = Nowhere;
    for (int points = 1, idle = 0; arrived == Nowhere && idle < int(m_next.size()); ++points) {
        auto& places = m_next[std::size_t(points) % m_next.size()];
        idle = places.empty() ? idle + 1 : 0;
        for (std::size_t i = 0; i < places.size() && arrived == Nowhere; ++i) {
            const int place = places[i];
            if (m_reached[std::size_t(place)].points != points) continue;  // there was a shorter way
            if (place / Sides == target)
                arrived = place;
            else if (place / Sides != start)
                goOn(place, points);
        }
        places.clear();
    }
    if (arrived == Nowhere) return {};

    const auto& end = m_rooms[std::size_t(target)];
    std::vector<Step> steps{{end.building, end.toTheMiddle[std::size_t(arrived % Sides)]}};
    for (int place = arrived; place / Sides != start;) {
        const auto& reached = m_reached[std::size_t(place)];
        place = reached.from;
        steps.push_back({m_rooms[std::size_t(place / Sides)].building, reached.path});
    }
    std::ranges::reverse(steps);
    return steps;
}

}  // namespace tundrel
