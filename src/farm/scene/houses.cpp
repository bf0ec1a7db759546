/*
 * Turns the cells of a building into a rectangle in the world and answers questions about such
 * rectangles. PlaceOf makes them; RoofsOver and FeetOf pick the rooms they need and let Joined
 * merge neighbours into runs. SightOver derives the upper limit of the view from the same places.
 * Edges are compared with a small tolerance, as they are sums of floats.
 */
#include "farm/scene/houses.h"

#include <algorithm>
#include <cmath>

#include "farm/base_grid_system.h"
#include "items/kinds/building.h"

namespace tundrel {

using namespace engine;

namespace {

constexpr float Near = 0.01f;  // rooms join without a gap

bool Same(float a, float b) { return std::abs(a - b) < Near; }

/// Rooms side by side make one row; its bottom is where their roof begins.
std::vector<RoofRun> Joined(std::vector<RoomPlace> rooms) {
    // Each room is compared with the last run only, so they have to come from left to right.
    std::ranges::sort(rooms, [](const RoomPlace& a, const RoomPlace& b) { return a.corner.x < b.corner.x; });
    std::vector<RoofRun> runs;
    for (const auto& room : rooms) {
        // The grid is compared too: houses of both grids can meet at x = 0 and still get separate
        // runs.
        if (!runs.empty() && Same(runs.back().right, room.corner.x) && Same(runs.back().bottom, room.Top()) &&
            runs.back().grid == room.grid)
            runs.back().right = room.Right();
        else
            runs.push_back({.left = room.corner.x,
                            .right = room.Right(),
                            .bottom = room.Top(),
                            .grid = room.grid,
                            .isBarn = room.isBarn,
                            .column = room.column});
    }
    return runs;
}

}  // namespace

bool RoomPlace::Contains(Vec2 point) const { return Box{corner, {width, height}}.Contains(point); }

RoomPlace PlaceOf(const Building& room) {
    const auto& grids = *BaseGridSystem::Instance;
    const auto* grid = grids.GetGridSystem(room.GridID);
    return PlaceOf(room, grid ? GridShape(*grid) : GridShape(), grids.cellSize);
}

RoomPlace PlaceOf(const Building& room, const GridShape& grid, Vec2 cellSize) {
    // At least one, as the cell number is divided by it.
    const int floors = std::max(grid.gridDimension.y, 1);
    const bool isBarn = grid.buildingType != BuildingType::Farmhouse;
    const float width = cellSize.x * float(room.GetGridIndicies().size());
    // Cells are numbered up each column. With 3 floors and cells of 2.5 by 3, room 7 is in column
    // 2 on floor 1: left 5, bottom 3. Two cells wide, its corner is at 5 in a barn and at -10 in
    // the farmhouse, which is mirrored.
    const float left = cellSize.x * float(room.GetRoomID() / floors),
                bottom = cellSize.y * float(room.GetRoomID() % floors);
    return {room.ItemTypeName(), room.GridID, room.GetRoomID(), {isBarn ? left : -left - width, bottom}, width,
            cellSize.y,          isBarn,      cellSize.x};
}

bool HasRoomAt(const std::vector<RoomPlace>& rooms, float x, float floor) {
    return std::ranges::any_of(rooms, [&](const RoomPlace& room) {
        return !room.IsOpenAir() && Same(room.corner.y, floor) && room.corner.x - Near < x && x < room.Right() + Near;
    });
}

// The bottom of these runs is the top of the ground floor, not the ground, because Joined sets it
// so.
std::vector<RoofRun> FeetOf(std::vector<RoomPlace> rooms) {
    std::erase_if(rooms, [](const RoomPlace& room) { return room.IsOpenAir() || room.corner.y > Near; });
    return Joined(std::move(rooms));
}

std::vector<RoofRun> RoofsOver(const std::vector<RoomPlace>& rooms) {
    auto sorted = rooms;
    // Looks for rooms above in the untouched list, since the sorted one is being shifted during
    // the erasing. Touching at a corner doesn't count as being above.
    std::erase_if(sorted, [&](const RoomPlace& room) {
        return room.IsOpenAir() || std::ranges::any_of(rooms, [&](const RoomPlace& above) {
                   return Same(above.corner.y, room.Top()) && above.corner.x < room.Right() - Near &&
                          room.corner.x < above.Right() - Near;
               });
    });
    auto runs = Joined(std::move(sorted));
    // A lower roof leans against the higher house beside it
    for (auto& run : runs) {
        // Probes just beyond the end, on the floor where the roof itself sits: walls there belong
        // to a higher neighbour.
        run.leftFree = !HasRoomAt(rooms, run.left - 0.1f, run.bottom);
        run.rightFree = !HasRoomAt(rooms, run.right + 0.1f, run.bottom);
    }
    return runs;
}

float SightOver(const std::vector<RoomPlace>& rooms, float x, float halfWidth) {
    constexpr float roof = 3.1f, openCountry = 7.2f;  // from there the nearest view still shows the gate
    float top = openCountry;
    for (const auto& room : rooms) {
        if (room.IsOpenAir()) continue;
        const float away = std::max({room.corner.x - x, x - room.Right(), 0.0f});
        // Full height counts up to half of halfWidth. With halfWidth 8 and a room 6 away the share
        // is 0.5, so a Top of 9 gives 9.65, midway between 12.1 and 7.2.
        const float share = std::clamp(2 * away / halfWidth - 1, 0.0f, 1.0f);  // 1 where it leaves the view
        top = std::max(top, std::lerp(room.Top() + roof, openCountry, share));
    }
    return top;
}

}  // namespace tundrel
