#include "trading/expected_team.h"

#include <algorithm>
#include <utility>

#include "economy/gamedata_handler.h"
#include "engine/base/random.h"
#include "items/kinds/alpaca.h"
#include "items/kinds/decoration.h"
#include "trading/data/trading_loading_manager.h"

namespace tundrel {

namespace {

SpawnElement Element(TradingElementType type, const std::string& name, uint level, Rarity rarity,
                     std::vector<CombatStat> stats) {
    SpawnElement element;
    element.TradingElementType = type;
    element.TypeName = name;
    element.ItemLevel = level;
    element.Rarity = rarity;
    element.combatStats = std::move(stats);
    return element;
}

/// Nobody's farm is exactly as far as his story: one has better things by then, another builds his office later.
constexpr int MissionsApart = 14, LevelsApart = 4;

uint Near(uint level) { return uint(std::max(1, int(level) + engine::random::Range(-LevelsApart, LevelsApart + 1))); }

/// What luck finds: mostly as good as things are by then, now and then better or worse.
Rarity Found(uint exact) {
    const uint level = Near(exact);
    const int usual = level >= 70 ? 3 : level >= 45 ? 2 : level >= 20 ? 1 : 0;
    const int draw = engine::random::Range(0, 10);
    return Rarity(std::clamp(usual + (draw == 0 ? -1 : draw >= 8 ? 1 : 0), 0, 4));
}

TradingSet TimesAsStrong(TradingSet team, float strength) {
    const auto change = [strength](std::vector<CombatStat>& stats) {
        for (auto& stat : stats) stat.Value = int(float(stat.Value) * strength + 0.5f);
    };
    for (auto& member : team.spawnElements) {
        change(member.combatStats);
        for (auto& thing : member.equipedSpawnElements) change(thing.combatStats);
    }
    return team;
}

/// Nobody has the best of all that is possible by then. The part that an hour each evening comes to, by the mission's
/// number: `MARKETS=1 ./test '*LongWeeks*Evening'` prints the power of who lives there.
float PartReached(int number) {
    constexpr std::pair<int, float> Parts[] = {{4, 1},       {14, 0.8f},   {20, 0.66f},  {44, 0.72f},
                                               {64, 0.54f},  {85, 0.58f},  {109, 0.63f}, {127, 0.61f},
                                               {177, 0.72f}, {202, 0.76f}, {365, 0.71f}};
    const auto* next = std::ranges::find_if(Parts, [&](const auto& part) { return number <= part.first; });
    if (next == Parts) return next->second;
    const auto& [from, least] = next[-1];
    return least + (next->second - least) * float(number - from) / float(next->first - from);
}

}  // namespace

std::shared_ptr<TradingSequence> Traveller::Mission() const { return TradingLoadingManager::Mission(area, mission); }

int Traveller::Number() const {
    int number = mission + 1;
    for (int before = 0; before < area; ++before)
        number += int(TradingLoadingManager::TradingBioms()[std::size_t(before)].tradingLevel.size());
    return number;
}

int Traveller::Office() const {
    const int number = Number() + engine::random::Range(-MissionsApart, 1);
    int office = 1;
    for (const auto& [level, row] : GamedataHandler::gameData().HQUpgradeModulTable.HQUpgradeInfo)
        if (number > Traveller{row.Biom - 1, row.Level - 1}.Number()) office = std::max(office, int(level));
    return office;
}

uint Traveller::Level() const {
    const auto rivals = Mission()->EnemyTraidingSet.spawnElements;
    return std::ranges::find(rivals, TradingElementType::Alpaca, &SpawnElement::TradingElementType)->ItemLevel;
}

TradingSet Traveller::Team() const {
    const uint level = Level();
    const int number = Number(), office = Office();
    TradingSet team;

    EquippableSpawnElement booth;
    static_cast<SpawnElement&>(booth) = Element(TradingElementType::Booth, "Booth", 1, Rarity::common, {});
    const std::pair<const char*, int> pieces[] = {
        {"Booth Fruit Stand", 2}, {"Stage Picnic Blanket", 3}, {"AddonMini Flower Pot", 5}, {"Addon Scarecrow", 7}};
    for (const auto& [type, since] : pieces) {
        if (number < since) continue;
        const Rarity rarity = Found(level);
        booth.equipedSpawnElements.push_back(Element(TradingElementType::Deco, type, level, rarity,
                                                     DecorationItem::GetCombatValues(rarity, level, type)));
    }
    team.spawnElements.push_back(booth);

    const uint crafted = level < 10 ? level : Near(level);  // in the first lands all are equally far
    const std::vector<std::vector<const char*>> wares{{"Socks", "Gloves", "Scarf"}, {"Socks", "Pillow", "Hat"}};
    for (int i = 0; i < 1 + (office >= 5); ++i) {
        EquippableSpawnElement worker;
        static_cast<SpawnElement&>(worker) = Element(TradingElementType::Worker, "Worker", level, Rarity::common, {});
        worker.skillLevel.CombatLevel = int(level);
        for (const char* ware : wares[std::size_t(i)])
            worker.equipedSpawnElements.push_back(Element(TradingElementType::Wares, ware, crafted, Rarity::common,
                                                          GamedataHandler::GetProductInfoDataStats(ware, crafted)));
        team.spawnElements.push_back(worker);
    }
    for (int i = 0; i < 1 + (office >= 3) + (office >= 10); ++i) {
        EquippableSpawnElement alpaca;
        const Rarity rarity = Found(level);
        static_cast<SpawnElement&>(alpaca) =
            Element(TradingElementType::Alpaca, "Alpaca", level, rarity,
                    Alpaca::GetCombatValues(false, rarity, level,
                                            GamedataHandler::GetAlpacaStatTemplateData(int(level)), false));
        alpaca.skillLevel.CombatLevel = int(level);
        team.spawnElements.push_back(alpaca);
    }
    return TimesAsStrong(std::move(team), PartReached(number));
}

MatchStory Play(const Traveller& traveller, std::uint64_t seed, bool hasGoodHand, float strength) {
    auto mission = std::make_shared<TradingSequence>(*traveller.Mission());
    mission->PlayerTraidingSet = strength == 1 ? traveller.Team() : TimesAsStrong(traveller.Team(), strength);
    return Play(mission, seed, hasGoodHand);
}

MatchStory Play(std::shared_ptr<TradingSequence> mission, std::uint64_t seed, bool hasGoodHand) {
    constexpr double NormalSpeed = 1.4;
    TradingMatch match;
    match.Begin(TradingType::Mission, mission, seed);
    while (!match.IsRunning()) match.Step();

    MatchStory story;
    const double opened = match.Now();
    double lastTap = opened;
    int leader = 0;
    std::vector<const char*> tools{"Confetti", "Megaphone"};  // as many as the loadout holds
    while (!match.runningSimulationComplete) {
        match.Step();
        const int ours = match.PlayerBooth.WonCustomer, theirs = match.EnemyBooth.WonCustomer;
        const int ahead = (ours > theirs) - (ours < theirs);
        if (ahead != 0 && std::exchange(leader, ahead) == -ahead) ++story.leadChanges;

        const bool canUseTool = !tools.empty() && match.CanUseUseable && !match.attractionCustomers.empty();
        if (canUseTool || !match.Collectables.spawnedCollectables.empty()) lastTap = match.Now();
        story.longestPause = std::max(story.longestPause, float((match.Now() - lastTap) / NormalSpeed));
        for (; !match.Collectables.spawnedCollectables.empty(); ++story.taps) match.Collectables.CollectItem(0);

        if (!hasGoodHand || !canUseTool || !match.IsTrickNeeded()) continue;
        match.PlayerBooth.useUseable(tools.back());
        tools.pop_back();
        ++story.taps;
    }
    story.isWon = match.endingCondition == TradingMatch::EndingCondition::Won;
    story.seconds = float((match.Now() - opened) / NormalSpeed);
    return story;
}

}  // namespace tundrel
