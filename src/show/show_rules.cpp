#include "show/show_rules.h"

#include <algorithm>
#include <numeric>
#include <set>

#include "core/kvr_utils.h"
#include "data/feature_tables.h"
#include "engine/base/log.h"
#include "engine/base/numbers.h"
#include "engine/base/random.h"
#include "items/kinds/alpaca.h"

namespace tundrel::talent_show {

using engine::random::Range;
using engine::random::RangeInclusive;

namespace {

constexpr int LastCategory = 2 * TalentCount - 1;

bool AsksForCharm(const TalentShowCategory& turn) {
    return turn.AsksFor() >= Talent::Entertainment && turn.AsksFor() <= Talent::Prestige;
}

template <class Value>
Value TakeOne(std::vector<Value>& from) {
    const auto picked = from.begin() + Range(0, int(from.size()));
    const Value value = *picked;
    from.erase(picked);
    return value;
}

/// Each one performs in one category of a pair at most, and not twice in a row, as long as there are others.
class Rivals {
public:
    explicit Rivals(int count) : m_lockedList(std::size_t(count)) {}

    int RolledEnemyAlpaca(const TalentShowCategory& turn, int last) {
        std::vector<int> free, all(m_lockedList.size());
        std::iota(all.begin(), all.end(), 0);
        std::ranges::copy_if(all, std::back_inserter(free),
                             [&](int rival) { return !m_lockedList[std::size_t(rival)].contains(turn.AsksFor()); });
        if (free.empty()) {
            engine::log::Error("double assignment");
            free = all;
        }
        if (free.size() > 1) std::erase(free, last);
        const int* rival = engine::random::Pick(free);
        if (!rival) return 0;
        m_lockedList[std::size_t(*rival)].insert(turn.AsksFor());
        return *rival;
    }

private:
    std::vector<std::set<Talent>> m_lockedList;
};

}  // namespace

Talents TalentsOf(const Alpaca& alpaca) {
    const auto worn = alpaca.GetEquippedCombatStats();
    const auto charm = [&](StatType type) {
        const auto found = std::ranges::find(worn, type, &CombatStat::Key);
        return found == worn.end() ? CannotDoIt : found->Value;
    };
    const auto& skill = alpaca.SkillLevel();
    return {skill.SubProductionStat ? skill.Making(ResourceType::Wool) : CannotDoIt,
            charm(StatType::EntertainmentAttraction),
            charm(StatType::ConsciousAttraction),
            charm(StatType::PrestigeAttraction),
            skill.CombatLevel,
            CombatStatContainer::GetTradingPowerEstimateRounded(worn, alpaca.TradingPowerLevel()),
            int(alpaca.ItemRarity())};
}

bool TalentShowCategory::IsWonWith(int value) const {
    return value != CannotDoIt && (AsksForMore() ? value >= StatValue : value <= StatValue);
}

std::string TalentShowCategory::StatIcon() const {
    constexpr const char* Icons[] = {"skill-Wool",
                                     "stat-EntertainmentAttraction",
                                     "stat-ConsciousAttraction",
                                     "stat-PrestigeAttraction",
                                     "skill-Trading",
                                     "stat-TradingPowerSummary",
                                     "talent-Rarity"};
    return Icons[int(AsksFor())];
}

// --- What is asked

std::vector<TalentShowCategory> RollCategories() {
    std::vector<int> charms{2, 3, 4, 5, 6, 7}, others{0, 1, 8, 9, 10, 11, 12, LastCategory};
    std::vector<TalentShowCategory> turns;
    for (int left = RangeInclusive(1, 3); left > 0; --left) turns.push_back({.CategoryID = TakeOne(charms)});
    while (int(turns.size()) < CategoryCount) turns.push_back({.CategoryID = TakeOne(others)});
    KVRUtils::Shuffle(turns);
    return turns;
}

int RollOptimalWinningRate(const TalentRewardRateInfo& chances) {
    int wins = Range(0, CategoryCount);
    const int roll = RangeInclusive(1, 100);
    int below = 0, number = 0;
    for (const int chance : {chances.ChanceToZeroWins, chances.ChanceToOneWins, chances.ChanceToTwoWins,
                             chances.ChanceToThreeWins, chances.ChanceToFourWins, chances.ChanceToFiveWins}) {
        if (chance != 0 && below < roll) wins = number;
        below += chance;
        ++number;
    }
    return wins;
}

void ChooseRivalWins(std::vector<TalentShowCategory>& turns, const Team& team, int wins) {
    std::vector<TalentShowCategory*> possible;
    int chosen = 0;
    for (auto& turn : turns) {
        turn.ShouldWin = GetBestAlpacaByCategory(turn, team) < 0;
        turn.ShouldWin ? void(++chosen) : possible.push_back(&turn);
        if (chosen >= wins) return;
    }
    for (; chosen < wins && !possible.empty(); ++chosen) TakeOne(possible)->ShouldWin = true;
}

// --- What the rival shows

int GetBestAlpacaByCategory(const TalentShowCategory& turn, const Team& team) {
    int best = -1, bestValue = 0;
    for (int i = 0; i < int(team.size()); ++i) {
        const int value = turn.GetModeValue(team[std::size_t(i)]);
        if (value == CannotDoIt) continue;
        if (best >= 0 && (turn.AsksForMore() ? value <= bestValue : value >= bestValue)) continue;
        best = i;
        bestValue = value;
    }
    return best;
}

int GetPlayerAVGModeValue(const TalentShowCategory& turn, const Team& team) {
    int sum = 0, count = 0;
    for (const auto& member : team) {
        const int value = turn.GetModeValue(member);
        if (value == CannotDoIt) continue;
        sum += value;
        ++count;
    }
    return count == 0 ? 0 : sum / count;
}

int RollStatValue(const TalentShowCategory& turn, const Team& team, std::pair<int, int> usualCharm) {
    constexpr float Least = 0.04f, Most = 0.1f;
    const int best = GetBestAlpacaByCategory(turn, team);
    int ours = CannotDoIt;
    if (!turn.ShouldWin)
        ours = GetPlayerAVGModeValue(turn, team);
    else if (best >= 0)
        ours = turn.GetModeValue(team[std::size_t(best)]);
    if (!turn.ShouldWin && ours == 0) ours = CannotDoIt;
    if (AsksForCharm(turn) && ours == CannotDoIt) return std::max(1, Range(usualCharm.first, usualCharm.second));

    int shift = std::max(1, Range(engine::ToInt(Least * float(ours)), engine::ToInt(Most * float(ours))));
    const bool isSmall = turn.AsksFor() == Talent::Wool || turn.AsksFor() == Talent::Level;
    if (isSmall || (AsksForCharm(turn) && shift == 1)) shift = RangeInclusive(2, 5);
    const int value = turn.ShouldWin == turn.AsksForMore() ? ours + shift : ours - shift;
    if (turn.AsksForRarity()) return std::clamp(value, int(Rarity::common), int(Rarity::legendary));
    return isSmall ? std::clamp(value, 1, 100) : std::max(1, value);
}

// --- All of it

std::vector<TalentShowCategory> GenerateCategoryTable(const Team& team, int rivals, const TalentRewardRateInfo& chances,
                                                      std::pair<int, int> usualCharm, bool isLesson) {
    auto turns = RollCategories();
    const int wins = RollOptimalWinningRate(chances);
    if (isLesson) {
        turns = {{.CategoryID = 0}, {.CategoryID = 2}, {.CategoryID = 10}, {.CategoryID = 7}, {.CategoryID = 9}};
        for (const int lost : {1, 3}) turns[std::size_t(lost)].ShouldWin = true;
    } else {
        ChooseRivalWins(turns, team, wins);
    }
    const auto rolled = std::ranges::count(turns, true, &TalentShowCategory::ShouldWin);
    engine::log::Error("OptimalWinningRate " + std::to_string(wins) + " rolled " + std::to_string(rolled));
    Rivals herd(rivals);
    int last = -1;
    for (auto& turn : turns) {
        turn.EnemyAlpaca = last = herd.RolledEnemyAlpaca(turn, last);
        turn.StatValue = RollStatValue(turn, team, usualCharm);
    }
    return turns;
}

}  // namespace tundrel::talent_show
