#include "economy/requirements.h"

#include "core/loca_helper.h"
#include "economy/gamedata_handler.h"
#include "economy/progress_manager.h"

namespace tundrel {

std::string MissionRequirement::ToString() const {
    const auto& bioms = GamedataHandler::gameData().biomMissionInfoTable.BiomMissionInfo;
    bioms[uint(Biom) + 1].TradingMissionInfoData[uint(Level) + 1];  // throws for a mission that does not exist

    const auto [biom, mission] = ProgressManager::Instance->GetHighestCompletedLevel(false);
    int left = Level - mission;
    for (int area = biom; area < Biom; ++area) left += ProgressManager::Instance->MissionCountByBiom(area);
    return left == 1 ? LocaHelper::GetPhrase("CompleteNextMission") : LocaHelper::GetPhrase("CompleteMission", left);
}

std::string ProductLevelRequirement::ToString() const {
    return LocaHelper::GetPhrase("CraftAProductInMinLevel", ProductLevel);
}

std::string AlpacaTradeshowSkillRequirement::ToString() const {
    return LocaHelper::GetPhrase("TrainAnAlpacaInTradeStatToLevel", AlpacaTradeshowSkill);
}

std::string AlpacaAmountRequirement::ToString() const { return LocaHelper::GetPhrase("OwnXAlpacas", AlpacaAmount); }

std::string ConstructBuildingRequirement::ToString() const {
    return LocaHelper::GetPhrase("BuildXOfY", Count, LocaHelper::GetRoomName(BuildingType));
}

std::string UpgradeBuildingRequirement::ToString() const {
    const char* phrase = MultiRoomUpgrade ? "UpgradeMultipleXToLevel" : "UpgradeXToLevel";
    return LocaHelper::GetPhrase(phrase, LocaHelper::GetRoomName(BuildingType), Level);
}

}  // namespace tundrel
