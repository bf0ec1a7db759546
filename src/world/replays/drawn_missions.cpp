#include <algorithm>
#include <set>

#include "core/event_bus.h"
#include "core/unbiased_time.h"
#include "economy/base_ressources_manager.h"
#include "economy/gamedata_handler.h"
#include "economy/progress_manager.h"
#include "engine/base/numbers.h"
#include "engine/base/random.h"
#include "farm/dynamic_manager.h"
#include "items/inventory.h"
#include "items/kinds/alpaca.h"
#include "items/kinds/decoration.h"
#include "scenes/item_factory.h"
#include "trading/data/trading_loading_manager.h"
#include "world/replays/mission_replay_manager.h"

// What can be played again today, and against whom
namespace tundrel {

using engine::ToInt;
namespace random = engine::random;

namespace {

using Place = std::pair<int, int>;  // area and mission

/// The last won market tells how strong rivals are by now. Bosses would make a poor measure.
const TradingSequence& Reference() {
    const auto [biom, mission] = ProgressManager::Instance->GetHighestCompletedLevel(true);
    const auto& missions = TradingLoadingManager::TradingBioms().at(std::size_t(biom)).tradingLevel;
    const auto last = missions.at(std::size_t(mission)).TradingSequence;
    return last->IsBossMission() && mission > 0 ? *missions[std::size_t(mission - 1)].TradingSequence : *last;
}

int CountOf(const TradingSet& team, TradingElementType kind) {
    return int(std::ranges::count(team.spawnElements, kind, &SpawnElement::TradingElementType));
}

/// One of each land that lies behind the player, and any others until there are enough.
std::vector<Place> PickMissions(const std::vector<ReplayElement>& there, int count) {
    const auto& progress = *ProgressManager::Instance;
    const int lands = progress.GetNextLevel().first;
    std::set<Place> taken;
    for (const auto& replay : there) taken.emplace(replay.BiomIndex, replay.MissionIndex);
    std::vector<Place> pool, picks;
    if (lands > 0)
        pool = progress.GetAllCompletedMission({lands - 1, std::max(0, progress.MissionCountByBiom(lands - 1) - 1)});
    std::erase_if(pool, [&](const Place& place) { return taken.contains(place); });

    for (int biom = 0; biom < lands; ++biom) {
        const Place place = progress.GetRandomMissionByBiom(biom);
        if (std::erase(pool, place) > 0) picks.push_back(place);
    }
    while (int(picks.size()) < count && !pool.empty()) {
        const auto picked = pool.begin() + random::Range(0, int(pool.size()));
        picks.push_back(*picked);
        pool.erase(picked);
    }
    MissionReplayManager::SortMissions(picks);
    return picks;
}

/// Whoever plays many on one day meets stronger rivals.
float LevelFactor(int generatedToday) {
    const int percent = generatedToday < 10 ? 0 : generatedToday < 19 ? (generatedToday - 9) / 2 : 4;
    return 1 + float(percent) / 100;
}

int DrawHealth(int usual) {
    const int swing = ToInt(float(usual) * 0.5f);
    return std::max(1, usual + random::Range(0, 2 * swing) - swing);
}

/// How far somebody's level lies below that of the team.
int DrawDrop(uint level, uint levelDump) {
    const uint most = levelDump > level ? level - 1 : levelDump;
    return std::min(ToInt(random::Range(0.0, double(most))), int(level) - 1);
}

SpawnElement RandomWare(std::vector<std::string>& types, uint level) {
    const auto picked = types.begin() + random::Range(0, int(types.size()));
    SpawnElement ware;
    ware.TradingElementType = TradingElementType::Wares;
    ware.TypeName = *picked;
    types.erase(picked);
    ware.ItemLevel = level - uint(DrawDrop(level, level < 5 ? level - 1 : 5));
    ware.Rarity = GamedataHandler::GetItemProductCraftingInfo(ware.TypeName, ware.ItemLevel).ProductRarity;
    ware.lookStats = Inventory::Instance().GetLookStat(ItemFactory::Instance->GetFarmLookByRarity(ware.Rarity));
    ware.combatStats = GamedataHandler::GetProductInfoDataStats(ware.TypeName, ware.ItemLevel);
    return ware;
}

EquippableSpawnElement RandomBooth(uint level, uint levelDump, const GeneratingInfoData& rarities) {
    EquippableSpawnElement booth;
    booth.TradingElementType = TradingElementType::Booth;
    booth.TypeName = "Booth";
    booth.ItemLevel = 1;
    for (const auto slot : {SlotPosition::Booth, SlotPosition::Stage, SlotPosition::Addon, SlotPosition::MiniAddon}) {
        const auto types = Inventory::Instance().GetPossibleDecorationBySlotPos(slot, false);
        const auto* type = random::Pick(types);
        if (!type) continue;
        SpawnElement piece;
        piece.TradingElementType = TradingElementType::Deco;
        piece.TypeName = *type;
        piece.ItemLevel = level - uint(DrawDrop(level, levelDump));
        piece.Rarity = Rarity(random::RangeInclusive(int(rarities.DecorationMin), int(rarities.DecorationMax)));
        piece.combatStats = DecorationItem::GetCombatValues(piece.Rarity, piece.ItemLevel, piece.TypeName);
        booth.equipedSpawnElements.push_back(std::move(piece));
    }
    return booth;
}

}  // namespace

void MissionReplayManager::SortMissions(std::vector<std::pair<int, int>>& allCompletedMission) {
    std::ranges::sort(allCompletedMission);
}

void MissionReplayManager::GenerateMissions(MissionReplaySave& save, int GeneratedMissionsMax, bool ResetMission) {
    if (!CheckCondition()) return;
    auto& progress = *ProgressManager::Instance;
    auto& replays = save.replayElements;
    if (ResetMission) replays.clear();
    const bool isFirstDay = progress.GetReplayMissionTick() == 0;
    const auto& reference = Reference();
    const Place team{CountOf(reference.EnemyTraidingSet, TradingElementType::Alpaca),
                     CountOf(reference.EnemyTraidingSet, TradingElementType::Worker)};

    constexpr int PerLand = 3, Crowded = 11, MostInAll = 20;
    const int there = int(replays.size());
    int count = std::min(GeneratedMissionsMax, PerLand * progress.GetNextLevel().first) - there;
    if (there + count >= Crowded) count = MostInAll - (there + count);

    const auto picks = PickMissions(replays, count);
    for (int i = 0; i < int(picks.size()); ++i) {
        const auto [biom, mission] = picks[std::size_t(i)];
        ReplayElement replay{.BiomIndex = biom, .MissionIndex = mission};
        for (const auto& bundle : TradingLoadingManager::TradingBioms().at(std::size_t(biom)).TradingBundle)
            replay.bundlesToLoad.push_back(bundle.AssetBundleName);
        if (BaseRessourcesManager::Instance)
            replay.FoodCost =
                ToInt(float(BaseRessourcesManager::Instance->PlayerPurse().GetFoodLimit()) * FoodCostPercentage);
        replay.CustomerCount = random::RangeInclusive(5, 10);
        replay.CustomerTrend = CustomerTrend(random::RangeInclusive(0, int(CustomerTrend::Conscious)));
        int level = ToInt(LevelFactor(save.GeneratedMission) * float(reference.EnemyLevel));
        if (isFirstDay) level = ToInt(float(level) * 0.6f);
        replay.EnemyLevel = uint(std::max(1, level));
        replay.HumanHealth = DrawHealth(reference.HumanHealth);
        replay.TradingSet = GenerateTradingSetByEnemyLevel(replay.EnemyLevel, i < 3 ? 2 : 5, team,
                                                           GamedataHandler::GetGeneratingInfoData());
        replays.push_back(std::move(replay));
        ++save.GeneratedMission;
    }
    progress.SetReplayMissionTick(UnbiasedTime::GetLocalResetTime(true).Ticks);
    Bus::TriggerEvent(EventName::UpdatedDaily);
}

TradingSet MissionReplayManager::GenerateTradingSetByEnemyLevel(uint enemyLevel, uint levelDump,
                                                                std::pair<int, int> alpacaWorkerSlots,
                                                                const GeneratingInfoData& rarities) {
    TradingSet set;
    for (int i = 0; i < alpacaWorkerSlots.first; ++i)
        set.spawnElements.push_back(GetRandomAlpaca(enemyLevel, levelDump, rarities));
    for (int i = 0; i < alpacaWorkerSlots.second; ++i)
        set.spawnElements.push_back(GetRandomWorker(enemyLevel, levelDump));
    set.spawnElements.push_back(RandomBooth(enemyLevel, levelDump, rarities));
    return set;
}

EquippableSpawnElement MissionReplayManager::GetRandomAlpaca(uint Level, uint levelDump,
                                                             const GeneratingInfoData& rarities) {
    constexpr int Draws = 3, Producer = 0;
    EquippableSpawnElement alpaca;
    alpaca.TradingElementType = TradingElementType::Alpaca;
    alpaca.TypeName = "Alpaca";
    alpaca.ItemLevel = Level;
    alpaca.Rarity = Rarity(random::RangeInclusive(int(rarities.AlpacaMin), int(rarities.AlpacaMax)));
    alpaca.lookStats = Inventory::Instance().GetLookStat(ItemFactory::Instance->createLook({}, {}, alpaca.Rarity, 0));

    auto& skill = alpaca.skillLevel;
    const int level = int(Level), drop = DrawDrop(Level, levelDump);
    const int part = random::RangeInclusive(1, std::max(1, level - 1));
    skill.ProduceLevel = random::Range(0, 2) == 0 ? part : std::max(1, level - part + 1);
    skill.SetProductionStat(skill.ProduceLevel, Producer);
    skill.CombatLevel = level - drop;

    float best = -1;
    for (int draw = 0; draw < Draws; ++draw) {
        CombatStatContainer stats;
        stats.combatStats = Alpaca::GetCombatValues(false, alpaca.Rarity, uint(skill.CombatLevel),
                                                    GamedataHandler::GetAlpacaStatTemplateData(level), false);
        const float power = stats.getTradingPowerEstimate(uint(skill.CombatLevel));
        if (power <= best) continue;
        best = power;
        alpaca.combatStats = std::move(stats.combatStats);
    }
    alpaca.Name = DynamicManager::PickRandomNameForAlpaca();
    return alpaca;
}

EquippableSpawnElement MissionReplayManager::GetRandomWorker(uint Level, uint levelDump) {
    constexpr int Producer = 1, MostWares = 3;
    EquippableSpawnElement worker;
    worker.TradingElementType = TradingElementType::Worker;
    worker.TypeName = "Worker";
    worker.HumanSkinning = ItemFactory::GetRandomHumanLook(HumanType::Employee);
    const int drop = DrawDrop(Level, levelDump);
    worker.ItemLevel = Level - uint(drop);
    worker.Name = DynamicManager::PickRandomNameForWorker(worker.HumanSkinning.Gender);
    worker.skillLevel.CombatLevel = int(worker.ItemLevel);
    worker.skillLevel.SetProductionStat(random::Range(1, drop), Producer);
    worker.combatStats = {{StatType::BaseAttraction, worker.skillLevel.CombatLevel}};

    auto types = Inventory::Instance().GetAllTypesByCategory("products");
    const int wares = std::clamp(worker.skillLevel.CombatLevel / 10 + 1, 1, MostWares);
    while (int(worker.equipedSpawnElements.size()) < wares && !types.empty())
        worker.equipedSpawnElements.push_back(RandomWare(types, Level));
    return worker;
}

}  // namespace tundrel
