#include "ui/trading/prep/ui_endless_mode.h"

#include <algorithm>

#include "core/calls.h"
#include "core/event_bus.h"
#include "core/file_based_prefs.h"
#include "core/kvr_utils.h"
#include "core/lessons.h"
#include "core/loca_helper.h"
#include "core/tell_player.h"
#include "economy/base_ressources_manager.h"
#include "economy/gamedata_handler.h"
#include "engine/base/clock.h"
#include "engine/base/strings.h"
#include "engine/scene/type.h"
#include "farm/characters/booth_helpers.h"
#include "framework/panel_event.h"
#include "framework/panel_example.h"
#include "game/game_data_manager.h"
#include "items/booth_table.h"
#include "items/kinds/alpaca.h"
#include "items/kinds/booth.h"
#include "items/kinds/worker.h"
#include "trading/data/trading_sequence.h"
#include "trading/outcome/paid_match.h"
#include "ui/trading/prep/mode_tickets.h"
#include "ui/trading/prep/own_team.h"
#include "ui/ui_director.h"

namespace tundrel {

using namespace engine;

namespace {

const auto known = KnownType<UI_EndlessMode>().Call<&UI_EndlessMode::StartMode>().Call<&UI_EndlessMode::RefillOpen>();

const PanelEvent<UI_Director> opens(EventName::OpenEndlessMode, [](UI_Director& ui) {
    ui.Open(ui.EndlessModePanel);
    ui.EndlessModePanel->Init();
});

void ShowWeekOf(int buses) {
    EndlessSave week;
    week.BeginWeekIfDue();
    week.CountRun(buses);
    week.weeklyclaimedRewards = {0, 1};
    FileBasedPrefs::Store(EndlessSave::SaveKey, week, false);
    Bus::TriggerEvent(EventName::OpenEndlessMode);
}
const PanelExample example("EndlessMode", [] { ShowWeekOf(47); });
const PanelExample afterManyRuns("EndlessMode-Full", [] { ShowWeekOf(1223); });

constexpr ModeTickets tickets(ExternalProcess::EndlessTicketCounter);

}  // namespace

void UI_EndlessMode::Shown() {
    m_hasStarted = false;
    Bus::StartListening(EventName::UpdateBoothUI, this, &UI_EndlessMode::updatePlayerState);
    if (m_mission) Init();  // somebody's sheet was open
}

void UI_EndlessMode::Hidden() {
    Bus::StopListening(EventName::UpdateBoothUI, this, &UI_EndlessMode::updatePlayerState);
}

void UI_EndlessMode::Init() {
    tickets.Begin();
    if (!m_mission) m_mission = std::make_shared<TradingSequence>();
    FillEmptyBooth();
    updatePlayerState();
    endlessSave = FileBasedPrefs::LoadOrNew<EndlessSave>(EndlessSave::SaveKey);
    BeginWeekIfDue();
    UpdateTicker();
    SetupReward();
    m_weeklyWaveTicker->SetText(BaseRessourcesManager::RessourceFormating(endlessSave.weeklyWaveCount));
    const auto& claimed = endlessSave.weeklyclaimedRewards;
    const int last = claimed.empty() ? 0 : std::max(0, std::ranges::max(claimed));
    if (!m_busRewardElements.empty())
        ScrollTo(*m_busRewardElements[std::min(std::size_t(last), m_busRewardElements.size() - 1)]);
}

void UI_EndlessMode::updatePlayerState() {
    constexpr int Members = 5;
    const auto team = BoothTable::OfPlayer();
    SetPlayerTeam(*m_mission);
    playerBoothPowerEstimate->SetText(
        BaseRessourcesManager::RessourceFormating(GetSumOfPowerEstimates(m_mission->PlayerTraidingSet)));
    PlayerTransform->Show(*team, true);
    PlayerTransform->ShowPlaces(*team, Booth::GetMaxAlpacaSlots(), Booth::GetMaxWorkerSlots(), Members);
    ShowFigures(m_playerFigures, *team);
}

// --- Tickets and the week

void UI_EndlessMode::Frame() {
    constexpr float Pause = 0.5f;
    updateTicker += clock::UnscaledDelta();
    if (updateTicker < Pause || !m_mission) return;
    updateTicker = 0;
    UpdateTicker();
}

/// What the last one has brought and nobody has taken comes now.
bool UI_EndlessMode::BeginWeekIfDue() {
    auto next = endlessSave;
    if (!next.BeginWeekIfDue()) return false;
    SetupReward();
    std::vector<Shared<Item>> left;
    for (const auto& row : m_busRewardElements)
        if (auto taken = row->Take()) left.push_back(std::move(taken));
    endlessSave = std::move(next);
    FileBasedPrefs::Store(EndlessSave::SaveKey, endlessSave, true);
    if (!left.empty()) ShowReward(left);
    return true;
}

void UI_EndlessMode::UpdateTicker() {
    if (BeginWeekIfDue()) return Init();
    m_weeklyTimeTicker->SetText(LocaHelper::GetPhrase(
        "TimeLeft", std::string(engine::Trim(KVRUtils::ConvertSecToFormat(endlessSave.SecondsLeft(), 2)))));
    m_ticketCount->SetText(std::to_string(tickets.Count()));
    tickets.ShowNext(*m_timeTicker, *AddButton);
}

void UI_EndlessMode::RefillOpen() { tickets.Refill(); }

// --- What the week brings

void UI_EndlessMode::SetupReward() {
    const auto& ids = GamedataHandler::GetWeeklyBusRushRewardData();
    while (m_busRewardElements.size() < ids.size()) {
        auto& row = BusRewardElementPrefab->Copy(&m_scrollView->Content().object());
        row.SetActive(true);
        m_busRewardElements.push_back(row.Get<BusRewardElement>());
    }
    int before = 0;
    for (std::size_t i = 0; i < ids.size(); ++i) {
        const auto& info = GamedataHandler::GetBusRushWeeklyRewardInfoData(ids[i]);
        m_busRewardElements[i]->InitElement(info, endlessSave.weeklyWaveCount >= info.BusTarget,
                                            endlessSave.IsClaimed(ids[i]), ids[i], *this);
        m_busRewardElements[i]->ShowRoad(before, endlessSave.weeklyWaveCount);
        before = info.BusTarget;
    }
}

void UI_EndlessMode::ClaimElement(int selectedID) {
    endlessSave.weeklyclaimedRewards.push_back(selectedID);
    FileBasedPrefs::Store(EndlessSave::SaveKey, endlessSave, true);
}

/// What was taken last stands at the left.
void UI_EndlessMode::ScrollTo(const BusRewardElement& row) {
    constexpr float FromEdge = 75;
    const float at = row.object().Get<Rect>()->InParent().center().x - m_scrollView->Content().Local().min.x;
    auto& content = m_scrollView->Content();
    const float room = std::max(0.0f, content.Width() - m_scrollView->object().Get<Rect>()->Width());
    content.SetPosition({-std::clamp(at - FromEdge, 0.0f, room), content.Position().y});
}

// --- Go!

void UI_EndlessMode::StartMode() {
    if (tickets.Count() == 0) return tickets.Refill();
    if (Booth::GetBoothAlpaca().empty() || Booth::GetBoothWorker().empty()) {
        TellInPanel("InvalidBoothSetup");
        return Tell(HintStep::CLOSEPANEL);
    }
    SetOff([this] { Begin(); });
}

void UI_EndlessMode::Begin() {
    if (m_hasStarted || tickets.Count() == 0) return;
    m_hasStarted = true;
    tickets.TakeOne();
    PaidMatch::Begin("bus rush", 0, 1);
    auto& game = *GameDataManager::Instance;
    m_mission->MissionName = LocaHelper::GetSingleWord("ReplayMission");
    m_mission->PlayerTradingUsableElements = {};
    SetPlayerTeam(*m_mission);
    game.CustomtradingSequenceToLoad = m_mission;
    game.TradingType = TradingType::Endless;
    game.currentEnemyLevel = m_mission->EnemyLevel;
    game.TriedMissionIndex = -1;
    Travel(Journey::ToMatch);
}

}  // namespace tundrel
