#pragma once

#include <array>
#include <string>
#include <utility>
#include <vector>

namespace tundrel {

class Alpaca;
struct TalentRewardRateInfo;

/// The rules of the talent show. In each of its turns the jury asks for more or for less of something; the rival has
/// shown how much he has before the player sends one of his three.
namespace talent_show {

constexpr int CategoryCount = 5;  ///< turns of a show
constexpr int TeamSize = 3;

/// How much somebody has of what the juries ask for, in the order of the categories; -1 is nothing at all.
enum class Talent { Wool, Entertainment, Conscious, Prestige, Level, Power, Rarity };
constexpr int CannotDoIt = -1, TalentCount = 7;
using Talents = std::array<int, TalentCount>;
Talents TalentsOf(const Alpaca& alpaca);

/// A turn. Categories come in pairs: the even one asks for more of a talent, the odd one for less of it.
struct TalentShowCategory {
    int CategoryID = 0;
    int EnemyAlpaca = 0;         ///< which of the rivals performs
    int StatValue = CannotDoIt;  ///< what he shows
    bool ShouldWin = false;      ///< he is better than any of ours

    Talent AsksFor() const { return Talent(CategoryID / 2); }
    bool AsksForMore() const { return CategoryID % 2 == 0; }
    bool AsksForRarity() const { return AsksFor() == Talent::Rarity; }
    int GetModeValue(const Talents& somebody) const { return somebody.at(std::size_t(AsksFor())); }
    bool IsWonWith(int value) const;  ///< by the player; he also wins a draw
    std::string StatIcon() const;
};

using Team = std::vector<Talents>;

/// The turns of a new show. `usualCharm` is what an alpaca of the player's level may have of a charm; the upper end is
/// never drawn. The first show, a lesson, always asks for the same.
std::vector<TalentShowCategory> GenerateCategoryTable(const Team& team, int rivals, const TalentRewardRateInfo& chances,
                                                      std::pair<int, int> usualCharm, bool isLesson);

// --- Its parts

std::vector<TalentShowCategory> RollCategories();
int RollOptimalWinningRate(const TalentRewardRateInfo& chances);  ///< how many turns the rival is to win
/// Those in which nobody can do it, then any.
void ChooseRivalWins(std::vector<TalentShowCategory>& turns, const Team& team, int wins);
/// -1 when nobody can do it.
int GetBestAlpacaByCategory(const TalentShowCategory& turn, const Team& team);
int GetPlayerAVGModeValue(const TalentShowCategory& turn, const Team& team);  ///< of those who can; 0 without any
int RollStatValue(const TalentShowCategory& turn, const Team& team, std::pair<int, int> usualCharm);

}  // namespace talent_show
}  // namespace tundrel
