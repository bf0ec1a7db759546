#pragma once

#include <array>
#include <map>
#include <string>
#include <vector>

namespace tundrel {

/// What a player's days on the farm bring, as far as numbers decide.
struct FarmDiary {
    struct Headquarters {
        double days = 0;  // since the game began
        int playerLevel = 0, marketsWon = 0;
        std::string heldUpBy;  // the last thing that was missing
    };
    std::map<int, Headquarters> reached;  // by level
    struct Chapter {
        double days = 0;
        int playerLevel = 0;
        std::array<int, 4> purse{};           // coins, food, wood, metal
        std::vector<std::string> doneBefore;  // tasks that were done when they appeared
    };
    std::map<int, Chapter> chapters;      // by the day on which they begin; the one after the last has no tasks
    std::vector<std::string> openTasks;   // on the last day
    double longestWait = 0;               // minutes in the first twenty
    std::vector<std::string> tooDear;     // prices that the storage could not hold
    std::vector<std::string> stillAsked;  // by the next headquarters, on the last day
};

/// A sensible player plays a new farm, three sessions a day. He empties the rooms, goes to the next market while food
/// and strength allow, keeps both builders busy with the cheapest thing that the next headquarters ask for, and spends
/// his wool on socks and on what his tasks ask for. He goes on until every chapter is done, or the days are over.
/// Diamonds, adverts and gifts he leaves alone. Wants a Game that is new.
FarmDiary PlayTheFarm(int days);

}  // namespace tundrel
