#include "economy/progress_manager.h"

#include <algorithm>
#include <cstdlib>

#include "core/file_based_prefs.h"
#include "core/save_owners.h"
#include "data/game_data.h"
#include "economy/gamedata_handler.h"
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

bool ProgressManager::AllreadyCompleted(int biom, int level) const {
    const auto& done = m_progress.CompletedLevel;
    return done.Biom > biom || (done.Biom == biom && done.Level >= level);
}

void ProgressManager::SetLastTriedLevel(int biom, int level) {
    m_progress.LastTriedLevel = {biom, level};
    FileBasedPrefs::Store(PROGRESSSAVEKEY, m_progress, true);
}

void ProgressManager::CompleteLevel() {
    ChangeValue(FilterCategory::Amount, "MissionsCompleted", 1);
    m_progress.CompletedLevel = m_progress.LastTriedLevel;
    FileBasedPrefs::Store(PROGRESSSAVEKEY, m_progress, true);
    GamedataHandler::UpdatePlayerLevel();
}

int ProgressManager::MissionCountByBiom(int biomIndex) const {
    const auto* missions = GamedataHandler::gameData().biomMissionInfoTable.BiomMissionInfo.Find(uint(biomIndex + 1));
    return missions ? missions->TradingMissionInfoData.Count() : 0;
}

std::pair<int, int> ProgressManager::GetHighestCompletedLevel(bool ClampOnTradmissions) const {
    const auto& done = m_progress.CompletedLevel;
    const int bioms = GamedataHandler::gameData().biomMissionInfoTable.BiomMissionInfo.Count();
    if (ClampOnTradmissions && bioms > 0 && done.Biom >= bioms) return {bioms - 1, MissionCountByBiom(bioms - 1) - 1};
    return {done.Biom, done.Level};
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

void ProgressManager::ResetProgress(const BiomLevel* override, bool resetData) {
    if (resetData) {
        ProgressProfil fresh;
        if (override) fresh.CompletedLevel = fresh.LastTriedLevel = *override;
        FileBasedPrefs::Store(PROGRESSSAVEKEY, fresh, true);
    }
    m_progress = FileBasedPrefs::LoadOrNew<ProgressProfil>(PROGRESSSAVEKEY);
}

void ProgressManager::ChangeValue(FilterCategory, const std::string& key, int change) {
    GetRawValue(key);
    m_stats.OverallStats[key].Count(change);
    FileBasedPrefs::Store(STATSSAVEKEY, m_stats, true);
}

const DaSt& ProgressManager::GetRawValue(const std::string& key) {
    if (!m_stats.OverallStats.ContainsKey(key)) m_stats.OverallStats.Add(key, {});
    return m_stats.OverallStats[key];
}

void ProgressManager::ResetValue(FilterCategory, const std::string& key) {
    m_stats.OverallStats.Set(key, {});
    FileBasedPrefs::Store(STATSSAVEKEY, m_stats, true);
}

void ProgressManager::ResetLockValue(const std::string& key, ValueToReset value) {
    GetRawValue(key);
    auto& counter = m_stats.OverallStats[key].v;
    if (value != ValueToReset::ForRemove) counter[3] = 0;
    if (value != ValueToReset::ForAdd) counter[4] = 0;
    FileBasedPrefs::Store(STATSSAVEKEY, m_stats, true);
}

void ProgressManager::ResetStats(bool resetData) {
    if (resetData) FileBasedPrefs::Store(STATSSAVEKEY, SumStats{}, true);
    m_stats = FileBasedPrefs::LoadOrNew<SumStats>(STATSSAVEKEY);
}

}  // namespace tundrel
