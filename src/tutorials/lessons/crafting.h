#pragma once

#include "engine/base/shared.h"

/// What it takes for the first socks, and who wears them. More than one lesson makes some.
namespace tundrel {

class Character;

engine::Shared<Character> Helper();  ///< at the gate, and later in the booth
void WelcomeHelper();                ///< she has to be the player's before she can put something on
void GiveRecipeAndWool(int levels);  ///< what so many levels take, not more
constexpr float WoolLands = 1.1f;    ///< seconds after it was collected: darkness waits until it has flown home

}  // namespace tundrel
