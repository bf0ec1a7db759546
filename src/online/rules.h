#pragma once

#include "engine/services/data_rules.h"

/// Everything that players keep on the far side, and what each of them may do there. The table is rules.cpp.
namespace tundrel {

struct FarSide {
    /// It begins the league's periods by itself. Without it the players' games do, by turns.
    bool rotatesLeague = true;
    /// It counts who is in a bracket. Else the count follows from the list by itself.
    bool countsLeague = true;
    /// So many farmers of its own compete in every bracket, for who plays alone.
    int rivals = 0;
    /// After so many days an account that was marked for deletion goes, with all that lies under its player's id.
    static constexpr int DaysToDeletion = 30;
    /// Of a farm's name, in bytes. Those who write a longer one cut it.
    static constexpr int LongestName = 256;

    engine::DataRules Rules() const;
};

/// The league is played in groups by turns, so that the last one can still be read when the next one runs.
struct League {
    static constexpr const char* Info = "FarmersLeague/Info";
    static constexpr int PlayersPerBracket = 50;
    static std::string NextGroup(const std::string& group);  ///< A, B, C, A
    /// So many matches can be won by now in a period that ends then. Who was offline tells of all of them at once.
    static int MostMatches(std::int64_t now, std::int64_t end);
};

}  // namespace tundrel
