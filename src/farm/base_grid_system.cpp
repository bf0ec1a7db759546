#include "farm/base_grid_system.h"

#include <algorithm>

#include "core/farm_steps.h"
#include "core/loading_progress.h"
#include "core/save_owners.h"
#include "engine/scene/type.h"
#include "engine/scene/world.h"
#include "items/inventory.h"

namespace tundrel {

static const engine::KnownType<BaseGridSystem> known;

void BaseGridSystem::Created() {
    if (!Instance) Instance = this;
    SetGrids(LoadGrids());
    ReadGridSize();

    Bus::StartIDListening(EventName::SetState, this, &BaseGridSystem::ChangeState);
    Bus::StartListeningGeneric(EventName::SetBuilding, this, &BaseGridSystem::UpdatePreviewEvents);
    Bus::StartListeningGeneric(EventName::EditMode_RemoveRoom, this, &BaseGridSystem::RemoveRoomFromGrid);
    Bus::StartListening(EventName::AssignEditing, this, &BaseGridSystem::AssignEditing);
    Bus::StartListening(EventName::Loading_Complete, this, &BaseGridSystem::ReadyWithLoading);
    SaveOwners::Register(GRIDSIZEKEY, this, [this](bool resetData) { ResetGridSize(resetData); });
    FarmSteps::Join(FarmStep::ResetAllBuilding, this, [this] { ResetAllBuilding(); });
    FarmSteps::Join(FarmStep::FillUpWithFields, this, [this] { FillUpWithFields(); });
    static const engine::world::OnReset onReset([] { LoadingProgress::Grids = {}; });
    LoadingProgress::Grids = []() -> std::optional<LoadingProgress::Elements> {
        if (!Instance) return std::nullopt;
        const std::vector<std::string> rooms{"Rooms"};
        return LoadingProgress::Elements{rooms, Instance->InitIsReady ? rooms : std::vector<std::string>{}};
    };
}

void BaseGridSystem::SetGrids(const std::vector<GridShape>& grids) {
    for (const auto& grid : gridSystems) grid->object().Destroy();
    gridSystems.clear();
    roomDics.clear();
    for (const auto& shape : grids) {
        auto& grid = engine::Object::Make("Grid " + std::to_string(shape.GridID), &object()).Add<GridSystem>();
        static_cast<GridShape&>(grid) = shape;
        grid.gridDimensionOrigin = shape.gridDimension;
        grid.m_cellGrid.Resize(shape.gridDimension);
        gridSystems.push_back(&grid);
    }
}

GridSystem* BaseGridSystem::GetGridSystem(int gridID) const {
    const auto found = std::ranges::find(gridSystems, gridID, [](auto& grid) { return grid->GridID; });
    return found == gridSystems.end() ? nullptr : found->Get();
}

}  // namespace tundrel
