/*
 * Works out which stats a piece may have and how far each can still be changed, and applies such
 * changes to a line-up. RuleOf yields one rule per piece; PieceStats::Of turns it into limits to
 * choose within, and Settle enforces its fixed values on the piece itself. The point limits are
 * only reported: Settle does not cut stats down to them. RuleFields and PieceStats::Types are read
 * with the same index, so a change to the order of one has to be made in the other too.
 */
#include "tools/line_up_rules.h"

#include <cmath>

#include "economy/gamedata_handler.h"
#include "engine/base/numbers.h"
#include "items/booth_table.h"
#include "items/inventory.h"
#include "items/kinds/booth.h"

namespace tundrel {

namespace {

using Rule = ItemStatTemplateData;

/// What the type says of each stat: 0 leaves it free, a number is fixed, -1 is none.
constexpr std::array<int Rule::*, PieceStats::Types.size()> RuleFields{
    &Rule::BaseAttraction,     &Rule::EntertainmentAttraction, &Rule::SustainabilityAttraction,
    &Rule::PrestigeAttraction, &Rule::AttractionSpeed,         &Rule::CritChance,
    &Rule::CritBonus,          &Rule::AttractionBonus};

/// Wares are as the workshops make them.
Rule RuleOf(const SpawnElement& piece) {
    if (piece.TradingElementType == TradingElementType::Deco)
        return GamedataHandler::GetItemStatTemplateData(piece.TypeName);
    if (piece.TradingElementType != TradingElementType::Wares) return {};
    // Both level limits are the ware's own level, so MaxLevel is not -1 and Settle leaves the
    // level alone. The rarity does come from the crafting data and replaces the one that was
    // chosen.
    const auto& made = GamedataHandler::GetItemProductCraftingInfo(piece.TypeName, piece.ItemLevel);
    Rule rule{.Name = piece.TypeName,
              .MinLevel = int(piece.ItemLevel),
              .MaxLevel = int(piece.ItemLevel),
              .BaseAttraction = made.BaseAttraction,
              .PrestigeAttraction = made.PrestAttraction,
              .EntertainmentAttraction = made.EntAttraction,
              .SustainabilityAttraction = made.ConsAttraction,
              .AttractionSpeed = made.AttractionSpeed,
              .CritChance = made.CritChance,
              .CritBonus = made.CritBonus,
              .AttractionBonus = made.AttractionBonus,
              .Rarity = int(made.ProductRarity)};
    // A 0 from the crafting data would read as free, so it becomes -1. No stat of a ware stays
    // open, and IsLocked is true for it.
    for (const auto field : RuleFields)
        if (rule.*field == 0) rule.*field = -1;
    return rule;
}

// The key under which the split of the gear score is looked up: a decoration goes by its slot,
// everything else by its type name. A slot other than the three named counts as MiniAddon.
std::string ShareOf(const SpawnElement& piece) {
    if (piece.TradingElementType != TradingElementType::Deco) return piece.TypeName;
    const auto position = Inventory::Instance().GetSlotPosition(piece.TypeName);
    return position == SlotPosition::Addon   ? "Addon"
           : position == SlotPosition::Stage ? "Stage"
           : position == SlotPosition::Booth ? "Booth"
                                             : "MiniAddon";
}

int GearScoreOf(const SpawnElement& piece) {
    constexpr float WithAbility = 0.8f;
    if (piece.TradingElementType != TradingElementType::Alpaca)
        return GamedataHandler::GetGearScoreStats(piece.ItemLevel, piece.Rarity);
    const int score = GamedataHandler::GetGearScoreStatsAlpaca(piece.ItemLevel, piece.Rarity);
    // An ability, from 0 upwards, costs a fifth of the score: 100 becomes 80.
    return piece.SpecialAbility < 0 ? score : engine::ToInt(float(score) * WithAbility);
}

// A missing stat counts as 0, so lists can leave zeros out. Only the first entry of a type is
// read, which is why pieces go through Merged before.
int ValueOf(const std::vector<CombatStat>& stats, StatType type) {
    const auto stat = std::ranges::find(stats, type, &CombatStat::Key);
    return stat == stats.end() ? 0 : stat->Value;
}

std::vector<CombatStat> Merged(const SpawnElement& piece) {
    CombatStatContainer sum;
    sum.AddCombatStat(piece.combatStats);
    return sum.combatStats;
}

bool IsTrend(StatType type) { return CombatStatContainer::GetStatCategory(type) == StatCategory::Trend; }

}  // namespace

// --- Pieces

int Adjustable::After(int direction, int pick) const {
    if (!IsFree) return Value;
    // Going down takes no more than is there: with a value of 3 and a pick of 5 the step is -3.
    const int lowest = -std::min(pick, Value);
    const int wanted = direction < 0 ? -pick : pick;
    // With 3 points left, a pick of 5 adds 3. With MaxPoints at -8 and a value of 10, even plus
    // gives a step of -8 and so a value of 2.
    const int step = wanted < lowest ? lowest : std::min(wanted, MaxPoints);  // what is too much goes first
    // Full stops only a rise. It is asked apart from MaxPoints because another trend can block
    // this one while points are left.
    if (step > 0 && IsFull) return Value;
    const int value = std::max(Value + step, 0);
    // On the way down 12 minus 5 with a minimum of 10 gives 0, not 7. On the way up a value below
    // the minimum is returned as it is, and Settle then lifts a trend to the least one.
    return step < 0 && value < MinValue ? 0 : value;
}

PieceStats PieceStats::Of(const SpawnElement& piece) {
    const auto stats = Merged(piece);
    const Rule rule = RuleOf(piece);
    PieceStats sheet;
    sheet.GearScore = GearScoreOf(piece);

    const auto [primary, secondary] = GamedataHandler::GetGearScoreDistributionPercentage(ShareOf(piece));
    const float plain = float(primary) / 100.0f * float(sheet.GearScore);
    // The fraction that the primary share can't use goes to the secondary one. A score of 65 split
    // 25 to 75 gives 16.25 and 48.75; the 0.25 moves over, and 49 doubled makes 98 secondary
    // points.
    const float rest = float(secondary) / 100.0f * float(sheet.GearScore) + (plain - std::floor(plain));
    sheet.Primary.Most = engine::ToInt(plain);
    sheet.Secondary.Most = engine::ToInt(rest * 2);  // a secondary point counts half

    // Trends have a limit of their own by level and rarity, and use up neither the primary nor the
    // secondary points.
    const auto [leastTrend, trendLimit] = CombatStatContainer::GetTrendValue(piece.ItemLevel, piece.Rarity);
    Points trend{0, trendLimit};
    auto trendType = StatType::None;
    for (const auto& [type, value] : stats) {
        const bool isTrend = IsTrend(type);
        (type == StatType::BaseAttraction ? sheet.Primary : isTrend ? trend : sheet.Secondary).Given += value;
        if (isTrend) trendType = type;
    }

    for (std::size_t i = 0; i < Types.size(); ++i) {
        const StatType type = Types[i];
        const bool isTrend = IsTrend(type);
        const Points& points = type == StatType::BaseAttraction ? sheet.Primary : isTrend ? trend : sheet.Secondary;
        // A piece holds one trend at a time: once there is one, the others count as full until it
        // is taken down to 0.
        const bool isOtherTrend = isTrend && trendType != StatType::None && trendType != type;
        // Stats of the same pool all get the same number of points left, so raising one lowers
        // what the others may gain. The sheet has to be made anew after each change.
        sheet.Stats[i] = {.Value = ValueOf(stats, type),
                          .MaxPoints = points.Left(),
                          .MinValue = isTrend ? leastTrend : 0,
                          .IsFull = points.AreGone() || isOtherTrend,
                          .IsFree = rule.*RuleFields[i] == 0};
    }
    return sheet;
}

const char* PieceStats::ShortType(StatType type) {
    // Indexed by the number of the StatType, so the order has to follow that enum, with an empty
    // name at both ends.
    constexpr const char* Names[] = {"",        "BaseAtt",  "CritChance", "EntAtt",   "PresAtt",
                                     "ConsAtt", "AttSpeed", "CritBonus",  "AttBonus", ""};
    return Names[std::size_t(type)];
}

// The stats are rebuilt from nothing in the order of Types, so a stat outside that list is
// dropped. Rarity and level are set first, because the least trend depends on both.
void Settle(SpawnElement& piece) {
    const Rule rule = RuleOf(piece);
    if (rule.Rarity != -1) piece.Rarity = Rarity(rule.Rarity);
    // Only a rule with a MinLevel and no MaxLevel fixes the level: 20 and -1 make it 20.
    if (rule.MaxLevel == -1 && rule.MinLevel > 0) piece.ItemLevel = uint(rule.MinLevel);
    const int leastTrend = CombatStatContainer::GetTrendValue(piece.ItemLevel, piece.Rarity).first;
    const auto before = Merged(piece);
    piece.combatStats.clear();
    for (std::size_t i = 0; i < PieceStats::Types.size(); ++i) {
        const StatType type = PieceStats::Types[i];
        const int fixed = rule.*RuleFields[i];
        // A fixed 12 replaces whatever was there, -1 becomes 0 and is left out, and 0 keeps the
        // earlier value.
        int value = fixed == 0 ? ValueOf(before, type) : std::max(fixed, 0);
        // A trend of 3 with a least of 5 becomes 5, but 0 stays 0, or every piece would gain
        // trends by itself.
        if (fixed == 0 && value != 0 && IsTrend(type)) value = std::max(value, leastTrend);
        if (value != 0) piece.combatStats.push_back({type, value});
    }
}

// A value of 0 removes the stat. Settle has the last word: for a stat that the type fixes, the
// value given here is lost.
void SetStat(SpawnElement& piece, StatType type, int value) {
    std::erase_if(piece.combatStats, [type](const auto& stat) { return stat.Key == type; });
    if (value != 0) piece.combatStats.push_back({type, value});
    Settle(piece);
}

// --- Members

void Complete(std::vector<EquippableSpawnElement>& lineUp) {
    if (std::ranges::count(lineUp, TradingElementType::Booth, &SpawnElement::TradingElementType) == 0) {
        EquippableSpawnElement booth;
        booth.TradingElementType = TradingElementType::Booth;
        booth.TypeName = Booth::BOOTH_KEY;
        booth.ItemLevel = 1;
        lineUp.push_back(std::move(booth));
    }
    for (auto& member : lineUp) {
        if (member.TradingElementType == TradingElementType::Worker)
            member.combatStats = {{StatType::BaseAttraction, member.skillLevel.CombatLevel}};
        if (member.TradingElementType != TradingElementType::Booth) continue;
        std::vector<SpawnElement> pieces;
        // One piece for each place is kept, the first that is found, in this order; a second one
        // for the same place is dropped. The pieces are gathered in a new list because the old one
        // is searched until the last place is done.
        for (const auto place :
             {SlotPosition::Booth, SlotPosition::Stage, SlotPosition::Addon, SlotPosition::MiniAddon}) {
            const auto piece = std::ranges::find_if(member.equipedSpawnElements, [place](const auto& other) {
                return Inventory::Instance().GetSlotPosition(other.TypeName) == place;
            });
            if (piece != member.equipedSpawnElements.end()) pieces.push_back(*piece);
        }
        member.equipedSpawnElements = std::move(pieces);
    }
}

Adjustable SkillOf(const EquippableSpawnElement& member) {
    // Skill may go up to the member's level: 20 at level 30 leaves 10. A skill of 35 leaves -5,
    // and the next plus or minus by 1 brings it down to 30.
    const int skill = member.skillLevel.CombatLevel, left = int(member.ItemLevel) - skill;
    return {.Value = skill, .MaxPoints = left, .IsFull = left <= 0};
}

void ChangeSkill(EquippableSpawnElement& member, int combatLevel) {
    const bool isWorker = member.TradingElementType == TradingElementType::Worker;
    member.skillLevel = {};
    // The total is never below the combat part: at level 10 a combat level of 12 is rolled with
    // 12.
    member.skillLevel.RollStatsByCombat(std::max(int(member.ItemLevel), combatLevel), combatLevel, isWorker ? 1 : 0);
}

uint NextLevel(uint level, int direction) {
    // Levels are unsigned, so the lower bound is applied before subtracting: 0 and 1 both give 1
    // and don't wrap round.
    if (direction < 0) return std::max(level, 2u) - 1;
    return level >= MAX_ITEM_LEVEL ? level : level + 1;
}

// --- All of them

int PowerOf(const EquippableSpawnElement& member) {
    return CombatStatContainer::GetTradingPowerEstimateRounded(GetCombatStats(member), GetTradingPowerLevel(member));
}

LineUpTotals TotalsOf(const TradingSet& set) {
    LineUpTotals totals;
    CombatStatContainer all;
    for (const auto& member : set.spawnElements) {
        // Power is estimated for each member and then summed, while the other totals come from the
        // stats of all members together.
        totals.Power += PowerOf(member);
        all.AddCombatStat(GetCombatStats(member));
    }
    totals.Entertainment = ValueOf(all.combatStats, StatType::EntertainmentAttraction);
    totals.Prestige = ValueOf(all.combatStats, StatType::PrestigeAttraction);
    totals.Conscious = ValueOf(all.combatStats, StatType::ConsciousAttraction);
    // Mirrors the points in PieceStats::Of, where a secondary point counts half. The division is
    // in whole numbers, so 7 gives 3.
    for (const auto& [type, value] : all.combatStats)
        totals.GearScore += type == StatType::BaseAttraction || IsTrend(type) ? value : value / 2;
    return totals;
}

std::vector<std::string> FreeDecorations(const std::vector<EquippableSpawnElement>& lineUp, int biom) {
    const auto& inventory = Inventory::Instance();
    const auto booth = std::ranges::find(lineUp, TradingElementType::Booth, &SpawnElement::TradingElementType);
    const auto isTaken = [&](const std::string& type) {
        // A place is taken when any piece on the booth has the same slot. Without a booth nothing
        // is taken.
        return booth != lineUp.end() && std::ranges::any_of(booth->equipedSpawnElements, [&](const auto& piece) {
                   return inventory.GetSlotPosition(piece.TypeName) == inventory.GetSlotPosition(type);
               });
    };
    auto types = inventory.GetAllTypesByCategory("boothdecoration");
    std::erase_if(types, [&](const std::string& type) {
        // MinBiom has to equal the area: a decoration of area 2 is not offered for area 3. Only 0
        // lets all areas through.
        return isTaken(type) || (biom != 0 && GamedataHandler::GetItemStatTemplateData(type).MinBiom != biom);
    });
    return types;
}

}  // namespace tundrel
