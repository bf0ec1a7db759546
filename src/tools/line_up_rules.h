#pragma once

#include <algorithm>
#include <array>
#include <string>
#include <vector>

#include "items/line_up.h"

/// What a designer may give a rival: each piece has a gear score, and from it points for its stats.
namespace tundrel {

constexpr uint MAX_ITEM_LEVEL = 150;

/// A value that is changed in steps.
struct Adjustable {
    int Value = 0;
    int MaxPoints = 0;  ///< that may still be added; below 0 when there are too many already
    int MinValue = 0;   ///< what falls below it is gone
    bool IsFull = false;
    bool IsFree = true;  ///< else its type says how much there is

    int After(int direction, int pick) const;  ///< the value when minus (-1) or plus (+1) was pressed
};

/// The stats of a ware, a decoration or an alpaca, and the points for them.
struct PieceStats {
    static constexpr std::array Types{StatType::BaseAttraction,          StatType::EntertainmentAttraction,
                                      StatType::ConsciousAttraction,     StatType::PrestigeAttraction,
                                      StatType::AttractionSpeed,         StatType::CriticalAttractionChance,
                                      StatType::CriticalAttractionBonus, StatType::AttractionBonus};
    struct Points {
        int Given = 0, Most = 0;
        bool AreGone() const { return Given >= Most; }
        int Left() const { return Most - Given; }
    };

    std::array<Adjustable, Types.size()> Stats;  ///< in the order of the types
    int GearScore = 0;
    Points Primary, Secondary;

    static PieceStats Of(const SpawnElement& piece);  ///< as the match plays it
    bool IsLocked() const { return std::ranges::none_of(Stats, &Adjustable::IsFree); }
    static const char* ShortType(StatType type);
};

/// Brings a piece in line with what its type fixes. Only what the designer changes is brought in line: a rival that was
/// only looked at stays as he was.
void Settle(SpawnElement& piece);
void SetStat(SpawnElement& piece, StatType type, int value);

/// The booth of the rival, and each worker with the attraction of his skill. A match plays the same before and after.
void Complete(std::vector<EquippableSpawnElement>& lineUp);
Adjustable SkillOf(const EquippableSpawnElement& member);
void ChangeSkill(EquippableSpawnElement& member, int combatLevel);  ///< a worker's attraction follows by Complete
uint NextLevel(uint level, int direction);

struct LineUpTotals {
    int Power = 0, GearScore = 0, Entertainment = 0, Prestige = 0, Conscious = 0;
};
LineUpTotals TotalsOf(const TradingSet& set);
int PowerOf(const EquippableSpawnElement& member);

/// The decorations that the booth has a place for; of one area, or with 0 of all.
std::vector<std::string> FreeDecorations(const std::vector<EquippableSpawnElement>& lineUp, int biom);

}  // namespace tundrel
