#pragma once

#include <utility>
#include <vector>

#include "engine/scene/component.h"
#include "items/mission_replay.h"

namespace tundrel {

struct GeneratingInfoData;

/// Markets of lands left behind that can be played once more today, each against a new rival. The list lies in
/// Replay.config and is shared with the result of a match, quests and hints; see items/mission_replay.h.
class MissionReplayManager : public engine::Component {
public:
    static inline engine::Ref<MissionReplayManager> Instance;
    static constexpr std::pair ReplayMinBiomMission{1, 1};  ///< must be won before there are any
    static constexpr float FoodCostPercentage = 0.1f;       ///< of what the kitchen can store

    static bool CheckCondition();  ///< the player has come far enough
    void InitReplay();             ///< each time the world map has opened: a new day brings new ones
    bool IsReplay(int biomIdx, int mission) const;
    int BiomCount(int biomIndex) const;                  ///< on offer in this land; UpdatedDaily tells of changes
    const ReplayElement* GetFirstReplayMission() const;  ///< none when all are won
    bool TouchOnReplay(int biom, int mission);           ///< opens its preparation; true if there is one

    // Badges of the auction house on the world map
    static bool HasAvailableHeroAlpaca();
    static bool HasNewAuctionHouseOffer();

    // --- How a day's missions are drawn
    /// Adds so many to the record, or begins it anew; whoever calls stores it.
    static void GenerateMissions(MissionReplaySave& save, int GeneratedMissionsMax, bool ResetMission);
    static void SortMissions(std::vector<std::pair<int, int>>& allCompletedMission);
    static std::pair<int, int> MinMaxMissionGenByBiom();  ///< by how many a short list grows, the end excluded
    /// Everybody's level lies up to `levelDump` below that of the rival. The slots: alpacas, workers.
    static TradingSet GenerateTradingSetByEnemyLevel(uint enemyLevel, uint levelDump,
                                                     std::pair<int, int> alpacaWorkerSlots,
                                                     const GeneratingInfoData& rarities);
    static EquippableSpawnElement GetRandomAlpaca(uint Level, uint levelDump, const GeneratingInfoData& rarities);
    static EquippableSpawnElement GetRandomWorker(uint Level, uint levelDump);

private:
    void Created() override { Instance = this; }
    void Started() override { UpdateMinMissionBiom(); }
    void UpdateMinMissionBiom();

    int minMission = 0;  // a list as short as this one grows
};

}  // namespace tundrel
