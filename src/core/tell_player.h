#pragma once

#include <string>

namespace tundrel {

/// Why a tap did nothing: over everything else, with the sound of a no.
void TellPlayer(const std::string& words);
/// The same for what is no refusal.
void TellGladly(const std::string& words);

}  // namespace tundrel
