#pragma once

#include <boost/describe.hpp>
#include <vector>

#include "data/enums.h"
#include "engine/base/math.h"

namespace tundrel {

/// A cell by column and floor.
struct GridPos {
    int x = 0, y = 0;

    bool operator==(const GridPos&) const = default;
};
BOOST_DESCRIBE_STRUCT(GridPos, (), (x, y))

/// Sides of a room as its grid counts: Left is where column 0 lies, which both grids have in the middle of the farm.
BOOST_DEFINE_FIXED_ENUM_CLASS(RoomDirection, int, Top, Bottom, Left, Right, Center)

/// Leaving OwnCell in its direction leads to a cell of another grid.
struct GridEntryPoint {
    RoomDirection RoomOutDir{};
    GridPos CellTarget;
    int ConnectedGridID = 0;
    GridPos OwnCell;
};
BOOST_DESCRIBE_STRUCT(GridEntryPoint, (), (RoomOutDir, CellTarget, ConnectedGridID, OwnCell))

/// Where a grid lies and how large it is.
struct GridShape {
    int GridID = 0;
    BuildingType buildingType{};
    bool isLeft = false;  // its columns run to the left
    engine::Vec2 gridOrigin{0};
    GridPos gridDimension;  // columns come with the office's level, floors never change
    int BasementSize = 0;   // floors below the ground
    float GroundBasementOffset = 0;
    std::vector<tundrel::GridEntryPoint> GridEntryPoints;
};
BOOST_DESCRIBE_STRUCT(GridShape, (),
                      (GridID, buildingType, isLeft, gridOrigin, gridDimension, BasementSize, GroundBasementOffset,
                       GridEntryPoints))

/// The two grids of a new farm: newgame/Grids.
struct NewGrids {
    std::vector<GridShape> Grids;
};
BOOST_DESCRIBE_STRUCT(NewGrids, (), (Grids))
std::vector<GridShape> LoadGrids();

struct GridSizeInfo {
    int GridID = 0, SizeX = 0, SizeY = 0;
};
BOOST_DESCRIBE_STRUCT(GridSizeInfo, (), (GridID, SizeX, SizeY))

/// How far the land of a farm reaches, as it is stored.
struct GridSetup {
    static constexpr const char* Key = "GSK";
    static constexpr int MostColumns = 64;  // no office gives more; a record may claim anything

    std::vector<tundrel::GridSizeInfo> gridSizeInfos;
};
BOOST_DESCRIBE_STRUCT(GridSetup, (), (gridSizeInfos))

}  // namespace tundrel
