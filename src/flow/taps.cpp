#include <algorithm>
#include <utility>

#include "core/calls.h"
#include "core/lessons.h"
#include "core/tell_player.h"
#include "engine/input/pointer.h"
#include "engine/render/camera.h"
#include "engine/render/device.h"
#include "engine/scene/type.h"
#include "engine/scene/world.h"
#include "engine/ui/button.h"
#include "engine/ui/on_screen.h"
#include "farm/base_grid_system.h"
#include "farm/base_room.h"
#include "farm/bubbles/pressable_button_submit_manager.h"
#include "farm/characters/carrying.h"
#include "farm/dress/style_factory.h"
#include "farm/dynamic_manager.h"
#include "farm/edit/drag_preview.h"
#include "farm/input/base_handler.h"
#include "farm/input/raycast_handler.h"
#include "farm/rooms/selection_behaviour.h"
#include "farm/scene/camera_behavior.h"
#include "farm/scene/farm_scene.h"
#include "farm/scene/farm_view.h"
#include "farm/scene/resident.h"
#include "framework/back_button.h"
#include "framework/talk_taps.h"
#include "framework/ui_input_controller.h"
#include "items/inventory.h"
#include "items/kinds/alpaca.h"
#include "items/kinds/building.h"
#include "scenes/audio_manager.h"
#include "scenes/play_sound.h"
#include "ui/ui_director.h"
#include "visitors/special_event_manager.h"
#include "world/map/over_world_manager.h"

namespace tundrel {

using engine::Shared;
using engine::Vec3;

namespace {

/// Leads every tap and drag to whom it is meant for: bubbles first, then guests, characters, and the rooms at last.
class Taps : public BaseHandler {
    void Created() override;
    void Started() override;
    void Frame() override;
    void UpdateFarm();
    void PutRoomDown();
    void UpdateMaps();
    void OpenWorldMap();
    void ComeHome();
    void ShowFarm(bool on);
    static void StepBack(bool on);
    void Tap();
    void Drag(const Shared<Building>& over);
    void Drop(const Shared<Building>& room);
    void Unhover();
    void SelectRoomUI(const EventArgs& room);
    void SelectRoomForEdit(const EventArgs& room);
    void SwitchUpdateState(int state);
    void OnMapButton();
    void OnCloseButton();
    void LockSceneInteraction() { m_lockSceneInteraction = true; }
    void ZoomTo(const Building& room) const;

    std::vector<engine::Ref<engine::Object>> m_farmCamera;  // and who leads it
    Shared<Building> OldSelectedRoom, OldHoveredRoom, StartHoveredRoom;
    bool m_lockSceneInteraction = false;  // until the finger that closed a panel is lifted
};

const engine::KnownType<Taps> known("BaseHandler");

}  // namespace

void Taps::Created() {
    Instance = this;
    Bus::StartListening(EventName::LockSceneInteraction, this, &Taps::LockSceneInteraction);
    Bus::StartListeningGeneric(EventName::SelectBuildingRoom, this, &Taps::SelectRoomUI);
    Bus::StartListeningGeneric(EventName::SelectBuildingForEditing, this, &Taps::SelectRoomForEdit);
    Bus::StartListening(EventName::SwitchBaseUpdateState_OnMapButton, this, &Taps::OnMapButton);
    Bus::StartListening(EventName::SwitchBaseUpdateState_OnCloseButton, this, &Taps::OnCloseButton);
    Bus::StartIDListening(EventName::SwitchBaseUpdateState_WithIdx, this, &Taps::SwitchUpdateState);
}

void Taps::Started() {
    AudioManager::Instance->PlayMusicSoundLoop(SoundType::Base_Theme);
    AudioManager::Instance->PlayAmbienceSoundLoop(SoundType::Base_Ambience);
}

// --- Farm or map

void Taps::OnMapButton() { IsOnFarm() ? GoToWorldMap() : GoToFarm(); }

/// An area is closed to the world map, that to the farm.
void Taps::OnCloseButton() {
    const bool opensMap = IsOnFarm() || m_state == BaseUpdateState::AreaMapUpdate;
    opensMap ? GoToWorldMap() : GoToFarm();
}

static bool IsMap(BaseHandler::BaseUpdateState state) {
    using enum BaseHandler::BaseUpdateState;
    return state == OverWorldMapUpdate || state == AreaMapUpdate;
}

void Taps::SwitchUpdateState(int state) {
    if (DynamicManager::Instance) DynamicManager::Instance->StopDrag();
    BaseGridSystem::Instance->ResetEdit();
    if (IsMap(m_state) != IsMap(BaseUpdateState(state)))
        AudioManager::Instance->PlayMusicSoundLoop(IsMap(m_state) ? SoundType::Base_Theme : SoundType::Biom01_Theme);
    m_state = BaseUpdateState(state);
    if (IsOnFarm()) ComeHome();
    if (m_state == BaseUpdateState::OverWorldMapUpdate) OpenWorldMap();
}

/// Through the clouds. Where he is still on his way elsewhere, he is home at once.
void Taps::ComeHome() {
    const auto maps = engine::world::Find<OverWorldManager>();
    const std::function<void()> arrive = [this, maps] {
        if (!IsOnFarm()) return;  // he has turned round
        ShowFarm(true);
        StepBack(false);
        Bus::TriggerEvent(EventName::CloseAlpacaHikeUI_V2);  // its pins would take taps on the farm
        if (maps) maps->DeInitOverWorld();
    };
    if (!maps || !maps->IsMapShown() || maps->IsBlending()) return arrive();
    maps->Blend({.isReady = [] { return true; }, .swap = arrive, .giveUp = arrive, .leadsHome = true});
}

void Taps::OpenWorldMap() {
    StepBack(true);
    if (const auto maps = engine::world::Find<OverWorldManager>())
        maps->BlendToOverworld(
            [this, maps] {
                ShowFarm(false);
                Tell(Deed::TRIGGERMAPBUTTON);
                Bus::TriggerEvent(EventName::CloseAlpacaHikeUI_V2);
                maps->initOverWorld();
            },
            {});
    SetFarmState(BaseState::BaseIdle);
    SelectNoRoom();
}

/// While a map is seen, the farm goes on but is not drawn.
void Taps::ShowFarm(bool on) {
    const auto view = engine::world::Find<CameraBehavior>();
    if (!on && view) m_farmCamera = {&view->MainCamera().object(), &view->object()};
    for (const auto& part : m_farmCamera)
        if (part) part->SetActive(on);
    engine::device::KeepHidden(!on);
}

/// In the frame of the tap, and back when the farm is seen again.
void Taps::StepBack(bool on) {
    constexpr float Away = 5, Leaving = 0.15f, Returning = 0.25f;
    if (const auto lead = engine::world::Find<ViewBlend>()) lead->StepBack(on ? Away : 0, on ? Leaving : Returning);
}

// --- Each frame

void Taps::Frame() {
    const auto& pointer = engine::input::GetPointer();
    if (pointer.isDown && IsTapTooMany()) m_lockSceneInteraction = true;
    if (m_lockSceneInteraction) {
        m_lockSceneInteraction = pointer.isDown || pointer.isHeld;
        return;
    }
    if (IsOnFarm()) UpdateFarm();
    if (IsMap(m_state)) UpdateMaps();
    if (pointer.isDown) RaycastHandler::HasUIHit(true);
}

/// Nothing lies over the farm or the map, and nothing has just gone from there.
static bool IsBare() {
    const auto panels = engine::world::Find<UI_Director>();
    return panels && panels->IsOnTop(panels->InGameUIPanel) && !panels->IsOnTransmissionCooldown() &&
           !IsFilmShown(*panels);
}

/// The phone's back button does what a tap beside the chosen room does, or beside the places for a new one.
void Taps::PutRoomDown() {
    if (IsTaught()) return;
    if (BaseGridSystem::Instance->baseState == BaseState::Building) {
        SetFarmState(BaseState::BaseIdle);
        return Tell(HintStep::STOPBUILDING);
    }
    if (!SelectedRoom) return;
    engine::TouchSounds::Play("close");
    SelectNoRoom();
}

void Taps::UpdateFarm() {
    if (StyleFactory::Instance->IsInBaseSkinning) return;  // it is only looked at
    if (engine::input::WasPressed("Escape") && IsBare()) return PutRoomDown();
    const auto& pointer = engine::input::GetPointer();
    auto& grids = *BaseGridSystem::Instance;
    const auto people = DynamicManager::Instance;
    const auto isDragging = [&] { return people && people->IsDragging(); };
    if (!isDragging()) {
        CameraBehavior::AllowPanning = true;
        if (pointer.isUp && !pointer.hasMoved && !pointer.beganOverUi && !pointer.wasCancelled) Tap();
    }
    if (pointer.isUp) {
        if (isDragging())
            Drop(pointer.wasCancelled ? nullptr : grids.GetClickedRoom());
        else if (people)
            people->EndPress(pointer.hasMoved);
        OldHoveredRoom = StartHoveredRoom = nullptr;
    }
    if (pointer.isDown && people && !pointer.beganOverUi)
        people->SelectDynamicForDrag();  // a hasty finger is gone soon
    if (!pointer.isHeld) return grids.ResetEdit();
    if (isDragging()) return Drag(grids.GetClickedRoom());
    if (pointer.hasMoved) return grids.ResetEdit();
    if (pointer.beganOverUi || RaycastHandler::HasUIHit(false)) return;
    if (people) people->SelectDynamicForDrag();
    if (!isDragging()) return grids.SelectForEdit();
    const auto home = people->DraggingMoveable->GetPlacedBuilding();
    StartHoveredRoom = home ? grids.getRoom(RoomId(home->controllerRoom()), home->GetGridID()) : nullptr;
}

/// On the maps, too, the phone's back button does what the cross does.
void Taps::UpdateMaps() {
    if (engine::input::WasPressed("Escape") && IsBare()) {
        const auto cross = engine::ui::FindShown("CloseButton");
        if (cross && UIInputControllerBehaviour::MayPress(*cross)) OnCloseButton();
        return;
    }
    const auto& pointer = engine::input::GetPointer();
    if (!pointer.isUp || pointer.beganOverUi || pointer.wasCancelled || RaycastHandler::HasUIHit(true)) return;
    const auto maps = engine::world::Find<OverWorldManager>();
    if (!maps) return;
    m_state == BaseUpdateState::OverWorldMapUpdate ? maps->touchOnWorldMap() : maps->touchOnAreaMap();
}

void Taps::Tap() {
    if (RaycastHandler::HasUIHit(true)) return;
    if (BaseGridSystem::Instance->baseState == BaseState::BaseIdle) {
        const auto bubbles = PressableButtonSubmitManager::Instance;
        if (bubbles && bubbles->ClickOnButton()) return;
        const auto panels = engine::world::Find<UI_Director>();
        const auto visitors = SpecialEventManager::Instance;
        if (visitors && !(panels && panels->IsOnTransmissionCooldown()) &&
            visitors->CheckClick(*engine::Camera::Main()))
            return;
        if (DynamicManager::Instance && DynamicManager::Instance->ClickOnDynamic()) return;
        const auto ray = engine::Camera::Main()->ScreenRay(engine::input::GetPointer().position);
        const bool isLed = !UIInputControllerBehaviour::AllowedUniqueInterAction.empty();  // to what lies behind them
        if (const auto resident = isLed ? nullptr : Resident::Under(ray)) return resident->Answer();
    }
    BaseGridSystem::Instance->ClickOnGrid();
}

/// Nobody does anything, and no panel is open.
bool BaseGridSystem::CheckBaseState() const {
    const auto& pointer = engine::input::GetPointer();
    const auto input = BaseHandler::Instance;
    const auto panels = engine::world::Find<UI_Director>();
    return baseState == BaseState::BaseIdle && input && input->IsOnFarm() && (!panels || panels->CheckBaseState()) &&
           !pointer.isDown && !pointer.isHeld && !pointer.isUp;
}

// --- Somebody is carried from room to room

void Taps::Unhover() {
    if (const auto body = BaseRoom::Of(std::exchange(OldHoveredRoom, nullptr))) {
        if (body->m_buildingData == OldSelectedRoom)
            body->SelectBuilding(SelectionState::Selected);
        else
            body->DeselectBuilding();
    }
}

void Taps::Drag(const Shared<Building>& over) {
    auto& people = *DynamicManager::Instance;
    if (over != OldHoveredRoom) {
        Unhover();
        OldHoveredRoom = over;
        const auto body = BaseRoom::Of(over);
        const bool isAllowed = body && body->AssigningIsAllowed(people.DraggingMoveable, false);
        const bool isOnHisWay = !isAllowed && IsTaught();  // the light shows where he is to go, so nothing turns red
        const auto preview = people.SpawnedDragObject ? people.SpawnedDragObject->Get<DragPreview>() : nullptr;
        if (preview)
            preview->ChangePreview(isAllowed || !over || isOnHisWay, people.DraggingMoveable,
                                   isAllowed ? over : nullptr);
        if (body && !isOnHisWay) {
            const auto welcome = over == StartHoveredRoom ? SelectionState::SelfHover : SelectionState::Hover;
            body->SelectBuilding(isAllowed ? welcome : SelectionState::NotAllowedHover);
        }
    }
    CameraBehavior::AllowPanning = false;
    people.DragProxyForMovement(engine::input::GetPointer().position);
}

void Taps::Drop(const Shared<Building>& room) {
    auto& people = *DynamicManager::Instance;
    const auto body = BaseRoom::Of(room);
    const bool isAllowed = body && body->AssigningIsAllowed(people.DraggingMoveable, false);
    if (body && !isAllowed && people.DraggingMoveable->ItemTypeName() == Alpaca::CHILD_KEY)
        TellInPanel("AlpacaTooYoung");
    else if (body && !isAllowed)
        carrying::TellWhyNot(people.DraggingMoveable, *body);
    Unhover();
    if (isAllowed && room != StartHoveredRoom) {
        people.MoveDynamic(room, true);
        if (!IsTaught()) carrying::Learned();  // a lesson takes him by the hand
    } else if (room && room == StartHoveredRoom) {
        carrying::TellHow();
    }
    people.StopDrag();
}

// --- The chosen room

static Shared<Building> Find(const EventArgs& room, InventoryOwner owner) {
    if (room.size() == 0) return nullptr;
    for (const auto& building : Inventory::Instance().GetItemByIPlaceable(owner))
        if (building->GridID == room[0].ID && building->GetRoomID() == room[0].valueInt) return building;
    return nullptr;
}

static void Announce(const Shared<Building>& room) {
    if (room)
        TellHint(room->UniqueID);
    else
        Tell(HintStep::CLOSEACTIONBAR);
}

void Taps::SelectRoomUI(const EventArgs& room) {
    SelectedRoom = Find(room, InventoryOwner::All);
    BaseGridSystem::Instance->preCombineSelectedRoom = SelectedRoom;
    if (SelectedRoom && SelectedRoom == OldSelectedRoom)
        ZoomTo(*SelectedRoom);
    else if (SelectedRoom)
        PlaySound(SoundType::Base_RoomSelection);
    OldSelectedRoom = SelectedRoom;
    Announce(SelectedRoom);
    if (SelectedRoom)
        Bus::TriggerEventGeneric(EventName::UI_SelectRoom, {EventArgSpec(SelectedRoom)});
    else
        Bus::TriggerEventGeneric(EventName::UI_SelectRoom, EventArgs(EventArg{}));
}

void Taps::SelectRoomForEdit(const EventArgs& room) {
    SelectedRoom = OldSelectedRoom = Find(room, InventoryOwner::Editor);
    Announce(SelectedRoom);
}

/// A second tap looks closer, a third one steps back.
void Taps::ZoomTo(const Building& room) const {
    constexpr float Near = -5.5f, Nearest = -4, Lower = -0.45f;
    const auto camera = engine::Camera::Main();
    if (UIInputControllerBehaviour::DisableClickZoom || !camera) return;
    const auto body = BaseRoom::Of(room);
    if (!body || !body->selectionBehaviour) return;
    const float cells = float(std::max(room.GetUsedCells(), int(room.GetGridIndicies().size())));
    Vec3 place = body->selectionBehaviour->CenterOfBorder(*body);
    const auto& type = room.ItemTypeName();
    if (type == "Entrance" || type == "Field" || type == "BoothShowcase")
        place.z = std::min(-1.5f * cells, Nearest);
    else
        place += Vec3(0, Lower, Near);
    const bool isThere = std::abs(camera->object().WorldPosition().z - place.z) < 0.01f;
    if (isThere && FarmScene::Instance) place = farm_view::Whole(*camera, FarmScene::Instance->Rooms(), place.x);
    const std::function<void()> arrived = [isThere, sound = AudioManager::GetRoomSpecificSoundType(type)] {
        if (!isThere) PlaySound(sound);
    };
    LookAt(place, arrived);
}

}  // namespace tundrel
