#include "core/calls.h"
#include "engine/base/log.h"
#include "engine/input/picking.h"
#include "engine/render/visual.h"
#include "farm/base_grid_system.h"
#include "farm/characters/navigation/navigation_manager.h"
#include "farm/characters/pet_manager.h"
#include "farm/dynamic_manager.h"
#include "farm/edit/looks.h"
#include "farm/input/base_handler.h"
#include "farm/jobs/process_manager.h"
#include "farm/rooms/selection_behaviour.h"
#include "farm/rooms/types/booth_showcase_room.h"
#include "items/inventory.h"
#include "items/kinds/building.h"
#include "visitors/special_event_manager.h"

// What the player does with the rooms: nothing, choose a place for a new one, or rearrange them.
namespace tundrel {

using engine::Shared;

void BaseGridSystem::ChangeState(int state) {
    using enum BaseState;
    if (DynamicManager::Instance) DynamicManager::Instance->StopDrag();
    ResetEdit();
    if (state < int(BaseIdle) || state > int(EditBuilding)) return;
    const auto arrive = [] {
        if (NavigationManager::Instance) NavigationManager::Instance->SetInstantToTarget(-1);
    };
    if (state == int(Edit)) arrive();
    baseState = BaseState(state);
    if (state == int(Edit)) Bus::TriggerEvent(EventName::UpdateListToPlace);
    if (state == int(Building)) arrive();

    const auto input = BaseHandler::Instance;
    if (input && !input->IsOnFarm() && baseState != BaseIdle) {
        engine::log::Error("STATE SWITCH FALLBACK !");
        GoToFarm();
    }
    if (baseState == OldbaseState) return;

    RemovePreviews();
    const auto before = OldbaseState;
    OldbaseState = baseState;
    const bool wasEditing = before == Edit || before == EditBuilding;
    if (baseState == Edit && before != EditBuilding)
        EnterEditMode();
    else if (wasEditing && !IsEditing())
        LeaveEditMode();
    else if (baseState == BaseIdle) {
        EnableAllItemView(false);
        ShowEverybodyAgain();
    } else if (baseState == Building) {
        DisableAllItemsViews(true, false, false);
        SelectNoRoom();
        if (ProcessManager::Instance) ProcessManager::Instance->DisableViews();
    }
    if (baseState == Building || baseState == EditBuilding) UpdatePreview();
}

void BaseGridSystem::EnterEditMode() {
    editorDeleteCopies.clear();
    SelectNoRoom();
    editRoomDics.clear();
    for (const auto& grid : gridSystems) {
        grid->m_EditcellGrid = {};
        grid->m_EditcellGrid.Resize(grid->gridDimension);
    }
    DeleteOldEditorBuilding();
    DisableAllItemsViews(false, false, false);
    CopyBuildingsToEditInventory();
    if (ProcessManager::Instance) ProcessManager::Instance->DisableViews();
    Bus::TriggerEvent(EventName::UpdateStyle);
}

void BaseGridSystem::LeaveEditMode() {
    Bus::TriggerEventGeneric(EventName::SelectBuildingForEditing, EventArgs(EventArg{}));
    editorDeleteCopies.clear();
    selectedDeletedCopie = nullptr;
    DeleteOldEditorBuilding();
    editRoomDics.clear();
    for (const auto& grid : gridSystems) grid->m_EditcellGrid = {};
    FillUpWithFields();
    EnableAllItemView(false);
    Inventory::Instance().SaveInventory(false);
    Bus::TriggerEvent(EventName::UpdateStyle);
    ShowEverybodyAgain();
}

void BaseGridSystem::ShowEverybodyAgain() {
    if (ProcessManager::Instance) ProcessManager::Instance->EnableViews();
    for (const auto& grid : gridSystems) grid->ReapplyHiddenMoveable();
    if (PetManager::Instance) PetManager::Instance->ReapplyHiddenMoveable();
}

/// The player moves stand-ins; the farm itself stays as it is until he is content.
void BaseGridSystem::CopyBuildingsToEditInventory() {
    const auto has = [](const tundrel::Building& room, const char* part) {
        return room.ItemTypeName().find(part) != std::string::npos;
    };
    std::vector<Shared<tundrel::Building>> copies;
    for (const auto& room : Inventory::Instance().GetItemByIPlaceable(InventoryOwner::All)) {
        const bool isPlaced = roomDics[room->GridID].m_rooms.contains(room->GetRoomID());
        if (room->Owner() == InventoryOwner::Editor || !isPlaced || has(*room, "Field")) continue;
        const auto copy = Building::CreateEditCopy(*room, InventoryOwner::Editor);
        const bool isFixed = has(*copy, "Entrance") || has(*copy, "BoothShowcase");
        addRoom(copy);
        SetCells(copy, isFixed ? CellState::Locked : CellState::Occupied, isFixed);
        copies.push_back(copy);
    }
    FillUpWithFields();
    for (const auto& copy : copies) SetMeshToGridPos(copy, {});
}

// --- Who is seen meanwhile

namespace {

/// Hidden ones go on with what they do.
void Show(const engine::Object& view, bool on) {
    for (const auto& picture : view.GetAllInChildren<engine::Visual>(true)) picture->Visible = on;
    for (const auto& body : view.GetAllInChildren<engine::BoxCollider>(true)) body->SetEnabled(on);
}

void ShowAll(bool on, bool withRooms) {
    if (SpecialEventManager::Instance) SpecialEventManager::Instance->ShowEvents(on);
    for (const auto& item : Inventory::Instance().GetItemByISpawnable()) {
        const auto view = engine::Cast<ISpawnable>(item)->GetSpawnedMesh();
        if (view && (withRooms || !engine::Cast<Building>(item))) Show(*view, on);
    }
}

void TellPanels(bool isFarmShown) {
    Bus::TriggerEventGeneric(EventName::HideInGameUI_ForBuildingRoom, {EventArg{.valueBool = isFarmShown}});
}

}  // namespace

/// While one builds, a tap on the booth is meant for the room.
static void LetBoothBeTapped(const BaseRoom& room, bool on) {
    const auto showcase = room.object().Get<BoothShowcaseRoom>();
    if (showcase && showcase->ClickCollider) showcase->ClickCollider->SetEnabled(on);
}

void BaseGridSystem::DisableAllItemsViews(bool keepBuildView, bool disableFrames, bool disablingHideUI) {
    ShowAll(false, !keepBuildView);
    for (const auto& room : Inventory::Instance().GetItemByIPlaceable(InventoryOwner::All)) {
        const auto body = BaseRoom::Of(room);
        if (!body) continue;
        if (disableFrames && body->selectionBehaviour) body->selectionBehaviour->DisableSelection();
        LetBoothBeTapped(*body, false);
    }
    if (!disablingHideUI) TellPanels(false);
}

void BaseGridSystem::EnableAllItemView(bool disablingHideUI) {
    ShowAll(true, true);
    for (const auto& room : Inventory::Instance().GetItemByIPlaceable(InventoryOwner::All))
        if (const auto body = BaseRoom::Of(room)) {
            if (body->selectionBehaviour) body->selectionBehaviour->DisableSelection();
            body->UpdateBuildingState();
            LetBoothBeTapped(*body, true);
        }
    if (!disablingHideUI) TellPanels(true);
}

}  // namespace tundrel
