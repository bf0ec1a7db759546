#include <algorithm>
#include <utility>

#include "core/calls.h"
#include "core/lessons.h"
#include "core/report.h"
#include "economy/base_ressources_manager.h"
#include "economy/gamedata_handler.h"
#include "economy/progress_manager.h"
#include "engine/render/sprite_renderer.h"
#include "engine/scene/template.h"
#include "farm/base_grid_system.h"
#include "farm/characters/gestures.h"
#include "farm/jobs/process_manager.h"
#include "framework/ui_input_controller.h"
#include "items/inventory.h"
#include "items/kinds/alpaca.h"
#include "items/kinds/building.h"
#include "scenes/item_factory.h"

// Where a new room may come, and how it is bought there.
namespace tundrel {

using SlotSpaces = std::vector<BaseGridSystem::SlotSpace>;

// --- The places

namespace {

bool Holds(const BaseGridSystem::SlotSpace& space, RoomId cell) { return std::ranges::count(space.cellsIDs, cell) > 0; }

bool Overlap(const BaseGridSystem::SlotSpace& a, const BaseGridSystem::SlotSpace& b) {
    return std::ranges::any_of(a.cellsIDs, [&](RoomId cell) { return Holds(b, cell); });
}

/// Of the places that fight for the corner beside the stairs, the first one gives way.
void ClearCorner(SlotSpaces& spaces, RoomId corner) {
    const auto first = std::ranges::find_if(spaces, [&](auto& space) { return Holds(space, corner); });
    if (first == spaces.end()) return;
    const auto meets = [&](auto& other) { return &other != &*first && Overlap(*first, other); };
    if (std::ranges::any_of(spaces, meets)) spaces.erase(first);
}

}  // namespace

/// Rooms grow sideways from what stands already, and nothing hangs in the air. Only stairs lead up and down.
SlotSpaces BaseGridSystem::GetSlotSpaces(GridId gridID) const {
    const auto* grid = GetGridSystem(gridID);
    if (!grid || (IsEditing() && !selectedDeletedCopie)) return {};
    const std::string type = IsEditing() ? selectedDeletedCopie->ItemTypeName() : RoomType;
    const int rooms = IsEditing() ? int(selectedDeletedCopie->combinedRooms->size()) : 1;
    const int width = Inventory::Instance().GetTypeSlotSize(type) * rooms;
    const auto ground = Inventory::Instance().GetBuildingType(type);
    if (width == 0 || (ground != grid->buildingType && ground != BuildingType::Both)) return {};

    const auto& cells = *CellsOf(gridID);
    const auto isFree = [&](GridPos cell) { return cells.At(cell) && cells.StateOf(cell) == CellState::Empty; };
    const auto isCarried = [&](GridPos cell) {
        return cell.y <= grid->BasementSize || cells.StateOf({cell.x, cell.y - 1}) != CellState::Empty;
    };
    SlotSpaces spaces;
    const auto tryRow = [&](GridPos cell, int step) {
        SlotSpace space;
        for (int i = 0; i < width; ++i, cell.x += step) {
            if (!isFree(cell) || !isCarried(cell)) return;
            space.cellsIDs.push_back(GetCellID(cell.x, cell.y, gridID));
        }
        spaces.push_back(std::move(space));
    };
    const auto tryAbove = [&](GridPos cell) {
        if (width == 1 && isFree(cell)) spaces.push_back({{GetCellID(cell.x, cell.y, gridID)}});
    };
    for (int y = 0; y < cells.Size().y; ++y)
        for (int x = 0; x < cells.Size().x; ++x) {
            const auto& cell = *cells.At({x, y});
            const bool isEntry = std::ranges::count(grid->GridEntryPoints, GridPos{x, y}, &GridEntryPoint::OwnCell) > 0;
            if (!isEntry && (!cell.room || cell.cellState == CellState::Empty)) continue;
            const int beside = isEntry && !cell.room ? 0 : 1;
            tryRow({x + beside, y}, 1);
            tryRow({x - beside, y}, -1);
            if (type != "Stairs" || !cell.room || !cell.room->IsStairs()) continue;
            tryAbove({x, y + 1});
            tryAbove({x, y - 1});
        }

    ClearCorner(spaces, GetCellID(7, 0, GetFieldGridID()));
    const auto& allowed = UIInputControllerBehaviour::AllowedGridCellsTarget;
    if (!allowed.empty())
        std::erase_if(spaces, [&](const SlotSpace& space) {
            return std::ranges::none_of(allowed, [&](const auto& target) {
                return target.GridID == gridID && Holds(space, GetCellID(target.Cell.x, target.Cell.y, gridID));
            });
        });
    return spaces;
}

SlotSpaces BaseGridSystem::GetSlotSpacesForRoom(const std::string& roomType) {
    const auto before = std::exchange(RoomType, roomType);
    SlotSpaces spaces;
    for (std::size_t i = 0; i < gridSystems.size() && spaces.empty(); ++i)
        spaces = GetSlotSpaces(GridId(gridSystems[i]->GridID));
    RoomType = before;
    return spaces;
}

bool BaseGridSystem::HasSlotSpacesForRoom(const std::string& roomType) {
    return !GetSlotSpacesForRoom(roomType).empty();
}

// --- What the player sees of them

void BaseGridSystem::UpdatePreviewEvents(const EventArgs& room) {
    RoomType = room[0].valueString;
    RemovePreviews();
    if (baseState != BaseState::Building) return;
    UpdatePreview();
    Start([](BaseGridSystem& grids) -> engine::Routine {  // a lesson soon says where it goes: other places don't ask
        const auto& allowed = UIInputControllerBehaviour::AllowedGridCellsTarget;
        for (auto shown = allowed; grids.baseState == BaseState::Building; co_await engine::NextFrame()) {
            if (shown == allowed) continue;
            shown = allowed;
            grids.RemovePreviews();
            grids.UpdatePreview();
        }
    }(*this));
}

void BaseGridSystem::RemovePreviews() {
    for (const auto& preview : previews)
        if (preview) preview->Destroy();
    previews.clear();
}

void BaseGridSystem::UpdatePreview() {
    for (const auto& grid : gridSystems) {
        const GridId gridID(grid->GridID);
        std::vector<std::vector<RoomId>> shown;  // a gap that just fits is offered from both sides
        for (auto& space : GetSlotSpaces(gridID)) {
            std::ranges::sort(space.cellsIDs);
            if (std::ranges::count(shown, space.cellsIDs)) continue;
            const int width = int(space.cellsIDs.size());
            const auto corner =
                GetRealPosByGridcoords(GetCoordsByCellID(space.cellsIDs.front(), gridID), gridID, width);
            const engine::Vec2 size(cellSize.x * float(width), cellSize.y);
            auto& marker = engine::Template("farm/BuildPlace").Copy(&object(), corner + engine::Vec3(size / 2.0f, 0));
            marker.Get<engine::SpriteRenderer>()->Size = size;
            previews.push_back(&marker);
            shown.push_back(std::move(space.cellsIDs));
        }
    }
}

engine::Vec3 BaseGridSystem::GetAvailableBuildingSlotPosition() const {
    return previews.empty() || !previews.front() ? engine::Vec3(0) : previews.front()->WorldPosition();
}

// --- Buying

void BaseGridSystem::BuildRoomOnSlot(std::vector<SlotSpace> spaces, GridId gridID) {
    if (const auto tapped = TappedCell(gridID))
        for (auto& space : spaces) {
            std::ranges::sort(space.cellsIDs);
            if (Holds(space, GetCellID(tapped->x, tapped->y, gridID))) return Buy(space, gridID);
        }
    if (UIInputControllerBehaviour::AllowedGridCellsTarget.empty()) SetFarmState(BaseState::BaseIdle);
    Tell(HintStep::STOPBUILDING);
}

void BaseGridSystem::Buy(const SlotSpace& space, GridId gridID) {
    auto& purse = *BaseRessourcesManager::Instance;
    const auto& row = GamedataHandler::GetBuildingInfoData(RoomType, 1);
    if (!purse.Pay(CostModul(row.AlpacaCoinCost, 0, row.WoodCost, row.MetalCost, 0, 0)))
        return SetFarmState(BaseState::BaseIdle);

    RoomBaseInit = false;
    const auto room = Building::Create(0, 1, RoomType, true, InventoryOwner::Me);
    ProgressManager::Instance->ChangeValue(FilterCategory::Amount, RoomType, 1);
    room->GridIndicies->assign(space.cellsIDs.begin(), space.cellsIDs.end());
    room->GridID = gridID;
    addRoom(room);
    SetCells(room, CellState::Occupied);
    RemovePreviews();

    Bus::TriggerEvent(EventName::BuildRoom);
    SetFarmState(BaseState::BaseIdle);
    GoToFarm();
    SelectNoRoom();
    FillUpWithFields();
    ProcessManager::Instance->AddRoomEvent(RoomProcess::Building, gridID, room->GetRoomID(), room);
    SetMeshToGridPos(room, {[&room] { gestures::PushIn(*room, true); }});

    Report("build_room_started", {{"build_type", "new"},
                                  {"room_type", RoomType},
                                  {"room_level", "1"},
                                  {"diamonds_used", "0"},
                                  {"diamonds_final", purse.PlayerPurse().PremiumCoins},
                                  {"resources_available", "1"},
                                  {"instant", "0"}});
    Inventory::Instance().SaveInventory(false);
    Bus::TriggerEvent(EventName::UpdateStyle);
    Tell(Deed::PLACEDROOM);
    RoomBaseInit = true;
    Bus::TriggerEvent(EventName::UpdateNewBuildingIndicator);

    const auto isBuilder = [](auto& alpaca) { return alpaca->HeroIndex == ItemFactory::BUILDING_HERO_INDEX; };
    if (std::ranges::any_of(Inventory::Instance().GetAllFarmAlpacas(false), isBuilder)) room->BuildingAlpacaSequence();
}

}  // namespace tundrel
