#pragma once

#include <string>
#include <vector>

#include "data/feature_tables.h"
#include "data/item_lookups.h"
#include "engine/base/shared.h"

namespace tundrel {

class DecorationItem;

/// What the player can win at the present level: boxes, the wheel, shows and daily gifts.
class RewardLookups {
public:
    static int GetRandomEffectID();  ///< -1 when the player has reached none yet
    static CombinedDropTable GetLootBoxTable(const std::string& type);
    static const DropRessourceTable& GetRessourceTable();
    static std::vector<std::string> GetRolledItems(bool useMinBiom);
    static std::vector<std::string> GetLevelDependentRolledItems();

    static const TalentShowRewardInfoData& GetTalentShowRewardInfoData();
    static engine::Shared<DecorationItem> GenerateLeagueDecoReward(int rank);
    static const DailyRessourceRewardInfoData& GetDailyRessourceReward();
    static const SpinningWheelInfoData& GetSpinningWheelInfo();
};

}  // namespace tundrel
