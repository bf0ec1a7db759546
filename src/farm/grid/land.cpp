#include <algorithm>

#include "core/file_based_prefs.h"
#include "engine/base/log.h"
#include "farm/base_grid_system.h"
#include "items/grid_setup.h"
#include "items/inventory.h"
#include "items/kinds/building.h"

// How far the land reaches, and the grass on it.
namespace tundrel {

static constexpr int MostColumns = GridSetup::MostColumns;

/// Sizes that can't be leave the grid as it is. False when there are none at all.
bool BaseGridSystem::ReadGridSize() {
    const auto saved = FileBasedPrefs::Load<GridSetup>(GRIDSIZEKEY);
    if (!saved || saved->gridSizeInfos.empty()) return false;
    for (const auto& [id, columns, floors] : saved->gridSizeInfos) {
        auto* grid = GetGridSystem(id);
        if (!grid || floors != grid->gridDimension.y || columns < grid->gridDimensionOrigin.x || columns > MostColumns)
            continue;
        grid->gridDimension.x = columns;
        grid->m_cellGrid.Resize(grid->gridDimension);
    }
    return true;
}

void BaseGridSystem::UpdateGridSize() {
    GridSetup setup;
    for (const auto& grid : gridSystems) {
        grid->m_cellGrid.Resize(grid->gridDimension);
        setup.gridSizeInfos.push_back({grid->GridID, grid->gridDimension.x, grid->gridDimension.y});
    }
    FileBasedPrefs::Store(GRIDSIZEKEY, setup, true);
    Bus::TriggerEvent(EventName::UpdateGridSize);
    Bus::TriggerEvent(EventName::ResetStyleParameter);
}

void BaseGridSystem::ResetGridSize(bool resetData) {
    for (const auto& grid : gridSystems) grid->gridDimension = grid->gridDimensionOrigin;
    if (resetData || !ReadGridSize()) return UpdateGridSize();
    Bus::TriggerEvent(EventName::UpdateGridSize);
    Bus::TriggerEvent(EventName::ResetStyleParameter);
}

void BaseGridSystem::GrowArea(BuildingType side, int columns) {
    for (const auto& grid : gridSystems)
        if (side == BuildingType::Both || grid->buildingType == side)
            grid->gridDimension.x = std::min(grid->gridDimension.x + columns, MostColumns);
    UpdateGridSize();
    FillUpWithFields();
    Bus::TriggerEvent(EventName::UpdateStyle);
}

void BaseGridSystem::GrowAreaToSize(BuildingType side, int columns) {
    if (side == BuildingType::Both) return;
    for (const auto& grid : gridSystems) {
        if (grid->buildingType != side) continue;
        if (grid->gridDimension.x >= columns) return engine::log::Error("not valid size change");
        grid->gridDimension.x = std::min(columns, MostColumns);
    }
    UpdateGridSize();
    FillUpWithFields();
    Bus::TriggerEvent(EventName::UpdateStyle);
}

/// Every free cell of the open ground has its field. Those that stand already stay, and so does who rests on them.
void BaseGridSystem::FillUpWithFields() {
    const auto owner = IsEditing() ? InventoryOwner::Editor : InventoryOwner::Me;
    for (const auto& grid : gridSystems) {
        if (grid->buildingType != BuildingType::Field) continue;
        const GridId gridID(grid->GridID);
        const int ground = grid->BasementSize;
        for (int x = 0; x < CellsOf(*grid).Size().x; ++x) {
            const auto id = GetCellID(x, ground, gridID);
            const bool isFree = CellsOf(*grid).StateOf({x, ground}) == CellState::Empty;
            const auto room = getRoom(id, gridID);
            if (room && !isFree && room->IsField()) removeRoom(id, gridID);
            if (room || !isFree) continue;
            const auto field = Building::Create(0, 1, "Field", true, owner);
            field->IsBuilded = true;
            *field->GridIndicies = {id};
            field->GridID = gridID;
            addRoom(field);
            SetCells(field, CellState::Empty);
            SetMeshToGridPos(field, {});
        }
    }
    Inventory::Instance().SaveInventory(false);
}

}  // namespace tundrel
