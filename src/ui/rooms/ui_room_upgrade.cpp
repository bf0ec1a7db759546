#include "ui/rooms/ui_room_upgrade.h"

#include <algorithm>

#include "core/event_bus.h"
#include "core/hints.h"
#include "core/kvr_utils.h"
#include "core/lessons.h"
#include "core/loca_helper.h"
#include "core/tell_player.h"
#include "data/shop_layer.h"
#include "economy/base_ressources_manager.h"
#include "economy/gamedata_handler.h"
#include "engine/scene/type.h"
#include "framework/cost_text.h"
#include "framework/panel_example.h"
#include "items/inventory.h"
#include "items/kinds/building.h"
#include "scenes/item_factory.h"
#include "ui/messages/ui_message_panel.h"
#include "ui/rooms/example_rooms.h"
#include "ui/rooms/room_values.h"
#include "ui/rooms/ui_upgrade_info_office.h"
#include "ui/rooms/ui_upgrade_room_panel.h"
#include "ui/ui_director.h"

namespace tundrel {

using namespace engine;
using Bus = KVREventManager;
using Manager = BaseRessourcesManager;

namespace {

const KnownType<UI_SubupgradeButton> knownButton("UI_SubupgradeButton");
const auto known = KnownType<UI_RoomUpgrade>("UI_RoomUpgrade")
                       .Call<&UI_RoomUpgrade::ClosePanel>("ClosePanel")
                       .Call<&UI_RoomUpgrade::SwitchToRoomUpgrade>("SwitchToRoomUpgrade")
                       .Call<&UI_RoomUpgrade::UpgradeRoom>("UpgradeRoom")
                       .Call<&UI_RoomUpgrade::InstantUpgrade>("InstantUpgrade")
                       .Call<&UI_RoomUpgrade::Subupgrade>("Subupgrade")
                       .Call<&UI_RoomUpgrade::ShowMaxSlotUpgraded>("ShowMaxSlotUpgraded")
                       .Call<&UI_RoomUpgrade::ClickOnRoomHQRequirement>("ClickOnRoomHQRequirement");

const PanelExample example("UpgradeRoom_V2", [] {
    const auto stable = ExampleRoom("Stable", 1);
    stable->roomInformation->SubUpgrades = {1, 0, 0};
    UI_UpgradeRoomPanel::OpenImprovements(stable);
});
const PanelExample full("UpgradeRoom_V2-Full", [] {
    const auto storage = ExampleRoom("Storage", 1);
    storage->ChangeLevel(4);  // from here on it holds four things
    UI_UpgradeRoomPanel::OpenImprovements(storage);
    const auto& ui = UI_Director::Get();
    ui.UpgradeRoomPanel_V2->SwitchToRoomUpgrade();
});

}  // namespace

// --- A button

void UI_SubupgradeButton::Show(const Improvement& improvement) {
    const bool isLocked = improvement.IsLocked(), isDone = !isLocked && !improvement.CanImprove();
    const auto [now, change] = improvement.Value();
    const int step = improvement.Step();
    IsLocked->SetActive(isLocked);
    Unlocked->SetActive(!isLocked);
    SubgradeImage->SetSprite(improvement.icon);
    LevelBadge->SetActive(step != 0);
    LevelText->SetText(std::to_string(step));
    m_words->SetText(LocaHelper::GetSingleWord(improvement.words));
    const auto [taken, open] = improvement.Steps();
    m_hint->SetText(isLocked ? LocaHelper::GetSingleWord("SubgradeIsLocked")
                    : isDone ? LocaHelper::GetPhrase("AllStepsDone")
                             : LocaHelper::GetPhrase("StepsTaken", taken, open));
    m_now->SetText(now);
    m_more->SetText(change);
    m_more->object().SetActive(!isDone);
    m_done->SetActive(isDone);
}

void UI_SubupgradeButton::Select(bool on) {
    constexpr auto Cream = Color::Hex(0xFAE4C3), Butter = Color::Hex(0xF8D077);
    constexpr float WithinRing = 6;
    m_paper->SetColor(on ? Butter : Cream);
    const float edge = on ? WithinRing : 0;
    m_paper->GetRect().Fill({edge, edge, edge, edge});
    Selection->SetActive(on);
}

// --- Two views

void UI_RoomUpgrade::init(const Shared<Building>& selectedRoom) {
    m_currentSelectedRoom = selectedRoom;
    ShowName();
    DescriptionText->SetText(LocaHelper::GetRoomDescription(selectedRoom->ItemTypeName()));
    m_improvements = ImprovementsOf(selectedRoom);
    MakeButtons();
    if (IsOffice()) m_unlocks->SetInfo();
    ShowView(false);
    const auto open = std::ranges::find_if(m_improvements, &Improvement::CanImprove);
    SelectSlot(open == m_improvements.end() ? 0 : int(open - m_improvements.begin()), true);
}

void UI_RoomUpgrade::ShowView(bool ofTheRoom) {
    m_showsRoom = ofTheRoom;
    m_slots->SetActive(!ofTheRoom && !IsOffice());
    m_unlocks->object().SetActive(IsOffice());
    ShowValues(ofTheRoom);
    UpgradeButton->object().SetActive(ofTheRoom);
    m_instantButton->object().Parent()->SetActive(ofTheRoom);
    SetProgressBar();
    ShowGoal();
    ShowNeed();
    UpdateUI();
}

/// The office needs its wishes fulfilled, all others need the office.
void UI_RoomUpgrade::ShowNeed() {
    const bool isInTheWay = !IsLastLevel() && !HasOffice() && (m_showsRoom || IsOffice());
    m_need->SetActive(isInTheWay);
    DescriptionText->object().SetActive(m_showsRoom && !isInTheWay);  // only one of them finds room
    if (isInTheWay) WriteNeed(*m_need, *RequieredHQLevelText);
    UpgradeButton->SetNotYet(isInTheWay);
    m_instantButton->SetNotYet(isInTheWay);
}

/// What all the steps lead to. Many improvements need the room for themselves.
void UI_RoomUpgrade::ShowGoal() {
    constexpr std::size_t Few = 2;
    const auto values = ValuesOf(*m_currentSelectedRoom);
    const bool isShown = !m_showsRoom && !IsOffice() && !IsLastLevel() && m_improvements.size() <= Few &&
                         !values.empty() && values[0].next > values[0].now;
    m_goal->SetActive(isShown);
    if (!isShown) return;
    m_goalLevel->SetText(std::to_string(m_currentSelectedRoom->Level() + 1));
    m_goalWords->SetText(values[0].title);
    m_goalValue->SetText("+" + KVRUtils::ConvertNumberToShortFormat(values[0].next - values[0].now));
}

void UI_RoomUpgrade::UpdateUI() {
    if (!m_currentSelectedRoom) return;
    UpgradeScreen::UpdateUI();
    if (!m_showsRoom) m_bill->SetActive(false);
    if (currentSelected >= 0) UpdateSubgradeInfo();
}

void UI_RoomUpgrade::SwitchToRoomUpgrade() {
    const bool isOffice = IsOffice();
    ShowView(true);
    if (isOffice) Tell(Trigger::PRESSHQUPGRADEPANEL);
}

void UI_RoomUpgrade::ClosePanel() {
    if (m_showsRoom && m_currentSelectedRoom) return ShowView(false);
    ScreenCancel();
}

// --- Improvements

void UI_RoomUpgrade::MakeButtons() {
    for (const auto& button : uI_SubupgradeButtons) button->object().Destroy();
    uI_SubupgradeButtons.clear();
    currentSelected = -1;
    for (int i = 0; i < int(m_improvements.size()); ++i) {
        Object& copy = m_slotTemplate->Copy(SpawnTransform.Get());
        copy.SetActive(true);
        const auto button = copy.Get<UI_SubupgradeButton>();
        button->Show(m_improvements[i]);
        button->Select(false);
        copy.GetInChildren<Button>(true)->OnClick.Add([this, i] { SelectSlot(i, false); });
        uI_SubupgradeButtons.push_back(button);
    }
}

void UI_RoomUpgrade::SelectSlot(int slot, bool isInit) {
    if (slot >= int(m_improvements.size()) || slot == currentSelected) return;
    if (m_improvements[slot].IsLocked()) {
        if (!isInit) TellPlayer(LocaHelper::GetSingleWord("SubgradeIsLocked"));
        return;
    }
    if (currentSelected >= 0) uI_SubupgradeButtons[currentSelected]->Select(false);
    currentSelected = slot;
    uI_SubupgradeButtons[slot]->Select(true);
    UpdateSubgradeInfo();
}

void UI_RoomUpgrade::UpdateSubgradeInfo() {
    const auto& chosen = m_improvements[currentSelected];
    const auto [type, amount] = chosen.Price();
    const std::string key = Manager::MapResourceEnumToItemTypeName(type);
    SubgradeCostImage->SetSprite(ItemFactory::GetItemSprite(key));
    ShowCost(*SubgradeCostText, KVRUtils::ConvertNumberToShortFormat(float(amount)), chosen.CanPay());
}

/// All that is open on this level: only then the room itself can grow.
void UI_RoomUpgrade::SetProgressBar() {
    int done = 0, all = 0;
    for (const auto& improvement : m_improvements) {
        const auto [taken, open] = improvement.Steps();
        done += taken;
        all += open;
    }
    IsMaxSubs = done == all;
    const auto* upgradeable = Upgradeable();
    const bool canGrow = upgradeable && upgradeable->CanBeUpgrade();
    m_steps->SetActive(!IsMaxSubs && !m_showsRoom);
    ProgressBar->SetValue(all == 0 ? 1 : float(done) / float(all));
    BarValue->SetText(LocaHelper::GetPhrase("StepsThenGrow", done, all));
    SubgradeImproveButton->SetActive(!m_showsRoom && !IsMaxSubs);
    RoomSwitchButton->SetActive(!m_showsRoom && IsMaxSubs && canGrow);
    SubgradeMaxButton->SetActive(!m_showsRoom && IsMaxSubs && !canGrow);
}

int UI_RoomUpgrade::NextToImprove() const {
    const auto& room = m_improvements[currentSelected].room;
    const int count = int(m_improvements.size());
    for (int i = 1; i < count; ++i) {
        const int slot = (currentSelected + i) % count;
        if (m_improvements[slot].room == room && m_improvements[slot].CanImprove()) return slot;
    }
    return currentSelected;
}

void UI_RoomUpgrade::Subupgrade() {
    if (currentSelected < 0 || !m_improvements[currentSelected].CanImprove())
        return TellPlayer(LocaHelper::GetSingleWord("SubgradeCantUpgrade"));
    const auto& chosen = m_improvements[currentSelected];
    if (!chosen.Improve())
        return Bus::TriggerEventGeneric(
            EventName::OpenPremiumShop,
            {EventArgSpec(std::vector{ShopLayer::Ressources, ShopLayer::Diamonds},
                          {.valueString = Manager::MapResourceEnumToItemTypeName(chosen.Price().first)}),
             EventArg{.valueString = "Resource Redirect"}});
    uI_SubupgradeButtons[currentSelected]->Show(chosen);
    if (!chosen.CanImprove()) SelectSlot(NextToImprove(), false);
    UpdateSubgradeInfo();
    SetProgressBar();
}

void UI_RoomUpgrade::ShowMaxSlotUpgraded() { TellPlayer(LocaHelper::GetPhrase("MaxUpgradeReached")); }

// --- The room's next level

void UI_RoomUpgrade::UpgradeRoom() {
    if (m_currentSelectedRoom && !Manager::Instance->FitsStorage(Cost(true)))
        return TellInPanel("NotEnoughStorageCapacity", MessageKind::STORAGETOSMALLMESSAGE);
    UpgradeScreen::UpgradeRoom();
}

void UI_RoomUpgrade::TellWhatIsNeeded() const {
    const bool isOffice = IsOffice() && !GamedataHandler::CanUpgradeHQ();
    TellPlayer(isOffice ? LocaHelper::GetFeedbackMessageText("CompleteAllRequirements")
                        : LocaHelper::GetFeedbackMessageText("YouNeedToUpgradeYourOfficeToLevel",
                                                             Inventory::Instance().GetHQLevel() + 1));
}

void UI_RoomUpgrade::ClickOnFirstHQRequirement() {
    const auto wishes = GamedataHandler::GetHQUpgradeRequirement();
    if (!wishes.empty()) ShowWayTo(*wishes.front());
}

void UI_RoomUpgrade::ClickOnRoomHQRequirement() {
    if (IsOffice()) return ClickOnFirstHQRequirement();
    UI_MessagePanel::GoToRoom("Office", true);
}

}  // namespace tundrel
