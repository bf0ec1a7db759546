#include "farm/input/base_handler.h"

#include <algorithm>

#include "engine/input/pointer.h"
#include "engine/render/camera.h"
#include "engine/scene/type.h"
#include "farm/base_grid_system.h"
#include "farm/input/raycast_handler.h"
#include "farm/scene/resident.h"
#include "farm/ui_input_controller.h"
#include "items/inventory.h"
#include "items/kinds/building.h"
#include "scenes/audio_manager.h"

namespace tundrel {

using engine::Shared;
using engine::Vec3;

static const engine::KnownType<BaseHandler> known("BaseHandler");
engine::Ref<BaseHandler> BaseHandler::Instance;

void BaseHandler::Created() {
    Instance = this;
    using Bus = KVREventManager;
    Bus::StartListening(EventName::LockSceneInteraction, this, &BaseHandler::LockSceneInteraction);
    Bus::StartListeningGeneric(EventName::SelectBuildingRoom, this, &BaseHandler::SelectRoomUI);
    Bus::StartListeningGeneric(EventName::SelectBuildingForEditing, this, &BaseHandler::SelectRoomForEdit);
    Bus::StartListening(EventName::SwitchBaseUpdateState_OnMapButton, this, &BaseHandler::OnMapButton);
    Bus::StartListening(EventName::SwitchBaseUpdateState_OnCloseButton, this, &BaseHandler::OnCloseButton);
    Bus::StartIDListening(EventName::SwitchBaseUpdateState_WithIdx, this, &BaseHandler::SwitchUpdateState);
}

void BaseHandler::Started() {
    AudioManager::Instance->PlayMusicSoundLoop(SoundType::Base_Theme);
    AudioManager::Instance->PlayAmbienceSoundLoop(SoundType::Base_Ambience);
}

// --- Farm or map

void BaseHandler::OnMapButton() {
    const bool isOnFarm = m_state == BaseUpdateState::BaseSimulationUpdate;
    KVREventManager::TriggerEventWithID(EventName::SwitchBaseUpdateState_WithIdx, isOnFarm ? 1 : 0);
}

/// An area is closed to the world map, that to the farm.
void BaseHandler::OnCloseButton() {
    const bool opensMap = m_state == BaseUpdateState::BaseSimulationUpdate || m_state == BaseUpdateState::AreaMapUpdate;
    KVREventManager::TriggerEventWithID(EventName::SwitchBaseUpdateState_WithIdx, opensMap ? 1 : 0);
}

static bool IsMap(BaseHandler::BaseUpdateState state) {
    using enum BaseHandler::BaseUpdateState;
    return state == OverWorldMapUpdate || state == AreaMapUpdate;
}

void BaseHandler::SwitchUpdateState(int state) {
    BaseGridSystem::Instance->ResetEdit();
    if (IsMap(m_state) != IsMap(BaseUpdateState(state)))
        AudioManager::Instance->PlayMusicSoundLoop(IsMap(m_state) ? SoundType::Base_Theme : SoundType::Biom01_Theme);
    m_state = BaseUpdateState(state);
    if (m_state != BaseUpdateState::OverWorldMapUpdate) return;
    KVREventManager::TriggerEventWithID(EventName::SetState, int(BaseState::BaseIdle));
    KVREventManager::TriggerEventGeneric(EventName::SelectBuildingRoom, EventArgs(EventArg{}));
}

// --- Each frame

void BaseHandler::Frame() {
    const auto& pointer = engine::input::GetPointer();
    if (m_lockSceneInteraction) {
        m_lockSceneInteraction = pointer.isDown || pointer.isHeld;
        return;
    }
    if (m_state == BaseUpdateState::BaseSimulationUpdate) UpdateFarm();
    if (pointer.isDown) RaycastHandler::HasUIHit(true);
}

void BaseHandler::UpdateFarm() {
    const auto& pointer = engine::input::GetPointer();
    auto& grids = *BaseGridSystem::Instance;
    if (pointer.isUp && !pointer.hasMoved && !pointer.beganOverUi && !pointer.wasCancelled) Tap();
    if (!pointer.isHeld || pointer.hasMoved) return grids.ResetEdit();
    if (!pointer.beganOverUi && !RaycastHandler::HasUIHit(false)) grids.SelectForEdit();
}

void BaseHandler::Tap() {
    if (RaycastHandler::HasUIHit(true)) return;
    const auto& pointer = engine::input::GetPointer();
    const bool isBuilding = BaseGridSystem::Instance->baseState != BaseState::BaseIdle;
    if (const auto resident = Resident::Under(engine::Camera::Main()->ScreenRay(pointer.position));
        resident && !isBuilding)
        return resident->Answer();
    BaseGridSystem::Instance->ClickOnGrid();
}

// --- The chosen room

static Shared<Building> Find(const EventArgs& room, InventoryOwner owner) {
    if (room.size() == 0) return nullptr;
    for (const auto& building : Inventory::Instance().GetItemByIPlaceable(owner))
        if (building->GridID == room[0].ID && building->GetRoomID() == room[0].valueInt) return building;
    return nullptr;
}

static void Announce(const Shared<Building>& room) {
    constexpr int CloseActionBar = -36;
    KVREventManager::TriggerEventWithID(EventName::NextHintStep, room ? int(room->UniqueID) : CloseActionBar);
}

void BaseHandler::SelectRoomUI(const EventArgs& room) {
    SelectedRoom = Find(room, InventoryOwner::All);
    BaseGridSystem::Instance->preCombineSelectedRoom = SelectedRoom;
    if (SelectedRoom && SelectedRoom == OldSelectedRoom)
        ZoomTo(*SelectedRoom);
    else if (SelectedRoom)
        AudioManager::Instance->PlayOneShot(SoundType::Base_RoomSelection);
    OldSelectedRoom = SelectedRoom;
    Announce(SelectedRoom);
    if (SelectedRoom)
        KVREventManager::TriggerEventGeneric(EventName::UI_SelectRoom, {EventArgSpec(SelectedRoom)});
    else
        KVREventManager::TriggerEventGeneric(EventName::UI_SelectRoom, EventArgs(EventArg{}));
}

void BaseHandler::SelectRoomForEdit(const EventArgs& room) {
    SelectedRoom = OldSelectedRoom = Find(room, InventoryOwner::Editor);
    Announce(SelectedRoom);
}

/// A second tap looks closer, a third one steps back.
void BaseHandler::ZoomTo(const Building& room) const {
    constexpr float Near = -5.5f, Nearest = -4, Far = -16, Lower = -0.45f;
    const auto camera = engine::Camera::Main();
    if (UIInputControllerBehaviour::DisableClickZoom || !camera) return;
    const auto& grids = *BaseGridSystem::Instance;
    const int cells = std::max(room.GetUsedCells(), int(room.GetGridIndicies().size()));
    const auto first = grids.GetCoordsByCellID(room.GetRoomID(), room.GetGridID());
    Vec3 place = grids.GetRealPosByGridcoords(first, room.GetGridID(), cells);
    place += Vec3(grids.cellSize * engine::Vec2(cells, 1) * 0.5f, 0);
    const auto& type = room.ItemTypeName();
    if (type == "Entrance" || type == "Field" || type == "BoothShowcase")
        place.z = std::min(-1.5f * float(cells), Nearest);
    else
        place += Vec3(0, Lower, Near);
    const bool isThere = std::abs(camera->object().WorldPosition().z - place.z) < 0.01f;
    if (isThere) place.z = Far;
    const std::function<void()> arrived = [isThere, sound = AudioManager::GetRoomSpecificSoundType(type)] {
        if (!isThere) AudioManager::Instance->PlayOneShot(sound);
    };
    KVREventManager::TriggerEventGeneric(EventName::BlendToPosition,
                                         {EventArgSpec(std::vector{place}), EventArgSpec(arrived)});
}

}  // namespace tundrel
