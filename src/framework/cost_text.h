#pragma once

#include <string>

#include "engine/ui/text.h"

namespace tundrel {

/// Writes what something costs: red when the player has too little, on a button that is switched off as well.
void ShowCost(engine::Text& text, const std::string& cost, bool isEnough);

/// "1 400", but "12.3k": for places without room for long numbers.
std::string ShortAmount(int amount);

}  // namespace tundrel
