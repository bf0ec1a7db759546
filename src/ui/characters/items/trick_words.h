#pragma once

#include <string>

namespace tundrel {

/// What a trick does at the market, how strongly and for how long.
std::string TrickWords(const std::string& type);

}  // namespace tundrel
