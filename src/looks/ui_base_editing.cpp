/*
 * Runs the editor in which rooms are taken up, split and put down again. The BaseGridSystem holds
 * the rooms; this panel lists those waiting in editorDeleteCopies as buttons and floats the
 * choices for a selected room above it. Events drive it: a selection brings up the choices,
 * UpdateListToPlace rebuilds the buttons, and a new farm state shows or hides the bottom bar. Only
 * submitting sends AssignEditing, after three checks.
 */
#include "looks/ui_base_editing.h"

#include "core/calls.h"
#include "core/event_bus.h"
#include "core/lessons.h"
#include "core/loca_helper.h"
#include "core/tell_player.h"
#include "economy/openings.h"
#include "engine/render/camera.h"
#include "engine/scene/type.h"
#include "engine/scene/world.h"
#include "farm/base_room.h"
#include "farm/input/raycast_handler.h"
#include "farm/rooms/selection_behaviour.h"
#include "farm/scene/camera_behavior.h"
#include "farm/scene/farm_scene.h"
#include "framework/panel_event.h"
#include "framework/panel_example.h"
#include "items/inventory.h"
#include "items/kinds/building.h"
#include "looks/office_gate.h"
#include "ui/farm/beside_sheet.h"
#include "ui/rooms/example_rooms.h"
#include "ui/ui_director.h"

namespace tundrel {

using namespace engine;

namespace {

const auto knownRoom = KnownType<UI_BaseEdit_RoomButton>().Call<&UI_BaseEdit_RoomButton::OnButtonClick>("PutDown");
const auto known = KnownType<UI_BaseEditing>()
                       .Call<&UI_BaseEditing::OnSubmitButtonClick>()
                       .Call<&UI_BaseEditing::OnCancelButtonClick>()
                       .Call<&UI_BaseEditing::OnRemoveRoomButtonClick>()
                       .Call<&UI_BaseEditing::OnSplitRoomButtonClick>();

// A refusal needs no answer here, since OfficeAllows speaks to the player itself.
const PanelEvent<UI_Director> opens(EventName::OpenBaseEditorUI, [](UI_Director& ui) {
    if (OfficeAllows(opens::BaseEditing.office)) ui.Open(ui.BaseEditingUIPanel);
});
const PanelExample example("BaseEditing", [] {
    ExampleRoom("Office", 2)->ChangeLevel(2);
    Bus::TriggerEvent(EventName::OpenBaseEditorUI);
});

// Expects a grid system to exist; Hidden, which can run without one, asks for it first.
BaseGridSystem& Grids() { return *BaseGridSystem::Instance; }

}  // namespace

// --- Rooms that wait

void UI_BaseEdit_RoomButton::ButtonSetup(const BaseGridSystem::EditorDeleteCopy& taken) {
    m_Building = taken.building;
    CombinedRooms = taken.Combined;
    const auto& type = m_Building->ItemTypeName();
    ButtonText->SetText(LocaHelper::GetRoomName(type));
    // Three joined rooms read "×3"; a room on its own shows no number.
    SizeType->object().SetActive(CombinedRooms.size() != 1);
    SizeType->SetText("×" + std::to_string(CombinedRooms.size()));
    PreviewImage->SetSprite("room-" + type);
}

void UI_BaseEdit_RoomButton::OnButtonClick() {
    if (!m_Building) return;
    // The editor listens to this event and drops the choices of the room selected before; the
    // empty argument names no new one.
    Bus::TriggerEventGeneric(EventName::SelectBuildingForEditing, EventArgs(EventArg{}));
    SelectNoRoom();
    // The building gets a vector of its own, so later changes to it do not reach the list of this
    // button.
    m_Building->combinedRooms = std::make_shared<std::vector<int>>(CombinedRooms);
    Grids().selectedDeletedCopie = m_Building;
    // Comes after selectedDeletedCopie is set, so whoever reacts to the new state finds the room
    // that is to be placed.
    SetFarmState(BaseState::EditBuilding);
    Tell(HintStep::TRIGGEREDITSELECTBUILD);
}

// --- The editor

void UI_BaseEditing::Created() {
    // These events may also come while the panel is closed, which is why the handlers for
    // selection and state ask IsActive first.
    Bus::StartListeningGeneric(EventName::SelectBuildingForEditing, this, &UI_BaseEditing::SetRemoveButtonLogic);
    Bus::StartListening(EventName::UpdateListToPlace, this, &UI_BaseEditing::setRoomButtons);
    Bus::StartIDListening(EventName::SetState, this, &UI_BaseEditing::setStateEventLogic);
}

/// One sees all there is to move.
static void ShowWholeHouse() {
    constexpr float Roof = 1.7f, Drawer = 150, Far = 1e6f, BelowGround = 4;  // the drawer hides the earth
    Vec2 from(Far), to(-Far);
    for (const auto& room : FarmScene::Instance ? FarmScene::Instance->Rooms() : std::vector<RoomPlace>()) {
        if (room.IsOpenAir() || room.isBarn) continue;
        from = glm::min(from, room.corner);
        to = glm::max(to, Vec2(room.Right(), room.Top() + Roof));
    }
    const auto view = world::Find<CameraBehavior>();
    // With no room counted, from is still far above to, and the view stays as it is.
    if (!view || from.x >= to.x) return;
    // Lowers the bounds as they stand, so it relies on Hidden working them out anew; otherwise
    // each opening would reach another 4 deeper.
    view->CameraBounds.bottom -= BelowGround;
    ShowBetweenPapers(Vec3((from + to) * 0.5f, 0), to - from, 0, Drawer);
}

void UI_BaseEditing::Shown() {
    SetFarmState(BaseState::Edit);
    ShowWholeHouse();
    DisableRemoveButtons();
    setRoomButtons();
}

/// Whoever closes the editor without its buttons has changed nothing.
void UI_BaseEditing::Hidden() {
    if (const auto view = world::Find<CameraBehavior>()) view->calculateCameraColliderBounds();
    // Submit and cancel have set BaseIdle before they close the screen; this is for the other ways
    // out.
    if (BaseGridSystem::Instance && Grids().IsEditing()) SetFarmState(BaseState::BaseIdle);
}

void UI_BaseEditing::setStateEventLogic(int state) {
    if (object().IsActive()) Start(setBottomEditBar(state == int(BaseState::EditBuilding)));
}

/// While a room is put down nothing else can be done.
Routine UI_BaseEditing::setBottomEditBar(bool isPlacing) {
    co_await NextFrame();
    bottomEditBar->SetActive(!isPlacing);
}

void UI_BaseEditing::setRoomButtons() {
    // The member is emptied before the old buttons go, so it never lists a destroyed one while the
    // new ones are made.
    for (const auto& button : std::exchange(m_roomButtons, {}))
        if (button) button->object().Destroy();
    for (const auto& taken : Grids().editorDeleteCopies) {
        // Only entries whose NewGridID is 0 and that still have a building get a button.
        if (taken.NewGridID != 0 || !taken.building) continue;
        const auto button = m_roomButton->object().Copy(m_rooms.Get()).Get<UI_BaseEdit_RoomButton>();
        button->ButtonSetup(taken);
        button->object().SetActive(true);
        m_roomButtons.push_back(button);
    }
    m_free->SetActive(m_roomButtons.empty());
    if (m_roomButtons.empty()) m_sam->Show("CharactersSam");
}

// --- The chosen room

void UI_BaseEditing::SetRemoveButtonLogic(const EventArgs& args) {
    if (!object().IsActive()) return;
    DisableRemoveButtons();
    // ID carries the grid and valueInt the room. A grid of 0 means that nothing is selected, and
    // the choices stay hidden.
    const auto room = args[0].ID != 0 ? Grids().getRoom(RoomId(args[0].valueInt), GridId(args[0].ID)) : nullptr;
    if (!room) return;
    m_selectedGridID = room->GetGridID();
    m_selectedRoomID = RoomId(args[0].valueInt);
    m_choices->SetActive(true);
    // Splitting needs at least two joined rooms and none of it during an upgrade.
    SplitRoomButton->object().SetActive(room->combinedRooms->size() > 1 && room->IsNotOnUpgrade());
}

void UI_BaseEditing::DisableRemoveButtons() {
    // The room id may keep its old value, because a grid id of 0 alone tells LateFrame that no
    // room is chosen.
    m_selectedGridID = {};
    m_choices->SetActive(false);
}

/// The choices stay over their room wherever the view goes.
void UI_BaseEditing::LateFrame() {
    SubmitButton->SetNotYet(!Grids().EditingIsValid());
    const auto room = m_selectedGridID != 0 ? Grids().getRoom(m_selectedRoomID, m_selectedGridID) : nullptr;
    const auto body = BaseRoom::Of(room);
    if (!body || !body->selectionBehaviour) return;
    const Vec3 middle = Camera::Main()->WorldToScreen(body->selectionBehaviour->CenterOfBorder(*body));
    // The middle of the room goes from world to screen and from there into the panel's own
    // coordinates. If that last step gives no place, the choices stay where they were.
    if (const auto place = object().Get<Rect>()->FromScreen(Vec2(middle))) m_choices->SetPosition(Vec3(*place, 0));
}

void UI_BaseEditing::Act(bool split) {
    const auto room = Grids().getRoom(m_selectedRoomID, m_selectedGridID);
    if (!room) return;
    // Filled in before DisableRemoveButtons, which clears the selected grid. It names the
    // controller room of the joined rooms, which need not be the one that was clicked.
    const EventArg what{.ID = m_selectedGridID, .valueInt = room->controllerRoom(), .valueBool = split};
    DisableRemoveButtons();
    Bus::TriggerEventGeneric(EventName::EditMode_RemoveRoom, {what});
    setRoomButtons();
    RaycastHandler::hasClicked = true;
    Tell(split ? HintStep::TRIGGEREDITSPLIT : HintStep::TRIGGEREDITREMOVE);
}

void UI_BaseEditing::OnRemoveRoomButtonClick() { Act(false); }
void UI_BaseEditing::OnSplitRoomButtonClick() { Act(true); }

// --- The end

void UI_BaseEditing::OnSubmitButtonClick() {
    // Each failed check ends here with a message of its own, and the editor stays open with the
    // plan as it was.
    if (Grids().HasUnassignRooms() > 0) return TellInPanel("RoomsLeftInTray");
    if (!Grids().EditingIsValid()) return TellInPanel("InvaildFarmEditingState", MessageKind::GOTOUNCONNECTED);
    if (!Grids().SwitchingIsValid()) return TellInPanel("RoomsInOnePlace");
    // Sent while the farm is still in its editing state; BaseIdle follows, and the screen closes
    // last.
    Bus::TriggerEvent(EventName::AssignEditing);
    SetFarmState(BaseState::BaseIdle);
    ScreenCancel();
}

void UI_BaseEditing::OnCancelButtonClick() {
    // Without AssignEditing the changed plan is not put into force.
    SetFarmState(BaseState::BaseIdle);
    ScreenCancel();
}

}  // namespace tundrel
