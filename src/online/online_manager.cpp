#include "online/online_manager.h"

#include "core/file_based_prefs.h"
#include "core/kvr_utils.h"
#include "core/loca_helper.h"
#include "core/save_owners.h"
#include "core/unbiased_time.h"
#include "economy/openings.h"
#include "engine/base/strings.h"
#include "engine/scene/type.h"
#include "game/game_data_manager.h"
#include "online/farm_name.h"
#include "online/firebase_manager.h"
#include "online/rules.h"

// The league; friends and visits stand in visits.cpp.
namespace tundrel {

namespace {
const engine::KnownType<OnlineManager> known;
}

void OnlineManager::Created() {
    Instance = this;
    const auto load = [this] {
        onlineHighscoreSaveList = FileBasedPrefs::LoadOrNew<OnlineHighscoreSaveList>(ONLINESAVEKEY);
    };
    SaveOwners::Register(ONLINESAVEKEY, this, [=](bool) { load(); });
    if (!FileBasedPrefs::HasKey(ONLINESAVEKEY)) Store();
    load();
}

void OnlineManager::Store() const { FileBasedPrefs::Store(ONLINESAVEKEY, onlineHighscoreSaveList, true); }

bool OnlineManager::FarmersLeagueIsAllowed() { return opens::FarmersLeague.IsReached(); }

bool OnlineManager::FarmersLeagueIsActivated() const {
    return FarmersLeagueIsAllowed() && GameDataManager::FARMERS_LEAGUE;
}

void OnlineManager::PlayedTradeMission() {
    if (!FarmersLeagueIsActivated()) return;
    TriggerRewardEffectInBase = true;
    ++onlineHighscoreSaveList.CurrentTradeMissions;
    Store();
    if (FirebaseManager::Instance) FirebaseManager::Instance->UpdatePlayerFarmersLeague();
}

std::string OnlineManager::GetOnlineFarmName() const {
    return std::string(engine::CutBytes(tundrel::GetOnlineFarmName(), FarSide::LongestName));
}

void OnlineManager::SetLastRank(int rank) {
    if (!GameDataManager::FARMERS_LEAGUE || rank == onlineHighscoreSaveList.LastSettedRank) return;
    onlineHighscoreSaveList.LastSettedRank = rank;
    Store();
}

void OnlineHighscoreSaveList::Reward() {
    if (CurrentTradeMissions == 0 || (RewardedRank != 0 && LastSettedRank >= RewardedRank)) return;
    RewardedRank = LastSettedRank;
    RewardedTradeMissions = CurrentTradeMissions;
}

void OnlineManager::SetRewardedRank() {
    onlineHighscoreSaveList.Reward();
    Store();
}

void OnlineManager::ResetFarmersLeagueSetup() {
    onlineHighscoreSaveList.CurrentTradeMissions = 0;
    Store();
}

void OnlineManager::ResetInitFarmersLeagueSetup() {
    onlineHighscoreSaveList = {.RewardedTradeMissions = onlineHighscoreSaveList.RewardedTradeMissions};
    Store();
}

void OnlineManager::ClaimRewardedRank() {
    onlineHighscoreSaveList.RewardedRank = 0;
    Store();
}

std::string OnlineManager::LeagueTimeLeft() {
    if (!GameDataManager::FARMERS_LEAGUE) return "";
    const auto end = FirebaseManager::Instance ? FirebaseManager::Instance->GetLeagueEndingStep() : 0;
    if (end == 0) return "-";
    const auto left = (end - UnbiasedTime::GetServerTime().Ticks) / DateTime::PerSecond;
    if (Instance->GetRewardedRank() != 0 || left <= 0) return LocaHelper::GetSingleWord("Complete");
    return KVRUtils::ConvertSecToFormat(int(left), 2);
}

}  // namespace tundrel
