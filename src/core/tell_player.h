#pragma once

#include <string>

namespace tundrel {

/// A short answer to a tap, over everything else.
void TellPlayer(const std::string& words);

}  // namespace tundrel
