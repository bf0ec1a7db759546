#pragma once

#include <string>
#include <vector>

#include "engine/base/math.h"

namespace tundrel {

class Building;
struct GridShape;

/// Where a room stands in the world: its lower left corner, and how far it reaches.
struct RoomPlace {
    std::string type;
    int grid = 0, cell = 0;  // the first of its cells
    engine::Vec2 corner{0};
    float width = 0, height = 0;
    bool isBarn = false;
    float column = 2.5f;  // the width of a cell

    float Right() const { return corner.x + width; }
    float Top() const { return corner.y + height; }
    engine::Vec2 Middle() const { return corner + engine::Vec2(width, height) * 0.5f; }
    bool Contains(engine::Vec2 point) const;
    /// Gate and meadow have neither walls nor a roof.
    bool IsOpenAir() const { return type == "Entrance" || type == "Field"; }
};
/// The Field grid goes to the right from the gate, the Farmhouse grid to the left.
RoomPlace PlaceOf(const Building& room);
RoomPlace PlaceOf(const Building& room, const GridShape& grid, engine::Vec2 cellSize = {2.5f, 3});

/// A piece of roof that ends free on the left, on the right, or on both sides.
struct RoofRun {
    float left = 0, right = 0, bottom = 0;
    bool leftFree = true, rightFree = true;
    int grid = 0;
    bool isBarn = false;
    float column = 2.5f;
};
/// One run over each row of rooms that has nothing above it, from left to right.
std::vector<RoofRun> RoofsOver(const std::vector<RoomPlace>& rooms);
/// The rows of rooms that stand on the ground.
std::vector<RoofRun> FeetOf(std::vector<RoomPlace> rooms);
/// Does a room with walls stand on this floor at x?
bool HasRoomAt(const std::vector<RoomPlace>& rooms, float x, float floor);

/// How high one may look with x in the middle of the view: over the roofs that are there. Beside them the limit sinks,
/// so that nobody is left with nothing but sky.
float SightOver(const std::vector<RoomPlace>& rooms, float x, float halfWidth);

}  // namespace tundrel
