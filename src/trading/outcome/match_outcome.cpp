#include "trading/outcome/match_outcome.h"

#include <utility>

#include "core/fallback_state.h"
#include "core/file_based_prefs.h"
#include "core/report.h"
#include "economy/gamedata_handler.h"
#include "economy/openings.h"
#include "economy/overflow.h"
#include "economy/progress_manager.h"
#include "game/game_data_manager.h"
#include "items/inventory.h"
#include "online/firebase_manager.h"
#include "online/google_mobile_ads_manager.h"
#include "online/online_manager.h"
#include "trading/data/endless_save.h"
#include "trading/data/trading_loading_manager.h"
#include "trading/match/trading_match.h"
#include "trading/outcome/mission_report.h"
#include "trading/outcome/paid_match.h"
#include "trading/outcome/special_event_save.h"

namespace tundrel {

namespace {

AdType FilmFor(TradingType type) {
    return type == TradingType::Mission  ? AdType::DoubledMissionReward
           : type == TradingType::Replay ? AdType::DoubledDailyReward
                                         : AdType::DoubledBusRushReward;
}

/// Reads a record, changes it and puts it back.
template <class Record>
void Change(Record record, const auto& change) {
    change(record);
    FileBasedPrefs::Store(Record::SaveKey, record, true);
}

void Count(const char* statistic, int amount) {
    ProgressManager::Instance->ChangeValue(FilterCategory::Amount, statistic, amount);
}

// --- What the makers want to know

void TellOfBoss(int area, int mission) {
    if (std::pair(area, mission) == GamedataHandler::BARRIER_MISSION) Report("all_trade_shows_won");
    Report("biom_finished", {{"biom_num", area + 1}});
    FirebaseManager::sendAppsflyEvent("biom_finished");
}

void Tell(const TradingMatch& match, bool isWon) {
    const bool isStory = match.Type() == TradingType::Mission;
    const int ours = match.PlayerBooth.WonCustomer, theirs = match.EnemyBooth.WonCustomer;
    const int loser = isWon ? theirs : ours, winner = isWon ? ours : theirs;
    const auto [area, mission] = ProgressManager::Instance->GetLastTriedLevel();
    if (isStory && isWon && match.tradingSequence->IsBossMission()) TellOfBoss(area, mission);
    auto tell = MissionReport(*match.tradingSequence).Ratios();
    tell.insert(tell.begin() + 2, {"time_accelaration", match.SettedSpeed});
    if (isStory) tell.push_back({"play_num", FallbackState::Get().LosesTillLastWon + 1});
    tell.push_back({"success", int(isWon)});
    tell.push_back({"loser_ratio", winner == 0 ? 0 : float(loser) / float(winner)});
    Report(isStory ? "trade_show_ended" : "trade_show_daily_ended", tell);
    if (isStory) FirebaseManager::sendAppsflyEvent("trade_show_ended");
}

// --- What becomes of a won market

/// The one tried last.
void CompleteStory(const TradingSequence& mission) {
    auto& progress = *ProgressManager::Instance;
    progress.CompleteLevel();
    if (const int story = mission.TriggerStoryDialog; story != -1)
        FallbackState::Change([&](auto& hints) { hints.CompleteMissionWithStoryFlag = story; });
    const auto [land, market] = progress.GetLastTriedLevel();
    if (BiomLevel{land, market} == opens::SpecialOffers.market) GameDataManager::Instance->TriedMissionIndex = 0;
}

void CompleteReplay() {
    auto save = Inventory::LoadReplay();
    const auto played = std::exchange(TradingLoadingManager::PlayedReplay, {-1, -1});
    const auto gone = std::erase_if(save.replayElements, [&](const ReplayElement& replay) {
        return std::pair(replay.BiomIndex, replay.MissionIndex) == played;
    });
    if (gone > 0) Inventory::SaveReplay(save);
    GameDataManager::Instance->TriedMissionIndex = -1;
    Count(ReplayElement::MISSION_KEY, 1);
}

void Pay(MissionReward& reward) {
    reward.Pay();
    if (reward.bringsWorker) SpecialEventSaveGame::Change([](auto& visitors) { visitors.SNHH = true; });
}

}  // namespace

MatchOutcome::MatchOutcome(const TradingMatch& match)
    : isWon(match.endingCondition == TradingMatch::EndingCondition::Won), film(FilmFor(match.Type())) {
    PaidMatch::End();
    if (match.IsEndless())
        OfBusRush(match);
    else
        OfMission(match);
    FileBasedPrefs::ManualySave();  // all of it, or nothing: whoever leaves now has both market and reward, or neither
}

void MatchOutcome::OfMission(const TradingMatch& match) {
    auto& progress = *ProgressManager::Instance;
    const bool isStory = match.Type() == TradingType::Mission, isReplay = match.Type() == TradingType::Replay;
    const auto [area, mission] = progress.GetLastTriedLevel();
    bringsReward = isWon && (!isStory || !progress.AllreadyCompleted(area, mission));
    Tell(match, isWon);
    if (isStory || isReplay) progress.AddPlayedStoryMissions();
    FallbackState::Change([&](auto& hints) { isWon ? hints.WonMatch() : hints.LostMatch(isReplay); });
    if (isReplay) SpecialEventSaveGame::Change([](auto& visitors) { ++visitors.DPM; });
    if (!bringsReward) return;
    reward = MissionReward(*match.tradingSequence, GoogleMobileAdsManager::Offers(film));
    reward.CountFound(match.Collectables);
    if (isStory) CompleteStory(*match.tradingSequence);
    if (isReplay) CompleteReplay();
    if (isStory || isReplay) OnlineManager::Instance->PlayedTradeMission();
    Pay(reward);
    Overflow::Wait();  // the result tells what found no room
}

static int PointsOf(const TradingMatch& match) { return match.GetEndlessPointValue() + match.startingWaveBonus; }

void MatchOutcome::OfBusRush(const TradingMatch& match) {
    bringsReward = true;
    points = match.GetEndlessPointValue();
    buses = match.waveCount - match.startWaveCount;
    Change(FileBasedPrefs::LoadOrNew<EndlessSave>(EndlessSave::SaveKey),
           [&](EndlessSave& week) { week.CountRun(buses); });
    Count("PEBRM", 1);
    Count("BBURC", buses);
    Report("bus_rush_ended", {{"bus_count", buses}});
    reward = MissionReward::OfBusRush(PointsOf(match), match.waveCount, GoogleMobileAdsManager::Offers(film));
    Pay(reward);
}

void MatchOutcome::CountLate(const TradingMatch& match) {
    if (!bringsReward) return;
    if (match.IsEndless()) {
        points = match.GetEndlessPointValue();
        reward.CountPoints(PointsOf(match));
    } else {
        reward.CountFound(match.Collectables);
    }
    reward.Pay();
    Overflow::Wait();
}

void CompleteMission(int area, int mission) {
    auto& progress = *ProgressManager::Instance;
    const auto market = TradingLoadingManager::Mission(area, mission);
    if (!market || progress.AllreadyCompleted(area, mission)) return;
    progress.SetLastTriedLevel(area, mission);
    CompleteStory(*market);
    MissionReward reward(*market, false);
    Pay(reward);
}

}  // namespace tundrel
