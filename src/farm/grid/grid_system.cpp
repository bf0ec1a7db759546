#include "farm/grid/grid_system.h"

#include <algorithm>
#include <utility>

#include "engine/scene/object.h"
#include "farm/base_grid_system.h"
#include "farm/base_room.h"
#include "items/kinds/alpaca.h"
#include "items/kinds/building.h"
#include "items/kinds/worker.h"

namespace tundrel {

RoomDirection Opposite(RoomDirection side) {
    using enum RoomDirection;
    return side == Bottom ? Top : side == Left ? Right : side == Right ? Left : Bottom;
}

// --- Cells

Cell* CellGrid::At(GridPos cell) { return const_cast<Cell*>(std::as_const(*this).At(cell)); }

const Cell* CellGrid::At(GridPos cell) const {
    if (cell.x < 0 || cell.y < 0 || cell.x >= m_size.x || cell.y >= m_size.y) return nullptr;
    return &m_cells[std::size_t(cell.y + cell.x * m_size.y)];
}

CellState CellGrid::StateOf(GridPos cell) const {
    const auto* found = At(cell);
    return found ? found->cellState : CellState::Locked;
}

void CellGrid::Resize(GridPos size) {
    CellGrid resized;
    resized.m_size = {std::max(size.x, 0), std::max(size.y, 0)};
    resized.m_cells.resize(std::size_t(resized.m_size.x) * std::size_t(resized.m_size.y));
    for (int x = 0; x < resized.m_size.x; ++x)
        for (int y = 0; y < resized.m_size.y; ++y)
            if (auto* old = At({x, y})) *resized.At({x, y}) = std::move(*old);
    *this = std::move(resized);
}

// --- Who has no room

void GridSystem::ApplyMoveableToInvisableRoom(const engine::Shared<Character>& character, bool) {
    const auto building = character->GetPlacedBuilding();
    if (const auto room = building && building->SpawnedMesh ? building->SpawnedMesh->Get<BaseRoom>() : nullptr) {
        if (const auto alpaca = engine::Cast<Alpaca>(character)) room->RemoveAlpacaFromRoom(*alpaca);
        if (const auto worker = engine::Cast<Worker>(character)) room->RemoveWorkerFromRoom(*worker);
        room->ExitRoom(character);
    }
    character->SetGridID(GridID);
    character->SetRoomIndex(-1);
    RemoveMoveableFromInvisableRoom(character);
    auto& slot = engine::Object::Make(character->GetName(), &object()).Add<RoomSlot>();
    slot.SetAssignedDynamic(character);
    freeSlots.push_back(&slot);
    if (character->SpawnedMesh && BaseGridSystem::Instance)
        character->SpawnedMesh->SetWorldPosition({float(gridDimension.x) * BaseGridSystem::Instance->cellSize.x, 0, 0});
}

void GridSystem::RemoveMoveableFromInvisableRoom(const engine::Shared<Character>& character) {
    const auto slot = std::ranges::find(freeSlots, character, [](auto& own) { return own->assignedDynamic(); });
    if (slot == freeSlots.end()) return;
    (*slot)->object().Destroy();
    freeSlots.erase(slot);
}

}  // namespace tundrel
