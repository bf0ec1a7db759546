#pragma once

#include <boost/describe.hpp>
#include <vector>

namespace tundrel {

/// A cell by column and floor.
struct GridPos {
    int x = 0, y = 0;

    bool operator==(const GridPos&) const = default;
};
BOOST_DESCRIBE_STRUCT(GridPos, (), (x, y))

struct GridSizeInfo {
    int GridID = 0, SizeX = 0, SizeY = 0;
};
BOOST_DESCRIBE_STRUCT(GridSizeInfo, (), (GridID, SizeX, SizeY))

/// How far the land of a farm reaches, as it is stored.
struct GridSetup {
    static constexpr int MostColumns = 64;  // no office gives more; a record may claim anything

    std::vector<tundrel::GridSizeInfo> gridSizeInfos;
};
BOOST_DESCRIBE_STRUCT(GridSetup, (), (gridSizeInfos))

}  // namespace tundrel
