#include "farm/scene/houses.h"

#include <algorithm>
#include <cmath>

#include "engine/render/sprite_renderer.h"
#include "engine/scene/object.h"
#include "engine/scene/template.h"
#include "farm/base_grid_system.h"
#include "farm/scene/farm_layers.h"
#include "farm/scene/outdoors.h"
#include "items/kinds/building.h"

namespace tundrel {

using namespace engine;

namespace {

constexpr float Near = 0.01f;  // rooms join without a gap

bool Same(float a, float b) { return std::abs(a - b) < Near; }

/// Both houses are built of the same pieces; those of the barn have its name in front.
std::string Piece(bool isBarn, const std::string& name) { return isBarn ? "barn-" + name : name; }

SpriteRenderer& Put(Object& parent, const std::string& sprite, Vec2 place, int order) {
    Object& object = Object::Make(sprite, &parent);
    object.SetWorldPosition({place, 0});
    auto& picture = object.Add<SpriteRenderer>();
    picture.SetSprite(sprite);
    picture.Order = order;
    return picture;
}

/// Pieces that are drawn one unit wide keep what hangs over on both sides.
void PutStretched(Object& parent, const std::string& sprite, float left, float width, float y, int order) {
    auto& picture = Put(parent, sprite, {left, y}, order);
    const auto& drawn = picture.GetSprite();
    if (!drawn) return;
    const Vec2 size = drawn->Size();
    const float overhang = drawn->pivot.x * size.x;
    picture.Size = {size.x - 1 + width, size.y};
    picture.object().SetWorldPosition({left - overhang + drawn->pivot.x * picture.Size.x, y, 0});
}

bool HasNeighbour(const std::vector<RoomPlace>& rooms, float x, float bottom) {
    return std::ranges::any_of(rooms, [&](const RoomPlace& room) {
        return !room.IsOpenAir() && Same(room.corner.y, bottom) && room.corner.x - Near < x && x < room.Right() + Near;
    });
}

void BuildFrame(Object& parent, const RoomPlace& room, const std::vector<RoomPlace>& rooms) {
    using farm_layers::Shells;
    if (room.IsOpenAir()) return;
    Put(parent, Piece(room.isBarn, "frame-room"), {room.corner.x, room.Top()}, Shells).Size = {room.width, room.height};
    const float cell = room.column;
    for (float x = room.corner.x; x < room.Right() - Near; x += cell)
        Put(parent, Piece(room.isBarn, "frame-ornament"), {x, room.corner.y}, Shells + 1);
    if (!HasNeighbour(rooms, room.corner.x - cell / 2, room.corner.y))
        Put(parent, Piece(room.isBarn, "frame-left"), room.corner, Shells);
    if (!HasNeighbour(rooms, room.Right() + cell / 2, room.corner.y))
        Put(parent, Piece(room.isBarn, "frame-right"), {room.Right(), room.corner.y}, Shells);
}

/// Rooms side by side make one row; its bottom is where their roof begins.
std::vector<RoofRun> Joined(std::vector<RoomPlace> rooms) {
    std::ranges::sort(rooms, [](const RoomPlace& a, const RoomPlace& b) { return a.corner.x < b.corner.x; });
    std::vector<RoofRun> runs;
    for (const auto& room : rooms) {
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

void BuildFeet(Object& parent, std::vector<RoomPlace> rooms) {
    std::erase_if(rooms, [](const RoomPlace& room) { return room.IsOpenAir() || room.corner.y > Near; });
    for (const auto& run : Joined(std::move(rooms)))
        PutStretched(parent, Piece(run.isBarn, "frame-foot"), run.left, run.right - run.left, 0,
                     farm_layers::Shells - 1);
}

void BuildRoof(Object& parent, const RoofRun& run) {
    const float cell = run.column;
    for (float x = run.left; x < run.right - Near; x += cell) {
        const bool isFirst = Same(x, run.left), isLast = Same(x + cell, run.right);
        const bool endsLeft = isFirst && run.leftFree, endsRight = isLast && run.rightFree;
        const char* shape = endsLeft == endsRight ? "roof-middle" : endsLeft ? "roof-left" : "roof-right";
        const auto piece = &Put(parent, Piece(run.isBarn, shape), {x, run.bottom}, farm_layers::Roofs);
        if (!isLast) piece->object().SetScale({1 + 0.02f / cell, 1, 1});  // no sky between two pieces
    }
    if (run.right - run.left < 3 * cell - Near) return;
    const float middle = (run.left + run.right) / 2;
    Put(parent, Piece(run.isBarn, "dormer"), {middle, run.bottom}, farm_layers::Roofs + 2);
    const Vec2 ridge(run.isBarn ? run.left + cell * 0.95f : glm::mix(run.left, run.right, 0.83f), run.bottom);
    Put(parent, run.isBarn ? "barn-vane" : "chimney", ridge, farm_layers::Roofs - 1);
    if (run.isBarn) return;
    Object& smoke = Object::Make("Smoke", &parent);
    smoke.SetWorldPosition({ridge + Vec2(0, 2.1f), 0});
    smoke.Add<Smoke>();
}

}  // namespace

bool RoomPlace::Contains(Vec2 point) const { return Box{corner, {width, height}}.Contains(point); }

RoomPlace PlaceOf(const Building& room) {
    const auto& grids = *BaseGridSystem::Instance;
    const auto* grid = grids.GetGridSystem(room.GridID);
    return PlaceOf(room, grid ? GridShape(*grid) : GridShape(), grids.cellSize);
}

RoomPlace PlaceOf(const Building& room, const GridShape& grid, Vec2 cellSize) {
    const int floors = std::max(grid.gridDimension.y, 1);
    const bool isBarn = grid.buildingType != BuildingType::Farmhouse;
    const float width = cellSize.x * float(room.GetGridIndicies().size());
    const float left = cellSize.x * float(room.GetRoomID() / floors),
                bottom = cellSize.y * float(room.GetRoomID() % floors);
    return {room.ItemTypeName(), room.GridID, room.GetRoomID(), {isBarn ? left : -left - width, bottom}, width,
            cellSize.y,          isBarn,      cellSize.x};
}

std::vector<RoofRun> RoofsOver(const std::vector<RoomPlace>& rooms) {
    auto sorted = rooms;
    std::erase_if(sorted, [&](const RoomPlace& room) {
        return room.IsOpenAir() || std::ranges::any_of(rooms, [&](const RoomPlace& above) {
                   return Same(above.corner.y, room.Top()) && above.corner.x < room.Right() - Near &&
                          room.corner.x < above.Right() - Near;
               });
    });
    auto runs = Joined(std::move(sorted));
    // A lower roof leans against the higher house beside it
    for (auto& run : runs) {
        run.leftFree = !HasNeighbour(rooms, run.left - 0.1f, run.bottom);
        run.rightFree = !HasNeighbour(rooms, run.right + 0.1f, run.bottom);
    }
    return runs;
}

float SightOver(const std::vector<RoomPlace>& rooms, float x, float halfWidth) {
    constexpr float roof = 3.1f, openCountry = 7.2f;  // from there the nearest view still shows the gate
    float top = openCountry;
    for (const auto& room : rooms) {
        if (room.IsOpenAir()) continue;
        const float away = std::max({room.corner.x - x, x - room.Right(), 0.0f});
        const float share = std::clamp(2 * away / halfWidth - 1, 0.0f, 1.0f);  // 1 where it leaves the view
        top = std::max(top, std::lerp(room.Top() + roof, openCountry, share));
    }
    return top;
}

void BuildHouses(Object& parent, const std::vector<RoomPlace>& rooms) {
    for (const auto& room : rooms) BuildFrame(parent, room, rooms);
    BuildFeet(parent, rooms);
    for (const auto& run : RoofsOver(rooms)) BuildRoof(parent, run);
}

}  // namespace tundrel
