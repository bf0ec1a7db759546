#pragma once

#include "engine/base/shared.h"

namespace tundrel {

class Character;

// Somebody small, who is about to outgrow the basket
engine::Shared<Character> Baby();  ///< none when everybody is grown
bool HasNoBaby();
void LetBabyGrow();  ///< at once; a tap on the bubble is still to come

}  // namespace tundrel
