#pragma once

#include <string>

#include "engine/ui/text.h"

namespace tundrel {

/// Writes what something costs: red when the player has too little, on a button that is switched off as well.
void ShowCost(engine::Text& text, const std::string& cost, bool isEnough);

/// As the purse writes it, "1 400"; what isn't a whole number stays as it is.
std::string InGroups(const std::string& number);

}  // namespace tundrel
