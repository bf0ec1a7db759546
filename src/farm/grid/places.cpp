#include <cmath>
#include <limits>

#include "farm/base_grid_system.h"
#include "items/kinds/building.h"
#include "items/kinds/character.h"

// Where cells lie in the world.
namespace tundrel {

using engine::Vec3;

Vec3 BaseGridSystem::GetRealPosByGridcoords(GridPos cell, GridId gridID, int size) const {
    const auto* grid = GetGridSystem(gridID);
    if (!grid) return Vec3(0);
    const float x = cellSize.x * float(grid->isLeft ? -(cell.x + size) : cell.x);
    const float y = cellSize.y * float(cell.y) + (cell.y >= grid->BasementSize ? grid->GroundBasementOffset : 0);
    return {grid->gridOrigin + engine::Vec2(x, y), 0};
}

/// Outside of the grid it gives cells that don't exist.
GridPos BaseGridSystem::GetCoordsByPos(Vec3 position, GridId gridID) const {
    const auto* grid = GetGridSystem(gridID);
    if (!grid) return {-1, -1};
    const float x = (position.x - grid->gridOrigin.x) * (grid->isLeft ? -1 : 1);
    float y = position.y - grid->gridOrigin.y;
    if (y >= cellSize.y * float(grid->BasementSize)) y -= grid->GroundBasementOffset;
    return {int(std::floor(x / cellSize.x)), int(std::floor(y / cellSize.y))};
}

GridId BaseGridSystem::GetGridID(engine::Vec2 position) const {
    for (const auto& grid : gridSystems)
        if (grid->m_cellGrid.At(GetCoordsByPos({position, 0}, GridId(grid->GridID)))) return GridId(grid->GridID);
    return {};
}

std::pair<Vec3, Vec3> BaseGridSystem::GetMinMaxBound() const {
    Vec3 least(std::numeric_limits<float>::max()), most(std::numeric_limits<float>::lowest());
    for (const auto& grid : gridSystems) {
        const Vec3 origin(grid->gridOrigin, 0);
        const Vec3 size(cellSize * engine::Vec2(grid->gridDimension.x, grid->gridDimension.y), 0);
        const Vec3 corner = origin - Vec3(grid->isLeft ? size.x : 0, 0, 0);
        least = glm::min(least, corner);
        most = glm::max(most, corner + size);
    }
    return {least, most};
}

engine::Shared<Building> BaseGridSystem::GetCurrentPlacedBuildingByPos(const Character& character) const {
    if (!character.SpawnedMesh) return character.GetPlacedBuilding();
    const Vec3 chest = character.SpawnedMesh->WorldPosition() + Vec3(0, 0.5f, 0);
    const auto* field = GetGridSystem(GetFieldGridID());
    if (field && chest.x > field->gridOrigin.x + cellSize.x * float(field->gridDimension.x)) return field->GridBuilding;
    const auto* grid = GetGridSystem(GetGridID(engine::Vec2(chest)));
    const auto* cell = grid ? grid->m_cellGrid.At(GetCoordsByPos(chest, GridId(grid->GridID))) : nullptr;
    return cell ? cell->room : nullptr;
}

}  // namespace tundrel
