#pragma once

#include "data/enums.h"
#include "engine/base/shared.h"

namespace tundrel {

class Alpaca;
class Item;

// What the player owns already and could take along instead; none where nothing is better.

engine::Shared<Alpaca> WhoMayRest();      ///< the weakest of the team; nobody while there is a free place
engine::Shared<Alpaca> StrongerAtHome();  ///< the strongest who would make it stronger

/// An alpaca or a piece for the booth that such guests like better than what it replaces, and that is hardly weaker.
engine::Shared<Item> BetterLiked(CustomerTrend trend);

}  // namespace tundrel
