#include "economy/progress_manager.h"

#include <algorithm>
#include <cstdlib>

#include "core/file_based_prefs.h"
#include "core/save_owners.h"
#include "core/stored_settings.h"
#include "core/unbiased_time.h"
#include "economy/gamedata_handler.h"
#include "engine/base/random.h"
#include "engine/scene/type.h"

namespace tundrel {

static const engine::KnownType<ProgressManager> known("ProgressManager");
engine::Ref<ProgressManager> ProgressManager::Instance;

void DaSt::Count(int change) {
    auto& [current, highest, lowest, collected, spent] = v;
    current += change;
    (change > 0 ? collected : spent) += std::abs(change);
    highest = std::max(highest, current);
    lowest = std::min(lowest, current);
}

void ProgressManager::Created() {
    Instance = this;
    SaveOwners::Register(PROGRESSSAVEKEY, this, [this](bool resetData) { ResetProgress(nullptr, resetData); });
    SaveOwners::Register(STATSSAVEKEY, this, [this](bool resetData) { ResetStats(resetData); });
    ResetProgress(nullptr, false);
    ResetStats(false);
}

void ProgressManager::Destroyed() {
    SaveStats();
    SaveProgress();
}

void ProgressManager::SaveProgress() const { FileBasedPrefs::Store(PROGRESSSAVEKEY, m_progress, true); }
void ProgressManager::SaveStats() const { FileBasedPrefs::Store(STATSSAVEKEY, m_stats, true); }

// --- When the player was here

std::string ProgressManager::GetInstallDate() {
    constexpr const char* FirstStartupKey = "FirstStartupDate";
    if (const auto date = StoredSettings::GetString(FirstStartupKey)) return *date;
    const auto today = UnbiasedTime::GetNetworkTime().ToText();
    StoredSettings::SetString(FirstStartupKey, today);
    return today;
}

void ProgressManager::BeginSession(std::int64_t ticks) {
    m_playedStoryMissions = 0;
    ChangeValue(FilterCategory::Amount, "SessionCount", 1);
    m_progress.lss = ticks;
}

// --- Missions

bool ProgressManager::AllreadyCompleted(int biom, int level) const {
    const auto& done = m_progress.CompletedLevel;
    return done.Biom > biom || (done.Biom == biom && done.Level >= level);
}

void ProgressManager::SetLastTriedLevel(int biom, int level) {
    m_progress.LastTriedLevel = {biom, level};
    SaveProgress();
}

/// A save may name a land that no game has: the one after it must still be a number.
static constexpr int Farthest = 1'000'000;

std::pair<int, int> ProgressManager::GetLastTriedLevel() const {
    const auto& [biom, level] = m_progress.LastTriedLevel;
    return {std::clamp(biom, 0, Farthest), std::clamp(level, 0, Farthest)};
}

void ProgressManager::CompleteLevel() {
    ChangeValue(FilterCategory::Amount, "MissionsCompleted", 1);
    const auto& [biom, level] = m_progress.LastTriedLevel;
    if (!AllreadyCompleted(biom, level)) m_progress.CompletedLevel = {biom, level};
    SaveProgress();
    GamedataHandler::UpdatePlayerLevel();
}

int ProgressManager::MissionCountByBiom(int biomIndex) const {
    const auto* missions = GamedataHandler::gameData().biomMissionInfoTable.BiomMissionInfo.Find(uint(biomIndex + 1));
    return missions ? missions->TradingMissionInfoData.Count() : 0;
}

std::pair<int, int> ProgressManager::GetHighestCompletedLevel(bool ClampOnTradmissions) const {
    const auto& done = m_progress.CompletedLevel;
    const int bioms = GamedataHandler::gameData().biomMissionInfoTable.BiomMissionInfo.Count();
    if (done.Biom < 0) return {0, -1};
    if (ClampOnTradmissions && bioms > 0 && done.Biom >= bioms) return {bioms - 1, MissionCountByBiom(bioms - 1) - 1};
    return {std::min(done.Biom, Farthest), std::clamp(done.Level, -1, Farthest)};
}

std::pair<int, int> ProgressManager::GetNextLevel() const {
    const auto [biom, level] = GetHighestCompletedLevel(true);
    return level >= 0 && level == MissionCountByBiom(biom) - 1 ? std::pair(biom + 1, 0) : std::pair(biom, level + 1);
}

int ProgressManager::GetCurrentBiom() const {
    const auto [biom, level] = GetHighestCompletedLevel(true);
    const int last = GamedataHandler::gameData().biomMissionInfoTable.BiomMissionInfo.Count() - 1;
    const bool isBiomDone = level >= 0 && level == MissionCountByBiom(biom) - 1;
    return isBiomDone ? std::clamp(biom + 1, 0, std::max(0, std::min(last, 10))) : biom;
}

int ProgressManager::GetNextBiom() const { return GetHighestCompletedLevel(false).first + 1; }

MapButtonState ProgressManager::GetBiomState(int biom) const {
    const auto [highest, level] = GetHighestCompletedLevel(false);
    const int last = std::max(0, GamedataHandler::gameData().biomMissionInfoTable.BiomMissionInfo.Count() - 1);
    const bool isDone = level >= 0 && level == MissionCountByBiom(std::min(highest, last)) - 1;
    const int current = highest + (biom >= highest && isDone ? 1 : 0);
    return biom == current  ? MapButtonState::Current
           : biom < current ? MapButtonState::Completed
                            : MapButtonState::Locked;
}

std::vector<std::pair<int, int>> ProgressManager::GetAllCompletedMission(std::pair<int, int> upTo) const {
    std::vector<std::pair<int, int>> missions;
    for (int biom = 0; biom <= upTo.first; ++biom)
        for (int level = 0; level < MissionCountByBiom(biom) && std::pair(biom, level) <= upTo; ++level)
            missions.emplace_back(biom, level);
    return missions;
}

std::pair<int, int> ProgressManager::GetRandomMissionByBiom(int biom) const {
    return {biom, engine::random::Range(0, MissionCountByBiom(biom))};
}

void ProgressManager::SetReplayMissionTick(std::int64_t ticks) {
    m_progress.MissionReplaySaveInitTick = ticks;
    SaveProgress();
}

void ProgressManager::AddPlayedStoryMissions() {
    if (AllreadyCompleted(1, 0)) ++m_playedStoryMissions;
}

bool ProgressManager::CheckPlayedStoryMissions() {
    if (m_playedStoryMissions < TriedStoryMissions) return false;
    m_playedStoryMissions = 0;
    return true;
}

void ProgressManager::ResetProgress(const BiomLevel* override, bool resetData) {
    if (resetData) {
        ProgressProfil fresh;
        if (override) fresh.CompletedLevel = fresh.LastTriedLevel = *override;
        FileBasedPrefs::Store(PROGRESSSAVEKEY, fresh, true);
    }
    m_progress = FileBasedPrefs::LoadOrNew<ProgressProfil>(PROGRESSSAVEKEY);
}

// --- Counters

void ProgressManager::ChangeValue(FilterCategory, const std::string& key, int change) {
    GetRawValue(key);
    m_stats.OverallStats[key].Count(change);
    SaveStats();
}

const DaSt& ProgressManager::GetRawValue(const std::string& key) {
    if (!m_stats.OverallStats.ContainsKey(key)) m_stats.OverallStats.Add(key, {});
    return m_stats.OverallStats[key];
}

void ProgressManager::ResetValue(FilterCategory, const std::string& key) {
    m_stats.OverallStats.Set(key, {});
    SaveStats();
}

void ProgressManager::ResetLockValue(const std::string& key, ValueToReset value) {
    GetRawValue(key);
    auto& counter = m_stats.OverallStats[key].v;
    if (value != ValueToReset::ForRemove) counter[3] = 0;
    if (value != ValueToReset::ForAdd) counter[4] = 0;
    SaveStats();
}

void ProgressManager::ResetStats(bool resetData) {
    if (resetData) FileBasedPrefs::Store(STATSSAVEKEY, SumStats{}, true);
    m_stats = FileBasedPrefs::LoadOrNew<SumStats>(STATSSAVEKEY);
    ConvertOldStats();
}

void ProgressManager::ConvertOldStats() {
    if (!FileBasedPrefs::HasKey(STATSSAVEKEY_OLD)) return;
    for (const auto& [key, old] : FileBasedPrefs::LoadOrNew<CollectedStats>(STATSSAVEKEY_OLD).OverallStats)
        if (!m_stats.OverallStats.ContainsKey(key))
            m_stats.OverallStats.Add(key, {{old.currentValue, old.maxValue, old.minValue, old.AllTimeCollectedAmount,
                                            old.AllTimeSpendAmount}});
    FileBasedPrefs::DeleteString(STATSSAVEKEY_OLD);
    SaveStats();
}

}  // namespace tundrel
