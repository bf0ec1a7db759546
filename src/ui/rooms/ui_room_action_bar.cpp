#include "ui/rooms/ui_room_action_bar.h"

#include <algorithm>

#include "core/event_bus.h"
#include "core/lessons.h"
#include "core/loca_helper.h"
#include "engine/base/clock.h"
#include "engine/base/strings.h"
#include "engine/scene/type.h"
#include "engine/ui/layout.h"
#include "farm/base_room.h"
#include "farm/input/raycast_handler.h"
#include "farm/jobs/process_manager.h"
#include "framework/panel_event.h"
#include "framework/panel_motion.h"
#include "items/inventory.h"
#include "items/kinds/alpaca.h"
#include "items/kinds/building.h"
#include "ui/farm/in_game_ui.h"
#include "ui/rooms/ui_room_action_button.h"
#include "ui/rooms/view_of_room.h"
#include "ui/ui_director.h"

namespace tundrel {

using namespace engine;

namespace {

const auto known = KnownType<UI_RoomActionBar>()
                       .Call<&UI_RoomActionBar::OnInfoButtonClick>()
                       .Call<&UI_RoomActionBar::OnProduceButtonClick>()
                       .Call<&UI_RoomActionBar::OnUpgradeButtonClick>();

const PanelEvent<UI_Director> chooses(EventName::UI_SelectRoom, [](UI_Director& ui, const EventArgs& args) {
    const auto room = args.Holds<Shared<Building>>(0) ? args.Value<Shared<Building>>(0) : Shared<Building>();
    ui.InGameUIPanel->setRoomUI(room);
    if (room) TellLesson(room->UniqueID);
});

/// What the room can do, if it can.
template <class Capability>
Ref<Capability> Ask(const Building& room) {
    return room.SpawnedMesh ? room.SpawnedMesh->Get<Capability>() : nullptr;
}

}  // namespace

void UI_RoomActionBar::Created() {
    Bus::StartListening(EventName::UpdateUI, this, &UI_RoomActionBar::Refresh);
    for (int i = 0; i < int(InstantButtons.size()); ++i)
        InstantButtons[i]->object().Get<Button>()->OnClick.Add([this, i] { OnInstantButtonClick(i); });
    for (int i = 0; i < int(UseButtons.size()); ++i)
        UseButtons[i]->Get<Button>()->OnClick.Add([this, i] { OnUseButtonClick(i); });
}

void UI_RoomActionBar::Shown() {
    if (m_hiddenIn != clock::Frame() || m_shownRoom != m_currentSelectedRoom) Rise();
    m_shownRoom = m_currentSelectedRoom;
    Refresh();
    constexpr float High = 176;  // with its hem
    if (m_currentSelectedRoom) ShowAboveBar(*m_currentSelectedRoom, High);
}

void UI_RoomActionBar::Rise() {
    constexpr float TaskLeaves = 0.08f;
    m_rise.Complete();
    m_paper->SetPosition({0, -170});
    m_rise = Tween::Move(*m_paper, Vec2(0), 0.28f).Ease(Ease::OutBack).Delay(TaskLeaves).RealTime();
}

void UI_RoomActionBar::LeaveUnlessFor(const Shared<Building>& room) const {
    if (object().IsActive() && room != m_currentSelectedRoom) panel_motion::LeaveOver(*m_paper, {0, -1});
}

void UI_RoomActionBar::Hidden() {
    m_hiddenIn = clock::Frame();
    BarIsGone();
}

void UI_RoomActionBar::BlockClick() { RaycastHandler::hasClicked = true; }

void UI_RoomActionBar::UpdateUI(const Shared<Building>& selectedRoom) {
    m_currentSelectedRoom = selectedRoom;
    m_info = {};
    m_produceBuilding = nullptr;
    m_upgradeable = nullptr;
    m_useableRoom = nullptr;
    if (selectedRoom) {
        ShowName(*selectedRoom);
        if (const auto room = Ask<IDetails>(*selectedRoom)) m_info = room->GetDetails();
        m_produceBuilding = Ask<IProduce>(*selectedRoom);
        m_upgradeable = Ask<IUpgradeable>(*selectedRoom);
        m_useableRoom = Ask<IUseableRoom>(*selectedRoom);
    }
    InfoButton->SetActive(bool(m_info.baseRoom));
    UpgradeButton->SetActive(m_upgradeable && m_upgradeable->CanBeUpgrade());
    SetProduceUI();
    SetUseableRoomUI();
    FitIn();
}

void UI_RoomActionBar::ShowName(const Building& room) {
    const std::string& type = room.ItemTypeName();
    const bool hasLevels = type != "BoothShowcase" && type != "Field" && type != "Stairs" && type != "Entrance";
    RoomName->SetText(LocaHelper::GetRoomName(type));
    RoomLevel->SetText(LocaHelper::GetPhrase("LevelRequirementShort", room.Level()));
    RoomLevel->object().Parent()->SetActive(hasLevels);
}

// --- What it makes, and its jobs

void UI_RoomActionBar::SetProduceUI() {
    const bool produceAble = m_produceBuilding && m_produceBuilding->CanRoomProduce();
    m_ProcessIdRefs = m_produceBuilding ? m_produceBuilding->GetProcesses() : std::vector<IDRef>();
    ProduceButton->SetActive(produceAble);
    if (const auto* action = produceAble ? m_produceBuilding->GetProduceData() : nullptr)
        ProduceButton->Get<UI_RoomActionButton>()->setButton(
            LocaHelper::GetProduceActionName(m_currentSelectedRoom->ItemTypeName()), action->ActionIcon);
    const bool isAnyRunning = ShowJobs();
    ShowFilm(isAnyRunning);
}

bool UI_RoomActionBar::ShowJobs() {
    bool isAnyRunning = false;
    for (std::size_t i = 0; i < InstantButtons.size(); ++i) {
        auto& button = *InstantButtons[i];
        const bool isRunning = i < m_ProcessIdRefs.size() && !ProcessManager::Instance->IsReady(m_ProcessIdRefs[i]);
        button.object().SetActive(isRunning);
        if (!isRunning) continue;
        isAnyRunning = true;
        const IDRef& job = m_ProcessIdRefs[i];
        const auto alpaca = Cast<Alpaca>(Inventory::Instance().GetItemByID(job.DID));
        const bool isTutorial = IsTaught();
        button.Init(job, m_currentSelectedRoom->ItemTypeName() == "Office");
        const bool isOneOfMany = m_ProcessIdRefs.size() > 1;
        button.SetAdditionalActionInfoText(alpaca && isOneOfMany && !isTutorial ? AsTyped(alpaca->Name) : "");
        button.EnablePremiumCostDisplay(!isTutorial);
    }
    return isAnyRunning;
}

void UI_RoomActionBar::ShowFilm(bool isAnyRunning) {
    using Speedup = UI_RoomActionAdSpeedButton::Speedup;
    struct Offer {
        RoomProcess process;
        Speedup speedup;
    };
    constexpr Offer offers[] = {{RoomProcess::Building, Speedup::Building},
                                {RoomProcess::Upgrade, Speedup::Building},
                                {RoomProcess::Breeding, Speedup::Breeding},
                                {RoomProcess::CraftingDeco, Speedup::Decoration},
                                {RoomProcess::CraftingSpindle, Speedup::Spindle}};
    auto& button = *AdSpeedButton;
    bool isOffered = false;
    if (isAnyRunning && m_ProcessIdRefs.size() < InstantButtons.size()) {
        const auto& room = *m_currentSelectedRoom;
        const IDRef& job = m_ProcessIdRefs.front();
        const bool isOffice = room.ItemTypeName() == "Office";
        for (const auto& [process, speedup] : offers) {
            if (!ProcessManager::Instance->HasRoomEvent(process, room.GetRoomID(), room.GetGridID()) ||
                !UI_RoomActionAdSpeedButton::Pays(speedup, job, isOffice))
                continue;
            isOffered = true;
            button.Init(speedup, job, isOffice);
        }
    }
    button.object().SetActive(isOffered);
}

void UI_RoomActionBar::SetUseableRoomUI() {
    const auto actions = m_useableRoom ? m_useableRoom->roomActionsData() : std::vector<RoomActionsData>();
    for (std::size_t i = 0; i < UseButtons.size(); ++i) {
        UseButtons[i]->SetActive(i < actions.size());
        if (i >= actions.size()) continue;
        UseButtons[i]->Get<Button>()->SetNotYet(!actions[i].isOpen);
        UseButtons[i]->Get<UI_RoomActionButton>()->setButton(
            LocaHelper::GetUseActionName(m_currentSelectedRoom->ItemTypeName() + std::to_string(i)),
            actions[i].isOpen ? actions[i].ActionIcon : "sign-lock");
    }
}

/// The paper is as wide as its buttons, and ends before those in the corners: then the name is written smaller, and
/// what still finds no room scrolls.
void UI_RoomActionBar::FitIn() {
    constexpr float Corners = 2 * 222, Padding = 48, Gap = 12, NarrowName = 130, Star = 40;
    const float produce = ProduceButton->IsActiveSelf() ? ProduceButton->Get<Rect>()->Width() + Gap : 0;
    const float room = object().Get<Rect>()->Width() - Corners - Padding - Gap - produce;
    const float needed = m_buttons->object().Get<LayoutGroup>()->PreferredSize().x;
    Vec2 name = RoomName->PreferredSize(210);
    if (RoomLevel->object().Parent()->IsActiveSelf())
        name.x = std::max(name.x, Star + RoomLevel->PreferredSize(150).x);  // short names are narrower than their level
    name += m_padding_roomNameBackground;
    name.x = std::min(name.x, std::max(NarrowName, room - needed));
    m_roomNameParentPanel->SetSize(name);
    m_window->SetWidth(std::min(needed, room - name.x));
}

// --- What the buttons do

void UI_RoomActionBar::OnInfoButtonClick() {
    if (!m_info.baseRoom) return;
    Bus::TriggerEventGeneric(EventName::OpenInfoUI, {EventArgSpec(m_info)});
    Tell(Deed::PRESSINFOINROOMACTIONBAR);
}

void UI_RoomActionBar::OnProduceButtonClick() {
    if (!m_produceBuilding) return;
    m_produceBuilding->StartProduce();
    Bus::TriggerEvent(EventName::UpdateUI);
}

void UI_RoomActionBar::OnInstantButtonClick(int idx) {
    if (!m_produceBuilding || idx >= int(m_ProcessIdRefs.size())) return;
    const IDRef job = m_ProcessIdRefs[idx];
    m_produceBuilding->InstantFinished(job);
    Bus::TriggerEvent(EventName::UpdateUI);
    Tell(Trigger::TRIGGERINSTANTBUTTON);
}

void UI_RoomActionBar::OnUpgradeButtonClick() {
    if (!m_currentSelectedRoom) return;
    Bus::TriggerEventGeneric(EventName::OpenUpgradeRoomUI, {EventArgSpec(m_currentSelectedRoom)});
    Tell(Deed::TRIGGERUPGRADEROOMUI);
}

void UI_RoomActionBar::OnUseButtonClick(int actionID) {
    if (!m_useableRoom) return;
    m_useableRoom->UseRoomFunction(actionID);
    Bus::TriggerEvent(EventName::UpdateUI);
}

}  // namespace tundrel
