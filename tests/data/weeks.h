#pragma once

#include <array>
#include <string>
#include <utility>
#include <vector>

#include "trading/expected_team.h"

namespace tundrel {

/// When somebody plays: minutes since midnight, and for how long.
struct Habit {
    std::string name;
    std::vector<std::pair<double, double>> sessions;
};

struct MatchOfDay {
    std::pair<int, int> place;  // from 1
    bool isBoss = false, hasTools = false;
    int tries = 0;     // at this market, with this one
    double power = 0;  // of his team against the rival's, as both see it before
    MatchStory story;
};

/// The evening of a day on the farm.
struct FarmDay {
    int day = 0, level = 0, office = 0, chapter = 0, herd = 0, trader = 0, product = 0;  // the best ones
    std::pair<int, int> next;                                                            // market, from 1
    int won = 0, lost = 0;                                                               // matches of today
    int replays = 0, replaysWon = 0;
    std::vector<MatchOfDay> matches;
    std::array<int, 4> held{};  // coins, food, wood, metal
    std::array<bool, 4> isFull{};
    int diamonds = 0, tickets = 0, wool = 0, yarn = 0;
    double marketsInStore = 0;                       // that a full store of food pays for
    double marketsReady = 0;                         // that he can go to as soon as he comes
    double played = 0, idle = 0;                     // minutes; idle while there was nothing to start or to play
    double busyFor = 0;                              // minutes until then
    std::vector<std::string> news, missing;          // what was new, and what he missed most often
    std::vector<std::vector<std::string>> sittings;  // what he met for the first time in each
};

/// Somebody who knows the game does on a new farm what the tasks ask. He trades as long as food and strength allow,
/// keeps both builders busy, knits, breeds, teaches, hires, hikes, buys, makes pieces for his booth, and goes to shows
/// and bus rushes; he pays nothing and sees no film. An alpaca is in one place at a time, and lessons take time to
/// read. Matches are played with the team that he has by then. Wants a Game that is new.
std::vector<FarmDay> PlayForWeeks(const Habit& habit, int days);

}  // namespace tundrel
