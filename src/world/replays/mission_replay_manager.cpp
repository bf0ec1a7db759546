/*
 * Offers markets already won as a daily list of replays and tells when the auction house deserves
 * a badge. InitReplay draws a new list once the stored tick has passed and tops up one that is too
 * short, each time through Inventory's load and save. The lookups read that list by way of
 * TodaysReplays, and TouchOnReplay copies one entry into the game's shared state before it sends
 * the event that opens the preparation. The component must have started before InitReplay runs,
 * since starting draws the threshold for topping up.
 */
#include "world/replays/mission_replay_manager.h"

#include <algorithm>

#include "core/event_bus.h"
#include "core/file_based_prefs.h"
#include "core/loca_helper.h"
#include "core/unbiased_time.h"
#include "data/goods.h"
#include "economy/gamedata_handler.h"
#include "economy/progress_manager.h"
#include "engine/base/random.h"
#include "engine/scene/type.h"
#include "game/game_data_manager.h"
#include "items/inventory.h"
#include "items/kinds/alpaca.h"
#include "items/kinds/booth.h"
#include "items/todays_replays.h"
#include "trading/data/trading_loading_manager.h"
#include "ui/characters/alpaca/auction.h"

namespace tundrel {

static const engine::KnownType<MissionReplayManager> known;

namespace {

const std::vector<ReplayElement>& Replays() { return TodaysReplays().replayElements; }

auto Is(int biom, int mission) {
    return [=](const ReplayElement& replay) { return replay.BiomIndex == biom && replay.MissionIndex == mission; };
}

std::int64_t SecondsUntil(std::int64_t ticks) { return ToSeconds(ticks - UnbiasedTime::GetNetworkTime().Ticks); }

// The amount travels in itemLevel while Stackcount stays 1, so 300 wood is one entry of level 300.
ItemResult Prize(const char* type, uint amount, RewardType kind = RewardType::Resource) {
    return {.ItemType = type, .Stackcount = 1, .itemLevel = amount, .CreatedType = kind};
}

std::vector<ItemResult> DailyReward() {
    constexpr uint QuestScrolls = 5;
    const auto& row = GamedataHandler::GetDailyRessourceReward();
    std::vector<ItemResult> reward;
    // Metal comes only along with wood: a row with Metal 20 and Wood 0 gives neither.
    if (row.Wood && row.Metal) reward.push_back(Prize("Metal", row.Metal));
    if (row.Wood) reward.push_back(Prize("Wood", row.Wood));
    reward.push_back(Prize("Zadudo Vudar", row.Gold));
    reward.push_back(Prize(goods::Scrolls, QuestScrolls));
    reward.push_back(Prize("Market Crate", 1, RewardType::Lootbox));
    return reward;
}

}  // namespace

bool MissionReplayManager::CheckCondition() {
    const auto [biom, mission] = ReplayMinBiomMission;
    const auto& progress = *ProgressManager::Instance;
    if (!progress.AllreadyCompleted(biom, mission)) return false;
    // Once a replay tick is stored the booth may stand empty; before that it needs both an alpaca
    // and a worker.
    return progress.GetReplayMissionTick() != 0 ||
           (!Booth::GetBoothAlpaca().empty() && !Booth::GetBoothWorker().empty());
}

void MissionReplayManager::InitReplay() {
    constexpr int MostADay = 10;
    if (!CheckCondition()) return;
    // A tick of 0 lies far in the past, so the first list is due at once; exactly 0 seconds left
    // is not yet due.
    const auto left = SecondsUntil(ProgressManager::Instance->GetReplayMissionTick());
    const bool isDue = left < 0 || left > UnbiasedTime::SECS_PER_ONEANDHALF_DAY;  // or the clock went far back
    if (isDue) {
        auto save = Inventory::LoadReplay();
        save.GeneratedMission = 0;
        GenerateMissions(save, MostADay, true);
        Inventory::SaveReplay(save);
    }
    // The cast keeps a minMission of -1 working: compared as unsigned it would turn huge, and the
    // list would grow at each call instead of never.
    if (int(Replays().size()) > minMission) return;
    const auto [least, end] = MinMaxMissionGenByBiom();
    // Loaded afresh, so that a list stored just above is added to and not overwritten by an older
    // copy.
    auto save = Inventory::LoadReplay();
    GenerateMissions(save, engine::random::Range(least, end), false);
    Inventory::SaveReplay(save);
}

void MissionReplayManager::UpdateMinMissionBiom() {
    // Both ends can be drawn: in biom 2 a draw of 3 lets a list of three grow and leaves one of
    // four alone. Bioms beyond 4 share the last span.
    constexpr std::pair<int, int> Spans[] = {{0, 0}, {-1, -1}, {2, 4}, {3, 6}, {5, 7}};
    const int biom = std::min(ProgressManager::Instance->GetCurrentBiom(), 4);
    minMission = engine::random::RangeInclusive(Spans[biom].first, Spans[biom].second);
}

std::pair<int, int> MissionReplayManager::MinMaxMissionGenByBiom() {
    constexpr std::pair<int, int> Spans[] = {{0, 0}, {1, 3}, {3, 6}, {5, 9}, {6, 10}};
    return Spans[std::min(ProgressManager::Instance->GetCurrentBiom(), 4)];
}

bool MissionReplayManager::IsReplay(int biomIdx, int mission) const {
    return std::ranges::any_of(Replays(), Is(biomIdx, mission));
}

int MissionReplayManager::BiomCount(int biomIndex) const {
    return int(std::ranges::count(Replays(), biomIndex, &ReplayElement::BiomIndex));
}

const ReplayElement* MissionReplayManager::GetFirstReplayMission() const {
    return Replays().empty() ? nullptr : &Replays().front();
}

bool MissionReplayManager::TouchOnReplay(int biom, int mission) {
    const auto replay = std::ranges::find_if(Replays(), Is(biom, mission));
    if (replay == Replays().end()) return false;
    auto prepared = std::make_shared<TradingSequence>();
    prepared->customerTrend = replay->CustomerTrend;
    prepared->FoodCost = replay->FoodCost;
    prepared->RequiredCustomer = replay->CustomerCount;
    prepared->HumanHealth = replay->HumanHealth;
    prepared->EnemyLevel = replay->EnemyLevel;
    prepared->MissionName = LocaHelper::GetSingleWord("ReplayMission");
    prepared->EnemyTraidingSet = replay->TradingSet;
    prepared->fixedLootboxReward = "No Reward";
    prepared->Reward = DailyReward();

    auto& game = *GameDataManager::Instance;
    game.DynamicBundles = replay->bundlesToLoad;
    game.CustomtradingSequenceToLoad = prepared;
    game.TriedMissionIndex = -1;
    TradingLoadingManager::PlayedReplay = {biom, mission};
    // Sent last, so that whoever handles it finds the sequence, the bundles and PlayedReplay
    // already set.
    Bus::TriggerEvent(EventName::OpenReplayTradingInfoUI);
    return true;
}

// --- The auction house

bool MissionReplayManager::HasAvailableHeroAlpaca() {
    constexpr int JustLongEnough = 5;  // seconds
    const auto offers = Inventory::Instance().GetAlpacas(true, InventoryOwner::AuctionHouse);
    return std::ranges::any_of(offers, [](const auto& alpaca) { return alpaca->IsHeroAlpaca(); }) &&
           SecondsUntil(FileBasedPrefs::LoadOrNew<AuctionSafe>(AuctionSafe::AUCTIONSAVE_KEY).InitTimeTick) >
               JustLongEnough;
}

bool MissionReplayManager::HasNewAuctionHouseOffer() {
    const auto auction = FileBasedPrefs::Load<AuctionSafe>(AuctionSafe::AUCTIONSAVE_KEY);
    // With 1 to 5 seconds left neither badge shows, as HasAvailableHeroAlpaca wants more than 5.
    // Without a stored auction there is no badge either.
    return auction && SecondsUntil(auction->InitTimeTick) < 1;
}

}  // namespace tundrel
