#include <algorithm>

#include "core/calls.h"
#include "engine/base/clock.h"
#include "engine/input/pointer.h"
#include "engine/render/camera.h"
#include "engine/ui/button.h"
#include "farm/base_grid_system.h"
#include "farm/bubbles/pressable_button_submit_manager.h"
#include "farm/dynamic_manager.h"
#include "farm/input/base_handler.h"
#include "farm/input/edit_press.h"
#include "framework/farm_in_sight.h"
#include "framework/ui_input_controller.h"
#include "items/kinds/building.h"

// What a finger on the grids means.
namespace tundrel {

using engine::Shared;

namespace {

/// Where a ray meets the rooms.
engine::Vec3 OnTheFarm(const engine::Ray& ray) { return engine::OnPlane(ray, 0).point; }

EventArg Told(const Building& room) {
    return {.ID = room.GridID, .valueString = room.ItemTypeName(), .valueInt = room.GetRoomID()};
}

}  // namespace

std::optional<GridPos> BaseGridSystem::TappedCell(GridId gridID) const {
    const auto camera = engine::Camera::Main();
    const auto* cells = CellsOf(gridID);
    if (!camera || !cells) return std::nullopt;
    const auto cell = GetCoordsByPos(OnTheFarm(camera->ScreenRay(engine::input::GetPointer().position)), gridID);
    return cells->At(cell) ? std::optional(cell) : std::nullopt;
}

Shared<Building> BaseGridSystem::ControllerOf(const Shared<Building>& room) const {
    return room ? getRoom(RoomId(room->controllerRoom()), room->GetGridID()) : nullptr;
}

void BaseGridSystem::ClickOnGrid() {
    const auto state = baseState;  // the first grid may already end it
    if (state == BaseState::BaseIdle) SelectCell();
    if (state == BaseState::Edit) SelectCellInEditMode();
    if (state == BaseState::Building)
        for (const auto& grid : gridSystems) BuildRoomOnSlot(GetSlotSpaces(GridId(grid->GridID)), GridId(grid->GridID));
    if (state == BaseState::EditBuilding)
        for (const auto& grid : gridSystems)
            SwitchRoomPosition(GetSlotSpaces(GridId(grid->GridID)), GridId(grid->GridID));
}

void BaseGridSystem::SelectCell() {
    if (!IsFarmAtHand()) return;
    const auto& allowed = UIInputControllerBehaviour::AllowedUniqueInterAction;
    for (const auto& grid : gridSystems) {
        const auto pos = TappedCell(GridId(grid->GridID));
        const auto* cell = pos ? grid->m_cellGrid.At(*pos) : nullptr;
        if (!cell || !cell->room || cell->cellState == CellState::Empty) continue;
        if (!allowed.empty() && !std::ranges::count(allowed, cell->room->UniqueID)) return;
        const auto room = ControllerOf(cell->room);
        const auto bubbles = PressableButtonSubmitManager::Instance;
        for (const auto& one : {cell->room, room})
            if (one && bubbles && bubbles->ClickOnFinished(*one)) return;
        if (room) return SelectRoom(*room);
    }
    if (!allowed.empty()) return;
    if (const auto farm = BaseHandler::Instance; farm && farm->SelectedRoom) engine::TouchSounds::Play("close");
    SelectNoRoom();
}

void BaseGridSystem::SelectCellInEditMode() {
    for (const auto& grid : gridSystems) {
        const auto pos = TappedCell(GridId(grid->GridID));
        const auto* cell = pos ? grid->m_EditcellGrid.At(*pos) : nullptr;
        if (!cell || cell->cellState != CellState::Occupied) continue;
        if (const auto room = ControllerOf(cell->room))
            return Bus::TriggerEventGeneric(EventName::SelectBuildingForEditing, {Told(*room)});
    }
    Bus::TriggerEventGeneric(EventName::SelectBuildingForEditing, EventArgs(EventArg{}));
}

/// Somebody who is carried hangs below the finger: half of the way to him counts.
Shared<Building> BaseGridSystem::GetClickedRoom() const {
    const auto camera = engine::Camera::Main();
    if (!camera) return nullptr;
    auto ray = camera->ScreenRay(engine::input::GetPointer().position);
    const auto people = DynamicManager::Instance;
    if (people && people->SpawnedDragObject) {
        const auto way = people->SpawnedDragObject->WorldPosition() - ray.origin;
        const auto there = glm::length(way) < 0.00001f ? engine::Vec3(0) : glm::normalize(way);
        ray.direction = glm::normalize(glm::mix(ray.direction, there, 0.5f));
    }
    for (const auto& grid : gridSystems) {
        const auto* cell = CellsOf(*grid).At(GetCoordsByPos(OnTheFarm(ray), GridId(grid->GridID)));
        if (cell && cell->room) return ControllerOf(cell->room);
    }
    return nullptr;
}

// --- A finger that rests on a room opens the editor

void BaseGridSystem::SelectForEdit() {
    constexpr float IndicatorDelay = 0.5f, HoldTime = 2;
    if (IsEditing() || UIInputControllerBehaviour::DisableBaseEditing) return;
    if (!IsFarmAtHand()) return ResetEdit();
    if (!selectedBuildingForEdit) {
        for (const auto& grid : gridSystems)
            if (const auto pos = TappedCell(GridId(grid->GridID)))
                if (const auto& cell = *grid->m_cellGrid.At(*pos); cell.cellState == CellState::Occupied)
                    selectedBuildingForEdit = cell.room;
        return;
    }
    countedTime += engine::clock::Delta();
    if (EditPress::Instance) EditPress::Instance->Show((countedTime - IndicatorDelay) / HoldTime);
    if (countedTime < IndicatorDelay + HoldTime) return;
    FullselectedBuildingForEdit = selectedBuildingForEdit;
    Bus::TriggerEvent(EventName::OpenBaseEditorUI);
    ResetEdit();
}

void BaseGridSystem::ResetEdit() {
    if (selectedBuildingForEdit && EditPress::Instance) EditPress::Instance->Show(0);
    selectedBuildingForEdit = nullptr;
    countedTime = 0;
}

}  // namespace tundrel
