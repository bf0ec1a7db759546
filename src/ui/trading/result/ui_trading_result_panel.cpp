#include "ui/trading/result/ui_trading_result_panel.h"

#include <algorithm>
#include <utility>

#include "core/event_bus.h"
#include "core/file_based_prefs.h"
#include "core/game_data_manager.h"
#include "core/loca_helper.h"
#include "core/report.h"
#include "economy/gamedata_handler.h"
#include "economy/progress_manager.h"
#include "engine/base/clock.h"
#include "engine/scene/tween.h"
#include "engine/scene/type.h"
#include "items/inventory.h"
#include "items/item.h"
#include "online/firebase_manager.h"
#include "online/google_mobile_ads_manager.h"
#include "online/online_manager.h"
#include "quests/fallback_state.h"
#include "scenes/audio_manager.h"
#include "scenes/play_sound.h"
#include "trading/data/endless_save.h"
#include "trading/data/trading_loading_manager.h"
#include "trading/trading.h"
#include "ui/framework/panel_event.h"
#include "ui/framework/ui_director_trading.h"
#include "ui/framework/ui_validation_popup.h"
#include "ui/trading/mission_report.h"
#include "ui/trading/ui_trend_icon_button.h"

namespace tundrel {

using namespace engine;
using Bus = KVREventManager;

namespace {

const auto known = KnownType<UI_TradingResultPanel>("UI_TradingResultPanel")
                       .Call<&UI_TradingResultPanel::OnExitButtonClick>("OnExitButtonClick")
                       .Call<&UI_TradingResultPanel::ClaimLockedRewardByAds>("ClaimLockedRewardByAds");

/// It comes even if something else has opened in this very frame.
void ShowResult(UI_DirectorTrading& ui) {
    if (ui.IsOnTransmissionCooldown()) return ui.After(0.02f, [&ui] { ShowResult(ui); });
    if (!ui.IsShown(ui.ResultUIPanel)) ui.Open(ui.ResultUIPanel);
    ui.ResultUIPanel->initResultUI();
}
const PanelEvent<UI_DirectorTrading> opens(EventName::OpenTradingResultUI, &ShowResult);

/// Whoever has lost several times against an equal gets a little help.
const bool isCounted = [] {
    TradingBalanceManager::LosesTillLastWon = [] { return FallbackState::Get().LosesTillLastWon; };
    return true;
}();

constexpr float UnlocksAfter = 1, ExtrasAfter = 2.75f, ConfirmAfter = 2, MusicFades = 1.5f;

bool IsMission() { return GameDataManager::Instance->TradingType == TradingType::Mission; }
bool IsReplay() { return GameDataManager::Instance->TradingType == TradingType::Replay; }
AdType Film() {
    return IsMission()  ? AdType::DoubledMissionReward
           : IsReplay() ? AdType::DoubledDailyReward
                        : AdType::DoubledBusRushReward;
}
bool HasFilms() { return GoogleMobileAdsManager::Offers(Film()); }

}  // namespace

void UI_TradingResultPanel::initResultUI() {
    const auto match = Trading::Instance;
    if (std::exchange(m_isFilled, true) || !match) return;
    lockInput = true;
    clock::SetScale(1);
    m_confirmButton->SetActive(false);
    AdUnlockRewardButton->SetActive(false);
    for (const auto& part : m_standardPanel) part->SetActive(!match->IsEndless());
    for (const auto& part : m_endlessPanel) part->SetActive(match->IsEndless());
    if (match->IsEndless())
        ShowBusRush();
    else
        ShowMission(match->endingCondition == TradingMatch::EndingCondition::Won);
    cleanUpTradingScene();
    After(UnlocksAfter, [this] { lockInput = false; });
}

void UI_TradingResultPanel::ShowMission(bool isWon) {
    const auto& match = *Trading::Instance;
    auto& progress = *ProgressManager::Instance;
    const auto [area, mission] = progress.GetLastTriedLevel();
    const bool brings = isWon && (!IsMission() || !progress.AllreadyCompleted(area, mission));
    TrackDataForEnd(isWon);
    Record(isWon);
    if (brings) {
        // Mission and reward go into the same save: whoever leaves now has both or can try again.
        MissionReward reward(*match.tradingSequence, match.Collectables, HasFilms());
        if (IsMission()) CompleteMission();
        if (IsReplay()) CompleteReplayMission();
        if ((IsMission() || IsReplay()) && OnlineManager::Instance) OnlineManager::Instance->PlayedTradeMission();
        MissionReward::Grant(reward.granted);
        lockedByAds = std::move(reward.lockedByAds);
        reward_pickMaterial->Show(reward.lines, true);
        After(ExtrasAfter, [this] { reward_pickMaterial->CountExtras(); });
    }
    FileBasedPrefs::ManualySave();

    m_rewards->SetActive(brings);
    PlaySound(isWon ? SoundType::Trading_Success : SoundType::Trading_Fail);
    ShowTitle(isWon);
    ShowReason();
    UpdateButtons();
    m_confirmButtonText->SetText(LocaHelper::GetSingleWord(isWon ? "Claim" : "OK"));
    After(UnlocksAfter / 2, [this] {
        if (IsMission() && FirebaseManager::Instance) FirebaseManager::Instance->SubmitDataToFirebase(false);
    });
    After(ConfirmAfter, [this] { setConfirmButtonActive(); });
}

// --- After the bus rush

static int BusesOf(const TradingMatch& match) { return match.waveCount - match.startWaveCount; }

/// The week's buses and the reward go into the same save.
MissionReward UI_TradingResultPanel::RecordBusRush() const {
    const auto& match = *Trading::Instance;
    const int buses = BusesOf(match);
    auto week = FileBasedPrefs::LoadOrNew<EndlessSave>(EndlessSave::SaveKey);
    week.CountRun(buses);
    FileBasedPrefs::Store(EndlessSave::SaveKey, week, true);
    ProgressManager::Instance->ChangeValue(FilterCategory::Amount, "PEBRM", 1);
    ProgressManager::Instance->ChangeValue(FilterCategory::Amount, "BBURC", buses);
    Report("bus_rush_ended", {{"bus_count", buses}});
    auto reward =
        MissionReward::OfBusRush(match.GetEndlessPointValue() + match.startingWaveBonus, match.waveCount, HasFilms());
    MissionReward::Grant(reward.granted);
    FileBasedPrefs::ManualySave();
    return reward;
}

void UI_TradingResultPanel::ShowBusRush() {
    constexpr float RushConfirmAfter = 3;
    const auto& match = *Trading::Instance;
    auto reward = RecordBusRush();
    lockedByAds = std::move(reward.lockedByAds);
    const std::string buses = std::to_string(BusesOf(match));
    busNumberText->SetText(buses);
    busNumberTextOnBus->SetText("#" + buses);
    m_BonusText->SetText(LocaHelper::GetSingleWord("Bonus") + " +" + std::to_string(match.startingWaveBonus));
    m_ScoreText->SetText(std::to_string(match.GetEndlessPointValue()));
    m_confirmButtonText->SetText(LocaHelper::GetSingleWord("Claim"));
    WinFx->SetActive(true);
    m_failure->SetActive(false);
    ShowFigures(m_playerFigures,
                GetBoothTable(match.tradingSequence->PlayerTraidingSet, InventoryOwner::TradingResultPlayer));
    PlaySound(SoundType::Trading_Success);
    Start(DriveBus(std::move(reward.lines)));
    Start(CountScore());
    After(RushConfirmAfter, [this] { setConfirmButtonActive(); });
}

/// It leaves the presents behind it.
Routine UI_TradingResultPanel::DriveBus(std::vector<RewardLine> rewards) {
    constexpr float Delay = 0.6f, Duration = 2;
    const Vec3 from = m_busStart->Position(), to = m_busTarget->Position();
    m_rewardBusImage->SetPosition(from);
    co_await RealSeconds(Delay);
    PlaySound(SoundType::BR_Bus_Driveby);
    bool isUnloaded = false;
    for (float time = 0; time < Duration; time += clock::Delta()) {
        m_rewardBusImage->SetPosition(glm::mix(from, to, time / Duration));
        if (time > Duration / 2 && !std::exchange(isUnloaded, true)) m_rushRewards->Show(rewards, true);
        co_await NextFrame();
    }
    m_rewardBusImage->SetPosition(to);
    if (!isUnloaded) m_rushRewards->Show(rewards, true);
    PlaySound(SoundType::BR_Bus_ResultScreen_Logo);
}

/// What the first waves were worth comes on top at last.
Routine UI_TradingResultPanel::CountScore() {
    constexpr float Delay = 2.8f, Duration = 2;
    const float points = float(Trading::Instance->GetEndlessPointValue());
    const float bonus = float(Trading::Instance->startingWaveBonus);
    co_await RealSeconds(Delay);
    for (float time = 0; time < Duration; time += clock::Delta()) {
        m_ScoreText->SetText(std::to_string(int(points + bonus * time / Duration)));
        co_await NextFrame();
    }
    m_ScoreText->SetText(std::to_string(int(points + bonus)));
}

// --- What stays

void UI_TradingResultPanel::Record(bool isWon) {
    if (IsMission() || IsReplay()) ProgressManager::Instance->AddPlayedStoryMissions();
    FallbackState::Change([&](auto& hints) { isWon ? hints.WonMatch() : hints.LostMatch(IsReplay()); });
}

void UI_TradingResultPanel::CompleteMission() {
    constexpr std::pair OffersCome{0, 6};
    auto& progress = *ProgressManager::Instance;
    progress.CompleteLevel();
    if (const int story = Trading::Instance->tradingSequence->TriggerStoryDialog; story != -1)
        FallbackState::Change([&](auto& hints) { hints.CompleteMissionWithStoryFlag = story; });
    if (progress.GetLastTriedLevel() == OffersCome) GameDataManager::Instance->TriedMissionIndex = 0;
}

void UI_TradingResultPanel::CompleteReplayMission() {
    auto save = Inventory::LoadReplay();
    const auto played = std::exchange(TradingLoadingManager::PlayedReplay, {-1, -1});
    const auto gone = std::erase_if(save.replayElements, [&](const ReplayElement& replay) {
        return std::pair(replay.BiomIndex, replay.MissionIndex) == played;
    });
    if (gone > 0) Inventory::SaveReplay(save);
    GameDataManager::Instance->TriedMissionIndex = -1;
    ProgressManager::Instance->ChangeValue(FilterCategory::Amount, ReplayElement::MISSION_KEY, 1);
}

void UI_TradingResultPanel::TrackDataForEnd(bool isWon) const {
    const auto& match = *Trading::Instance;
    const int ours = match.PlayerBooth.WonCustomer, theirs = match.EnemyBooth.WonCustomer;
    const int loser = isWon ? theirs : ours, winner = isWon ? ours : theirs;
    const MissionReport report(*match.tradingSequence);
    auto tell = report.Ratios();
    const auto [area, mission] = ProgressManager::Instance->GetLastTriedLevel();
    if (IsMission() && isWon && match.tradingSequence->IsBossMission()) {
        if (std::pair(area, mission) == GamedataHandler::BARRIER_MISSION) Report("all_trade_shows_won");
        Report("biom_finished", {{"biom_num", area + 1}});
        FirebaseManager::sendAppsflyEvent("biom_finished");
    }
    tell.insert(tell.begin() + 2, {"time_accelaration", match.SettedSpeed});
    if (IsMission()) tell.push_back({"play_num", FallbackState::Get().LosesTillLastWon + 1});
    tell.push_back({"success", int(isWon)});
    tell.push_back({"loser_ratio", winner == 0 ? 0 : float(loser) / float(winner)});
    Report(IsMission() ? "trade_show_ended" : "trade_show_daily_ended", tell);
    if (IsMission()) FirebaseManager::sendAppsflyEvent("trade_show_ended");
}

// --- What is seen

/// It hangs from the cloth, one tongue a letter.
void UI_TradingResultPanel::ShowTitle(bool isWon) {
    constexpr float Widest = 76, Room = 860, Space = 0.5f, Tilts[] = {-2, 1.5f, -1, 2};
    WinFx->SetActive(isWon);
    m_failure->SetActive(!isWon);
    const std::string title = LocaHelper::GetSingleWord(isWon ? "TradingWon" : "TradingLost");
    std::vector<std::string> letters;
    for (const char c : title) {
        if ((c & 0xC0) == 0x80)  // goes on with the letter before
            letters.back() += c;
        else
            letters.emplace_back(1, c);
    }
    float width = 0;
    for (const auto& letter : letters) width += letter == " " ? Space : 1;
    const float step = std::min(Widest, Room / width);
    float x = -step * width / 2;
    for (std::size_t i = 0; i < letters.size(); ++i) {
        const bool isSpace = letters[i] == " ";
        if (!isSpace) {
            Object& letter = m_letter->Copy(m_letters.Get());
            letter.Get<Image>()->SetSprite(isWon ? "letter-won" : "letter-lost");
            letter.GetInChildren<Text>(true)->SetText(letters[i]);
            letter.Get<Rect>()->SetPosition({x + step / 2, 0});
            letter.SetRotationZ(Tilts[i % 4]);
            letter.SetActive(true);
            letter.SetScale({step / Widest, 0, 1});
            Tween::ScaleY(letter, step / Widest, 0.3f).Ease(Ease::OutBack).Delay(0.06f * float(i));
        }
        x += step * (isSpace ? Space : 1);
    }
}

/// Where one side was better: guests, power, and what today's guests like.
void UI_TradingResultPanel::ShowReason() {
    const auto& match = *Trading::Instance;
    const auto& mission = *match.tradingSequence;
    const auto compare = [this](const char* fact, int ours, int theirs) {
        constexpr Color Better = Color::Hex(0x5B3129), Worse = Color::Hex(0xC48A58);
        const auto row = m_reason->Find(fact);
        const auto left = row->Find("Ours")->Get<Text>(), right = row->Find("Theirs")->Get<Text>();
        left->SetText(std::to_string(ours));
        right->SetText(std::to_string(theirs));
        left->SetColor(ours >= theirs ? Better : Worse);
        right->SetColor(theirs >= ours ? Better : Worse);
    };
    compare("Guests", match.PlayerBooth.WonCustomer, match.EnemyBooth.WonCustomer);
    compare("Power", GetSumOfPowerEstimates(mission.PlayerTraidingSet),
            GetSumOfPowerEstimates(mission.EnemyTraidingSet));
    const CustomerTrend trend = mission.customerTrend;
    const bool hasTrend = trend != CustomerTrend::NoSpecial && trend != CustomerTrend::Boss;
    m_reason->Find("Trend")->SetActive(hasTrend);
    if (!hasTrend) return;
    m_reason->Find("Trend/Icon")->Get<Image>()->SetSprite(UI_TrendIconButton::IconOf(trend));
    compare("Trend", GetTrendAffinity(mission.PlayerTraidingSet, trend),
            GetTrendAffinity(mission.EnemyTraidingSet, trend));
}

void UI_TradingResultPanel::UpdateButtons() {
    auto& inventory = Inventory::Instance();
    for (const auto owner :
         {InventoryOwner::TradingObjects, InventoryOwner::TradingResultPlayer, InventoryOwner::TradingResultEnemy})
        for (const auto& item : inventory.GetItemsByOwner(owner)) inventory.Remove(item);
    const auto& mission = *Trading::Instance->tradingSequence;
    m_playerTeam->Show(GetBoothTable(mission.PlayerTraidingSet, InventoryOwner::TradingResultPlayer), false);
    m_enemyTeam->Show(GetBoothTable(mission.EnemyTraidingSet, InventoryOwner::TradingResultEnemy), false);
}

void UI_TradingResultPanel::cleanUpTradingScene() {
    Trading::Instance->allCustomer.clear();
    Trading::Instance->attractionCustomers.clear();
}

void UI_TradingResultPanel::setConfirmButtonActive() {
    m_confirmButton->SetActive(true);
    AdUnlockRewardButton->SetActive(HasFilms() && !lockedByAds.empty());
}

/// The tune of the match gives way.
void UI_TradingResultPanel::Shown() { m_musicFade = 0; }

void UI_TradingResultPanel::Frame() {
    if (m_musicFade >= MusicFades || !AudioManager::Instance) return;
    m_musicFade += clock::Delta();
    AudioManager::Instance->SetMusicVolume(1 - std::clamp(m_musicFade / MusicFades, 0.0f, 1.0f));
}

void UI_TradingResultPanel::Hidden() {
    if (AudioManager::Instance) AudioManager::Instance->SetMusicVolume(1);
}

// --- What is tapped

void UI_TradingResultPanel::OnExitButtonClick() {
    if (!lockInput) Bus::TriggerEvent(EventName::ExitLevel);
}

/// The film may end more than once, or after the player has gone: it pays once, and only what is still open.
void UI_TradingResultPanel::ClaimLockedRewardByAds() {
    if (lockInput || !GoogleMobileAdsManager::Instance) return;
    const auto give = [panel = Ref<UI_TradingResultPanel>(this)] {
        if (!panel || panel->lockedByAds.empty()) return;
        MissionReward::Grant(std::exchange(panel->lockedByAds, {}));
        FileBasedPrefs::ManualySave();
        panel->AdUnlockRewardButton->SetActive(false);
        Bus::TriggerEvent(EventName::UnlockByAd);
        panel->After(0.4f, [] { PlaySound(SoundType::Generic_Unlock_Slot); });
    };
    GoogleMobileAdsManager::Instance->ShowRewardedAd(give, Film());
}

}  // namespace tundrel
