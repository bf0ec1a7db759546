#pragma once

#include <array>
#include <cstdint>
#include <string>
#include <utility>
#include <vector>

#include "core/serializable_dictionary.h"
#include "data/costs.h"
#include "engine/scene/component.h"
#include "items/line_up.h"

namespace tundrel {

enum class FilterCategory : int { Time, Amount };
enum class ValueToReset : int { ForAdd, ForRemove, Both };
enum class MapButtonState : int { Current, Locked, Completed, ComingSoon, ReplayFlagged };

/// A counter: its sum, how high and low that ever was, and all that came and went.
struct DaSt {
    std::array<int, 5> v{};

    int currentValue() const { return v[0]; }
    int maxValue() const { return v[1]; }
    int minValue() const { return v[2]; }
    int AllTimeCollectedAmount() const { return v[3]; }
    int AllTimeSpendAmount() const { return v[4]; }
    void Count(int change);
};
BOOST_DESCRIBE_STRUCT(DaSt, (), (v))

struct SumStats {
    SerializableDictionary<std::string, DaSt> OverallStats;
};
BOOST_DESCRIBE_STRUCT(SumStats, (), (OverallStats))

/// The counters of old saves.
struct Statisik {
    int currentValue = 0, maxValue = 0, minValue = 0, AllTimeCollectedAmount = 0, AllTimeSpendAmount = 0;
};
BOOST_DESCRIBE_STRUCT(Statisik, (), (currentValue, maxValue, minValue, AllTimeCollectedAmount, AllTimeSpendAmount))
struct CollectedStats {
    SerializableDictionary<std::string, Statisik> OverallStats;
};
BOOST_DESCRIBE_STRUCT(CollectedStats, (), (OverallStats))

/// How far the story is: biome and mission count from 0.
struct ProgressProfil {
    std::int64_t MissionReplaySaveInitTick = 0;
    BiomLevel CompletedLevel{0, -1};
    BiomLevel LastTriedLevel;
    std::int64_t Lot = 0, lss = 0;  // last seen online, last start of a session
};
BOOST_DESCRIBE_STRUCT(ProgressProfil, (), (MissionReplaySaveInitTick, CompletedLevel, LastTriedLevel, Lot, lss))

/// Remembers which missions are done, and counts everything that quests and hints ask for.
class ProgressManager : public engine::Component {
public:
    static inline engine::Ref<ProgressManager> Instance;
    static constexpr const char* PROGRESSSAVEKEY = "PSK";
    static constexpr const char* STATSSAVEKEY = "SSKN";
    static constexpr const char* STATSSAVEKEY_OLD = "SSK";
    static constexpr int TriedStoryMissions = 5;

    // Missions
    bool AllreadyCompleted(int biom, int level) const;
    void SetLastTriedLevel(int biom, int level);
    std::pair<int, int> GetLastTriedLevel() const;  ///< the first mission before any was tried
    void CompleteLevel();                           ///< the one tried last
    std::pair<int, int> GetHighestCompletedLevel(bool ClampOnTradmissions) const;  ///< (0, -1): none
    std::pair<int, int> GetNextLevel() const;
    int GetCurrentBiom() const;
    int GetNextBiom() const;
    MapButtonState GetBiomState(int biom) const;
    std::vector<std::pair<int, int>> GetAllCompletedMission(std::pair<int, int> upTo) const;
    std::pair<int, int> GetRandomMissionByBiom(int biom) const;
    int MissionCountByBiom(int biomIndex) const;
    void SetReplayMissionTick(std::int64_t ticks);
    std::int64_t GetReplayMissionTick() const { return m_progress.MissionReplaySaveInitTick; }
    void AddPlayedStoryMissions();
    bool CheckPlayedStoryMissions();  ///< five more were played; begins to count anew
    void ResetProgress(const BiomLevel* override, bool resetData);

    // Counters
    void ChangeValue(FilterCategory category, const std::string& key, int change);
    const DaSt& GetRawValue(const std::string& key);
    void ResetValue(FilterCategory category, const std::string& key);
    void ResetLockValue(const std::string& key, ValueToReset value);
    void ResetStats(bool resetData);

    // When the player was here, in ticks; flow/play_sessions.cpp counts how long
    static std::string GetInstallDate();  ///< it outlives a new game
    std::int64_t LastSeen() const { return m_progress.Lot; }
    void SetLastSeen(std::int64_t ticks) { m_progress.Lot = ticks; }
    std::int64_t SessionBegan() const { return m_progress.lss; }
    void BeginSession(std::int64_t ticks);
    void SaveProgress() const;

    int CurrentAreaBerryChance = 40;

    /// The best line-up that the player could bring to a match.
    TradingSet OptimalPlayerTraidingSet;
    void UpdateBestGear(uint playerLevel);

private:
    void Created() override;
    void Started() override { GetInstallDate(); }
    void Destroyed() override;
    void SaveStats() const;
    void ConvertOldStats();

    ProgressProfil m_progress;
    SumStats m_stats;

    int m_playedStoryMissions = 0;  // in this visit
};

}  // namespace tundrel
