#pragma once

#include <string>
#include <vector>

#include "core/serializable_dictionary.h"
#include "data/enums.h"

namespace tundrel {

/// What one headquarters tier, and the biome of the same number, give in experience.
struct PlayerLevelInfoData {
    int expPerUpgrade = 0, possibleUpdateCount = 0, expPerMission = 0, possibleMissionCount = 0;
};
BOOST_DESCRIBE_STRUCT(PlayerLevelInfoData, (),
                      (expPerUpgrade, possibleUpdateCount, expPerMission, possibleMissionCount))

/// A player level and the experience at which it is reached.
struct PlayerLevelInfo {
    int PlayerLvl = 0, ExpOnLvl = 0;
};
BOOST_DESCRIBE_STRUCT(PlayerLevelInfo, (), (PlayerLvl, ExpOnLvl))

struct PlayerLevelTable {
    std::vector<tundrel::PlayerLevelInfo> playerLevelInfos;
    SerializableDictionary<uint, PlayerLevelInfoData> PlayerLevelInfo;
};
BOOST_DESCRIBE_STRUCT(PlayerLevelTable, (), (playerLevelInfos, PlayerLevelInfo))

/// How many rooms of a type may stand at one headquarters level; types not named may not.
struct HQInfoData {
    SerializableDictionary<std::string, int> BuildCap;
};
BOOST_DESCRIBE_STRUCT(HQInfoData, (), (BuildCap))

struct HQInfoTable {
    SerializableDictionary<uint, HQInfoData> BuildingSettingInfoData;
};
BOOST_DESCRIBE_STRUCT(HQInfoTable, (), (BuildingSettingInfoData))

/// What must be reached before the headquarters rises to this level; biome and mission count from 1.
struct HQUpgradeInfo {
    int Biom = 0, Level = 0, ProductLevel = 0, AlpacaTradeshowSkill = 0, AlpacaAmount = 0;
};
BOOST_DESCRIBE_STRUCT(HQUpgradeInfo, (), (Biom, Level, ProductLevel, AlpacaTradeshowSkill, AlpacaAmount))

struct HQUpgradeModulTable {
    SerializableDictionary<uint, tundrel::HQUpgradeInfo> HQUpgradeInfo;
};
BOOST_DESCRIBE_STRUCT(HQUpgradeModulTable, (), (HQUpgradeInfo))

/// The tables of player level and headquarters.
struct ProgressTables {
    HQInfoTable hqInfoTable;
    PlayerLevelTable playerLevelTable;
    tundrel::HQUpgradeModulTable HQUpgradeModulTable;
};
BOOST_DESCRIBE_STRUCT(ProgressTables, (), (hqInfoTable, playerLevelTable, HQUpgradeModulTable))

}  // namespace tundrel
