#pragma once

#include <array>
#include <memory>
#include <string>
#include <utility>
#include <vector>

#include "data/enums.h"
#include "economy/requirements.h"

namespace tundrel {

/// The player level comes from what stands on the farm; the headquarters opens the game step by step.
class ProgressLookups {
public:
    struct PlayerLevel {
        int Level = 0;
        int currentXP = 0;
        int NextLVLXP = 0;
    };
    /// Level 0 until the inventory is loaded.
    static const PlayerLevel& GetPlayerLevel();
    static void UpdatePlayerLevel();
    static PlayerLevel LevelWith(int xp);

    static std::vector<std::shared_ptr<BaseUpgradeRequirement>> GetHQUpgradeRequirement();  ///< what is still missing
    static bool CanUpgradeHQ() { return GetHQUpgradeRequirement().empty(); }

    struct PossibleUpgrade {
        std::string type;
        int level;
        int rooms;
    };
    static std::vector<std::pair<std::string, int>> GetPossibleBuilds();  ///< room type, allowed count
    static std::vector<PossibleUpgrade> GetPossibleUpgrades();

    /// What a headquarters level opens: kind, "" or "base", key.
    using Unlock = std::array<std::string, 3>;
    static std::vector<Unlock> GetPossibleNewBuildingOnLevel(uint hqLevel);
    static std::vector<Unlock> GetPossibleNewUpgradeOnLevel(uint hqLevel, bool ignoreOffice);
    static std::vector<Unlock> GetPossibleNewFeaturesOnLevel(uint hqLevel);
    static std::vector<Unlock> GetUnlockFeature(uint hqLevel);
};

}  // namespace tundrel
