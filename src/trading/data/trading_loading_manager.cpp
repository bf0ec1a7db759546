/*
 * Reads the areas from JSON texts the first time somebody asks, completes their missions from the
 * balance table, and keeps them in one list that the static methods share until the world is
 * reset. LoadLevel either follows a journey that needs no mission or puts the chosen mission and
 * its bundles into GameDataManager, and both ways end in StartLoading. The mission and bundles
 * have to be set before that call, which starts the change of scene.
 */
#include "trading/data/trading_loading_manager.h"

#include "core/calls.h"
#include "core/event_bus.h"
#include "data/goods.h"
#include "economy/gamedata_handler.h"
#include "economy/openings.h"
#include "economy/progress_manager.h"
#include "engine/assets/bundles.h"
#include "engine/base/log.h"
#include "engine/base/strings.h"
#include "engine/scene/type.h"
#include "engine/scene/world.h"
#include "game/bundles/required_assets.h"
#include "game/game_data_manager.h"
#include "items/booth_table.h"
#include "scenes/item_factory.h"
#include "scenes/scene_management.h"

namespace tundrel {

static const engine::KnownType<TradingLoadingManager> known;

namespace {

// The entry at index i is area i + 1 in the texts and the balance table. Missions are handed out
// as shared pointers, so one that is in use outlives the clearing of this list.
std::vector<TradingBiom> s_bioms;
const engine::world::OnReset s_onReset([] { s_bioms.clear(); });

ItemResult Line(const char* type, int amount) {
    ItemResult line;
    line.ItemType = type;
    line.itemLevel = uint(amount);
    return line;
}

/// Food and rewards stand in the balance table, names among the texts.
void Complete(TradingSequence& mission, uint biom, uint number) {
    // The table counts areas and missions from 1, the name key from 0: the first mission of the
    // third area asks for row (3, 1) and gets the key of {2, 0}.
    const auto& row = GamedataHandler::GetTradingMissionInfoData(biom, number);
    mission.NameKey = NameKeyOf({int(biom) - 1, int(number) - 1});
    mission.FoodCost = row.FoodCost;
    mission.fixedLootboxReward = row.FixedReward;
    mission.Reward.clear();
    // An amount of 0 leaves no line, so the reward lists just what the mission really brings.
    for (const auto& [type, amount] : {std::pair("Zadudo Vudar", row.GoldReward), std::pair("Wood", row.WoodReward),
                                       std::pair("Metal", row.MetalReward), std::pair("PremiumCoin", row.GemReward),
                                       std::pair(goods::Berry, row.BerryReward)})
        if (amount != 0) mission.Reward.push_back(Line(type, amount));
    // For a lootbox the level is not an amount: it stays 1, and Stackcount says how many there
    // are.
    if (!row.LootboxReward.empty()) {
        ItemResult box = Line(row.LootboxReward.c_str(), 1);
        box.CreatedType = RewardType::Lootbox;
        box.Stackcount = 1;
        mission.Reward.push_back(std::move(box));
    }
    // The look of the worker is drawn while the area is read, so it stays the same as long as the
    // list is kept. Without an ItemFactory the worker has the default look.
    if (!mission.SpawnHireHuman) return;
    ItemResult worker = Line("Worker", 1);
    worker.CreatedType = RewardType::Worker;
    worker.Stackcount = 1;
    if (ItemFactory::Instance) worker.humanSkinning = ItemFactory::GetRandomHumanLook(HumanType::Employee);
    mission.Reward.push_back(std::move(worker));
}

/// Of an area that has been read.
RequiredAssets::MissionAssets AssetsOf(int biomIdx) {
    // An area that has not been read yet gives empty assets; asking here does not start the
    // reading.
    if (biomIdx < 0 || biomIdx >= int(s_bioms.size())) return {};
    const auto& biom = s_bioms[std::size_t(biomIdx)];
    RequiredAssets::MissionAssets assets{.environment = biom.Environment()};
    for (const auto& level : biom.tradingLevel) {
        for (const auto& rival : level.TradingSequence->EnemyTraidingSet.spawnElements)
            for (const auto& thing : rival.equipedSpawnElements) assets.gear.push_back(thing.TypeName);
        for (const auto& guest : level.TradingSequence->spawnSets.specialSpawns)
            assets.customers.push_back(guest.SpecialCustomer);
    }
    return assets;
}

}  // namespace

std::string TradingBiom::Environment() const {
    // The search ignores case and takes the first match. The name is returned in lower case, not
    // as it is written in the bundle.
    for (const auto& bundle : TradingBundle)
        if (const auto name = engine::Lower(bundle.AssetBundleName); name.find("tradeenv") != name.npos) return name;
    return "";
}

std::vector<TradingBiom>& TradingLoadingManager::TradingBioms() {
    const int bioms = GamedataHandler::gameData().biomMissionInfoTable.BiomMissionInfo.Count();
    // Set on each call and before any reading, so the hook is in place as soon as somebody has
    // asked for the missions.
    RequiredAssets::OfMissions = AssetsOf;
    // Each round appends exactly one area, even if its text is missing or can't be read. The empty
    // area keeps the indices of the later ones right and prevents a new attempt on each call.
    while (int(s_bioms.size()) < bioms) {
        const std::string place = "missions/area-" + std::to_string(s_bioms.size() + 1);
        const auto text = engine::bundles::Text(place);
        std::string problem = "is missing";
        auto biom = text ? engine::json::Read<TradingBiom>(*text, &problem) : std::nullopt;
        if (!biom) engine::log::Error(place + ": " + problem);
        s_bioms.push_back(biom ? std::move(*biom) : TradingBiom());
        auto& missions = s_bioms.back().tradingLevel;
        // The area is already in the list here, so its size is the number of the area counted from
        // 1.
        for (std::size_t i = 0; i < missions.size(); ++i)
            Complete(*missions[i].TradingSequence, uint(s_bioms.size()), uint(i + 1));
    }
    return s_bioms;
}

std::shared_ptr<TradingSequence> TradingLoadingManager::Mission(int biomIdx, int mission) {
    const auto& bioms = TradingBioms();
    if (biomIdx < 0 || biomIdx >= int(bioms.size())) return nullptr;
    const auto& missions = bioms[std::size_t(biomIdx)].tradingLevel;
    return mission < 0 || mission >= int(missions.size()) ? nullptr : missions[std::size_t(mission)].TradingSequence;
}

int TradingLoadingManager::GetCurrentMissionPower() {
    // Without a ProgressManager the first mission of the first area counts. A negative mission is
    // raised to 0, while an area outside the table gives a power of 0.
    const auto [biom, mission] =
        ProgressManager::Instance ? ProgressManager::Instance->GetHighestCompletedLevel(true) : std::pair(0, 0);
    const auto last = Mission(biom, std::max(0, mission));
    return last ? GetSumOfPowerEstimates(last->EnemyTraidingSet) : 0;
}

void TradingLoadingManager::Started() {
    Bus::StartIdValueListening(EventName::LoadLevel, this, &TradingLoadingManager::LoadLevel);
}

void TradingLoadingManager::LoadLevel(int biomID, int levelID) {
    // With area -1 the level is a Journey, not a mission. TradingSequenceToLoad and DynamicBundles
    // stay as the caller left them.
    if (biomID == -1 && levelID <= int(Journey::ToMatch) && levelID >= int(Journey::Home)) {
        const Journey to{levelID};
        const bool isShow = GameDataManager::Instance->TradingType == TradingType::AlpacaShow;
        m_loadedLvl = to == Journey::Home          ? "Base"
                      : to == Journey::ToNeighbour ? "Multi"
                      : isShow                     ? "TalentShow"
                                                   : "Trading";
        return StartLoading();
    }
    const auto mission = Mission(biomID, levelID);
    // An unknown mission, or one asked for while a scene is loading, is dropped before anything in
    // GameDataManager changes.
    if (!mission || isLoading) return;
    m_loadedLvl = "Trading";
    auto& game = *GameDataManager::Instance;
    game.TradingSequenceToLoad = mission;
    // The bundles of the area loaded before must go first, or they would pile up with each match.
    game.DynamicBundles.clear();
    for (const auto& bundle : TradingBioms()[std::size_t(biomID)].TradingBundle)
        game.DynamicBundles.push_back(bundle.AssetBundleName);
    StartLoading();
}

// The result is kept in isLoading; while it is true, LoadLevel ignores further missions.
void TradingLoadingManager::StartLoading() { isLoading = SceneManagement::Instance->LoadBehindPicture(m_loadedLvl); }

}  // namespace tundrel
