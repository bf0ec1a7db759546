#include "economy/progress_lookups.h"

#include <algorithm>

#include "economy/gamedata_handler.h"
#include "economy/openings.h"
#include "economy/progress_manager.h"
#include "engine/scene/world.h"
#include "items/inventory.h"
#include "items/kinds/building.h"

namespace tundrel {

namespace {

std::optional<ProgressLookups::PlayerLevel> s_playerLevel;

const engine::world::OnReset s_onReset([] { s_playerLevel.reset(); });

/// Ground, ways, and what grows by itself.
bool HasNoLevels(const std::string& type) {
    return Building::IsField(type) || Building::IsStairs(type) || type == "Entrance" || type == "BoothShowcase";
}

/// The rooms that the headquarters asks about: all but ground, ways and those that take its level by themselves.
bool CountsForHQ(const std::string& type) { return !HasNoLevels(type) && type != "Office" && type != "BoothWorkshop"; }

/// How many of a room's levels this tier has opened.
int LevelsOpenedInTier(const std::string& type, uint roomLevel, uint tier) {
    const uint opener = type == "Office" ? tier - 1 : tier;
    int count = 0;
    for (uint level = 1; level <= roomLevel; ++level)
        count += GamedataHandler::GetBuildingInfoData(type, level).RequiredHQLevel == opener;
    return count;
}

/// Experience of all rooms of a type: the best ones, as many as the tier before allowed, earn for what this tier
/// opened; the others are new and earn for all their levels.
int RoomXP(const std::string& type, uint tier, int xpPerLevel) {
    std::vector<uint> others, best;
    const std::size_t old = type == "Office" ? 1 : std::size_t(GamedataHandler::CurrentMaxRoomLimit(type, tier - 1));
    for (const auto& room : Inventory::Instance().GetItemByName(type)) {
        uint level = room->Level();
        if (best.size() < old) {
            best.push_back(level);
            continue;
        }
        const auto lowest = std::ranges::min_element(best);
        if (lowest != best.end() && *lowest < level) std::swap(*lowest, level);
        others.push_back(level);
    }
    int xp = 0;
    for (uint level : best) xp += LevelsOpenedInTier(type, level, tier) * xpPerLevel;
    for (uint level : others) xp += int(level) * xpPerLevel;
    return xp;
}

int MissionXP(const SerializableDictionary<uint, PlayerLevelInfoData>& tiers) {
    int xp = 0;
    for (int biom = 1; biom <= GamedataHandler::MAX_BIOM; ++biom) {
        const auto& tier = tiers[uint(biom)];
        for (int mission = 0; mission < tier.possibleMissionCount; ++mission)
            if (ProgressManager::Instance && ProgressManager::Instance->AllreadyCompleted(biom - 1, mission))
                xp += tier.expPerMission;
    }
    return xp;
}

}  // namespace

const ProgressLookups::PlayerLevel& ProgressLookups::GetPlayerLevel() {
    if (!s_playerLevel) {
        s_playerLevel.emplace();
        Inventory::Instance().QueueAction([] { UpdatePlayerLevel(); });
    }
    return *s_playerLevel;
}

void ProgressLookups::UpdatePlayerLevel() {
    const auto& table = GamedataHandler::gameData().playerLevelTable;
    const auto& tiers = table.PlayerLevelInfo;
    const uint hq = Inventory::Instance().GetHQLevel();
    uint tier = 1;
    while (tier < hq && tiers.ContainsKey(tier) && tiers.ContainsKey(tier + 1)) ++tier;
    const auto* current = tiers.Find(tier);
    if (!current) return;

    int xp = MissionXP(tiers);
    for (uint done = 1; done < tier; ++done) xp += tiers[done].expPerUpgrade * tiers[done].possibleUpdateCount;
    for (const auto& type : Inventory::Instance().GetAllBuildingTypes())
        if (!HasNoLevels(type.Name)) xp += RoomXP(type.Name, tier, current->expPerUpgrade);
    s_playerLevel = LevelWith(xp);
}

ProgressLookups::PlayerLevel ProgressLookups::LevelWith(int xp) {
    PlayerLevel level{.currentXP = xp};
    const auto& thresholds = GamedataHandler::gameData().playerLevelTable.playerLevelInfos;
    for (std::size_t next = 1; next < thresholds.size(); ++next) {
        level.Level = thresholds[next - 1].PlayerLvl;
        level.NextLVLXP = thresholds[next].ExpOnLvl;
        if (level.NextLVLXP > level.currentXP) break;
    }
    return level;
}

std::vector<std::shared_ptr<BaseUpgradeRequirement>> ProgressLookups::GetHQUpgradeRequirement() {
    std::vector<std::shared_ptr<BaseUpgradeRequirement>> missing;
    const auto& inventory = Inventory::Instance();
    const uint hq = inventory.GetHQLevel();
    const auto* row = GamedataHandler::gameData().HQUpgradeModulTable.HQUpgradeInfo.Find(hq + 1);
    if (!row) return missing;

    if (!ProgressManager::Instance->AllreadyCompleted(row->Biom - 1, row->Level - 1))
        missing.push_back(std::make_shared<MissionRequirement>(row->Biom - 1, row->Level - 1));
    if (inventory.GetBestProductLevel() < row->ProductLevel)
        missing.push_back(std::make_shared<ProductLevelRequirement>(row->ProductLevel));
    if (inventory.GetBestAlpacaTradeskill() < row->AlpacaTradeshowSkill)
        missing.push_back(std::make_shared<AlpacaTradeshowSkillRequirement>(row->AlpacaTradeshowSkill));
    if (int(inventory.GetAllFarmAlpacas(false).size()) < row->AlpacaAmount)
        missing.push_back(std::make_shared<AlpacaAmountRequirement>(row->AlpacaAmount));
    if (hq == 1) return missing;

    for (const auto& [type, count] : GetPossibleBuilds())
        missing.push_back(std::make_shared<ConstructBuildingRequirement>(type, count));
    for (const auto& upgrade : GetPossibleUpgrades())
        missing.push_back(
            std::make_shared<UpgradeBuildingRequirement>(upgrade.type, upgrade.level, upgrade.rooms != 1));
    return missing;
}

std::vector<std::pair<std::string, int>> ProgressLookups::GetPossibleBuilds() {
    std::vector<std::pair<std::string, int>> builds;
    const auto& inventory = Inventory::Instance();
    for (const auto& type : inventory.GetAllTypesByCategory("buildings")) {
        if (!CountsForHQ(type)) continue;
        int count = 0;
        for (const auto& item : inventory.GetItemByName(type)) {
            const auto room = item->As<Building>();
            count += room && (room->IsBuilded || room->HasUpgradeRunning());
        }
        const int cap = GamedataHandler::CurrentMaxRoomLimit(type);
        if (cap != 0 && count != cap) builds.emplace_back(type, cap);
    }
    return builds;
}

std::vector<ProgressLookups::PossibleUpgrade> ProgressLookups::GetPossibleUpgrades() {
    std::vector<PossibleUpgrade> upgrades;
    const auto& inventory = Inventory::Instance();
    const uint hq = inventory.GetHQLevel();
    for (const auto& room : inventory.GetItemByIPlaceable(InventoryOwner::All)) {
        const auto& type = room->ItemTypeName();
        if (!CountsForHQ(type) || std::ranges::count(upgrades, type, &PossibleUpgrade::type)) continue;
        uint target = 1;
        for (uint level = 1; level <= GamedataHandler::MaxBuildingLevel(type); ++level)
            if (GamedataHandler::GetBuildingInfoData(type, level).RequiredHQLevel <= hq) target = level;
        const bool isInWork = !room->IsBuilded || room->HasUpgradeRunning();
        if (room->Level() == 0 || room->Level() - isInWork >= target) continue;
        upgrades.push_back({type, int(target), int(inventory.GetItemByName(type).size())});
    }
    return upgrades;
}

std::vector<ProgressLookups::Unlock> ProgressLookups::GetPossibleNewFeaturesOnLevel(uint hqLevel) {
    constexpr std::pair<uint, const char*> Features[] = {{opens::BaseEditing.office, "BaseEditing"},
                                                         {opens::Recycling.office, "SalvagingItem"},
                                                         {opens::BaseSkinning.office, "BaseSkinning"},
                                                         {3, "NewAlpacaSlot"},
                                                         {5, "NewHumanSlot"},
                                                         {10, "NewAlpacaSlot"}};
    std::vector<Unlock> unlocks;
    for (const auto& [office, key] : Features)
        if (office == hqLevel) unlocks.push_back({"NEW Feature", "base", key});
    return unlocks;
}

std::vector<ProgressLookups::Unlock> ProgressLookups::GetPossibleNewBuildingOnLevel(uint hqLevel) {
    std::vector<Unlock> unlocks;
    for (const auto& type : Inventory::Instance().GetAllTypesByCategory("buildings"))
        if (GamedataHandler::GetBuildingHQCap(type, hqLevel - 1) < GamedataHandler::GetBuildingHQCap(type, hqLevel))
            unlocks.push_back({"NEW Building", "", type});
    return unlocks;
}

std::vector<ProgressLookups::Unlock> ProgressLookups::GetPossibleNewUpgradeOnLevel(uint hqLevel, bool ignoreOffice) {
    std::vector<Unlock> unlocks;
    for (const auto& type : Inventory::Instance().GetAllTypesByCategory("buildings")) {
        const auto* levels = GamedataHandler::gameData().buildingInfoTable.BuildingInfos.Find(type);
        if (!levels || (ignoreOffice && type == "Office")) continue;
        for (uint level = 2; level <= levels->MaxLevel; ++level) {
            if (levels->BuildingInfoData[level].RequiredHQLevel != hqLevel) continue;
            unlocks.push_back({"NEW Upgrade", "", type});
            break;
        }
    }
    return unlocks;
}

std::vector<ProgressLookups::Unlock> ProgressLookups::GetUnlockFeature(uint hqLevel) {
    auto unlocks = GetPossibleNewFeaturesOnLevel(hqLevel);
    for (const auto& more : {GetPossibleNewBuildingOnLevel(hqLevel), GetPossibleNewUpgradeOnLevel(hqLevel, true)})
        unlocks.insert(unlocks.end(), more.begin(), more.end());
    return unlocks;
}

}  // namespace tundrel
