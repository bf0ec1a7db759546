#pragma once

#include <boost/describe.hpp>
#include <optional>
#include <utility>
#include <vector>

#include "data/enums.h"
#include "engine/base/math.h"
#include "engine/base/shared.h"
#include "engine/data/json.h"
#include "engine/scene/component.h"

namespace tundrel {

class Building;
class Character;

enum class RoomDirection : int { Top, Bottom, Left, Right, Center };

/// A cell by column and floor.
struct GridPos {
    int x = 0, y = 0;

    bool operator==(const GridPos&) const = default;
};
BOOST_DESCRIBE_STRUCT(GridPos, (), (x, y))

/// The two grids that rooms stand on. A room is known by its grid and its first cell: floor + column * floors of the
/// grid.
class BaseGridSystem : public engine::Component {
public:
    static engine::Ref<BaseGridSystem> Instance;

    /// Leaving OwnCell in its direction leads to a cell of another grid.
    struct GridEntryPoint {
        RoomDirection RoomOutDir{};
        GridPos CellTarget;
        int ConnectedGridID = 0;
        GridPos OwnCell;
        BOOST_DESCRIBE_CLASS(GridEntryPoint, (), (RoomOutDir, CellTarget, ConnectedGridID, OwnCell), (), ())
    };
    struct GridSystem {
        int GridID = 0;
        BuildingType buildingType{};
        GridPos gridDimension;
        std::vector<GridEntryPoint> GridEntryPoints;

        /// Who has no room waits beside the last column.
        void ApplyMoveableToInvisableRoom(Character& character, bool InstantSetToRoom, engine::Vec3 position) const;
        BOOST_DESCRIBE_CLASS(GridSystem, (), (GridID, buildingType, gridDimension, GridEntryPoints), (), ())
    };
    std::vector<GridSystem> Grids;
    engine::Vec2 cellSize{2.5f, 3.0f};

    int GetCellID(int x, int y, int gridID) const;
    GridPos GetCoordsByCellID(int cellID, int gridID) const;
    const GridSystem* GetGridSystem(int gridID) const;

    engine::Shared<Building> getRoom(int cellID, int gridID) const;  ///< none on a free cell
    /// The room on that side; `comeIn` is mirrored where the way leads into the other grid.
    engine::Shared<Building> GetNeighbours(const Building& building, RoomDirection side, RoomDirection& comeIn) const;

    BOOST_DESCRIBE_CLASS(BaseGridSystem, (), (Grids, cellSize), (), ())

private:
    void Created() override;
};

}  // namespace tundrel
