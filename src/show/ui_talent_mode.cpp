#include "show/ui_talent_mode.h"

#include <algorithm>
#include <utility>

#include "core/calls.h"
#include "core/event_bus.h"
#include "core/loca_helper.h"
#include "core/tell_player.h"
#include "economy/gamedata_handler.h"
#include "engine/base/clock.h"
#include "engine/scene/feel.h"
#include "engine/scene/tween.h"
#include "engine/scene/type.h"
#include "framework/panel_event.h"
#include "framework/panel_example.h"
#include "game/game_data_manager.h"
#include "items/booth_table.h"
#include "items/inventory.h"
#include "items/kinds/alpaca.h"
#include "scenes/scene_management.h"
#include "show/show_entry.h"
#include "trading/outcome/paid_match.h"
#include "ui/characters/alpaca/example_alpaca.h"
#include "ui/characters/widgets/moment.h"
#include "ui/characters/widgets/rarity_card.h"
#include "ui/trading/prep/mode_tickets.h"
#include "ui/trading/team_portrait.h"
#include "ui/ui_director.h"

namespace tundrel {

using namespace engine;

namespace {

const auto knownSlot = KnownType<TalentShowAlpacaSelection>().Call<&TalentShowAlpacaSelection::SelectAlpaca>();
const auto knownSwap = KnownType<AlpacaTalentSwapButton>().Call<&AlpacaTalentSwapButton::ConfirmSwap>();
const auto known = KnownType<UI_TalentMode>()
                       .Call<&UI_TalentMode::RefillOpen>()
                       .Call<&UI_TalentMode::StartMode>()
                       .Call<&UI_TalentMode::CloseAlpacaSelection>();

const PanelEvent<UI_Director> opens(EventName::OpenTalentShowPanel, [](UI_Director& ui) {
    ui.Open(ui.TalentShowPanel);
    ui.TalentShowPanel->Init();
});

const PanelExample example("TalentShow", [] {
    constexpr uint Level = 14;
    ExampleAlpaca();
    for (const auto& alpaca : GetAlpacas(talent_show::RollRivals(Level), InventoryOwner::Me))
        alpaca->SetCombatStats(Alpaca::GetCombatValues(true, alpaca->ItemRarity(), Level,
                                                       GamedataHandler::GetAlpacaStatTemplateData(Level), true));
    Bus::TriggerEvent(EventName::OpenTalentShowPanel);
    PanelExample::Then([] {  // two have been found
        auto& panel = dynamic_cast<UI_TalentMode&>(PanelNavigator::Instance->Find("TalentShow"));
        const auto slots = panel.object().GetAllInChildren<TalentShowAlpacaSelection>();
        auto herd = Inventory::Instance().GetAllFarmAlpacas(true);
        std::ranges::sort(herd, std::greater(), [](const auto& alpaca) { return alpaca->GetTradingPower(); });
        for (std::size_t i = 0; i < 2; ++i) slots.at(i)->ChangeToAlpaca(herd.at(i));
        panel.ShowWhetherReady();
    });
});

constexpr ModeTickets tickets(ExternalProcess::TalentTicketCounter);

}  // namespace

// --- A place on the stage

void TalentShowAlpacaSelection::InitSlot(UI_TalentMode& panel) {
    talentMode = &panel;
    m_currentAlpaca = nullptr;
    EmptyAlpacaPanel->SetActive(true);
    SelectedAlpacaPanel->SetActive(false);
}

void TalentShowAlpacaSelection::SelectAlpaca() {
    talentMode->OpenSelectAlpaca([slot = Ref(this)](const Shared<Alpaca>& alpaca) {
        if (slot) slot->ChangeToAlpaca(alpaca);
    });
}

void TalentShowAlpacaSelection::ChangeToAlpaca(const Shared<Alpaca>& alpaca) {
    if (!alpaca) return;
    EmptyAlpacaPanel->SetActive(false);
    SelectedAlpacaPanel->SetActive(true);
    m_currentAlpaca = alpaca;
    m_figure->SetAlpaca(alpaca, [this] { m_figure->Cheer(); });
    m_rarityCard->SetColor(RarityCard::ColorOf(alpaca->ItemRarity()));
    m_rarityCard->object().GetInChildren<Text>(true)->SetColor(RarityCard::InkOn(alpaca->ItemRarity()));
    m_summary->Show(alpaca);
}

/// Another panel lay over it.
void TalentShowAlpacaSelection::Shown() {
    if (m_currentAlpaca) m_figure->SetAlpaca(m_currentAlpaca);
}

void TalentShowAlpacaSelection::Rise(bool on) {
    constexpr float Height = 122, Seconds = 0.25f, Smaller = 0.9f;
    m_summary->object().SetActive(!on);
    Tween::MoveY(*m_place, on ? Height : 0, Seconds);
    Tween::Scale(*m_place, on ? Smaller : 1, Seconds);
}

void TalentShowAlpacaSelection::Hop() { feel::Hop(*m_place, 28); }

// --- Somebody of the herd

void AlpacaTalentSwapButton::InitSwapButton(const Shared<Alpaca>& alpaca, UI_TalentMode& panel) {
    talentMode = &panel;
    m_currentAlpaca = alpaca;
    m_summary->Show(alpaca);
    m_ring->SetColor(RarityCard::ColorOf(alpaca->ItemRarity()));
    ShowPortrait(*m_face, alpaca, [card = Ref(this), alpaca] { return card && card->m_currentAlpaca == alpaca; });
}

void AlpacaTalentSwapButton::ConfirmSwap() { talentMode->SetAlpaca(m_currentAlpaca); }

// --- Backstage

void UI_TalentMode::Init() {
    tickets.Begin();
    UpdateTicker();
    for (const auto& slot : talentShowAlpacaSelections) slot->InitSlot(*this);
    ShowWhetherReady();
}

void UI_TalentMode::Shown() {
    NoticeClosedRoad();
    SelectAlapacaPanel->SetActive(false);
    m_host->Show("CharactersHost");
}

/// A way that leads nowhere costs nothing.
void UI_TalentMode::NoticeClosedRoad() {
    if (!m_isOnItsWay || SceneManagement::Instance->LoadingModul()) return;
    m_isOnItsWay = false;
    PaidMatch::NeverBegan();
}

void UI_TalentMode::Frame() {
    constexpr float Pause = 0.5f;
    NoticeClosedRoad();
    updateTicker += clock::UnscaledDelta();
    if (updateTicker < Pause) return;
    updateTicker = 0;
    UpdateTicker();
}

/// Used tickets are pale.
void UI_TalentMode::UpdateTicker() {
    constexpr float Used = 0.3f, BesideNothing = 48;
    const int count = tickets.Count();
    for (int i = 0; i < int(m_tickets.size()); ++i) m_tickets[std::size_t(i)]->SetAlpha(i < count ? 1 : Used);
    m_clock->SetActive(!tickets.IsFull());
    m_ticketCorner->SetPosition({tickets.IsFull() ? BesideNothing : 0, 0, 0});
    tickets.ShowNext(*m_timeTicker, *AddButton);
}

void UI_TalentMode::RefillOpen() { tickets.Refill(); }

std::vector<Shared<Alpaca>> UI_TalentMode::Team() const {
    std::vector<Shared<Alpaca>> team;
    for (const auto& slot : talentShowAlpacaSelections)
        if (slot->m_currentAlpaca) team.push_back(slot->m_currentAlpaca);
    return team;
}

void UI_TalentMode::ShowWhetherReady() {
    const int missing = int(talentShowAlpacaSelections.size() - Team().size());
    m_startButton->SetNotYet(missing > 0);
    m_startWords->SetText(missing > 0 ? LocaHelper::GetPhrase("ChooseMore", missing)
                                      : LocaHelper::GetSingleWord("Start"));
}

// --- The choice

void UI_TalentMode::OpenSelectAlpaca(std::function<void(const Shared<Alpaca>&)> changeToAlpaca) {
    m_changeToAlpaca = std::move(changeToAlpaca);
    m_close->SetEnabled(false);  // now it is the way back from here
    for (const auto& slot : talentShowAlpacaSelections) slot->Rise(true);
    SelectAlapacaPanel->SetActive(true);
    SpawnAlpacaSelection();
    const Vec3 rest(0);
    SelectAlapacaPanel->SetPosition(rest - Vec3(0, 300, 0));
    Tween::Move(*SelectAlapacaPanel, rest, 0.25f);
}

void UI_TalentMode::SpawnAlpacaSelection() {
    auto herd = Inventory::Instance().GetAllFarmAlpacas(true);
    for (const auto& chosen : Team()) std::erase(herd, chosen);
    while (alpacaTalentSwapButtons.size() < herd.size()) {
        auto& card = m_swapButton->Copy(&m_shelf->Content().object());
        card.SetName("Alpaca" + std::to_string(alpacaTalentSwapButtons.size() + 1));
        alpacaTalentSwapButtons.push_back(card.Get<AlpacaTalentSwapButton>());
    }
    for (std::size_t i = 0; i < alpacaTalentSwapButtons.size(); ++i) {
        auto& card = *alpacaTalentSwapButtons[i];
        card.object().SetActive(i < herd.size());
        if (i < herd.size()) card.InitSwapButton(herd[i], *this);
    }
    m_shelf->SetPlace({0, 0});
}

void UI_TalentMode::SetAlpaca(const Shared<Alpaca>& selectedAlpaca) {
    if (const auto change = std::exchange(m_changeToAlpaca, nullptr)) change(selectedAlpaca);
    CloseAlpacaSelection();
}

void UI_TalentMode::CloseAlpacaSelection() {
    if (!SelectAlapacaPanel->IsActiveSelf()) return;
    SelectAlapacaPanel->SetActive(false);
    for (const auto& slot : talentShowAlpacaSelections) slot->Rise(false);
    ShowWhetherReady();
    After(0, [this] { m_close->SetEnabled(true); });  // the same tap doesn't close both
}

// --- Go!

void UI_TalentMode::StartMode() {
    if (m_isOnItsWay) return;
    if (tickets.Count() == 0) return tickets.Refill();
    const auto team = Team();
    if (team.size() < talentShowAlpacaSelections.size()) {
        for (const auto& slot : talentShowAlpacaSelections)
            if (!slot->m_currentAlpaca) slot->Hop();
        return TellPlayer(LocaHelper::GetPhrase("YouNeedThreeAlpacas"));
    }
    m_isOnItsWay = true;
    tickets.TakeOne();
    PaidMatch::Begin("talent show", 0, 0, 1);
    GameDataManager::Instance->DynamicBundles = bundlesToLoadID;
    talent_show::Prepare(team);
    Travel(Journey::ToMatch);
}

}  // namespace tundrel
