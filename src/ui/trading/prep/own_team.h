#pragma once

#include <functional>

namespace tundrel {

class TradingSequence;

/// The team that stands at the booth becomes that of the match.
void SetPlayerTeam(TradingSequence& mission);

/// Sets off at once, or after a question while there is a free place at the booth.
void SetOff(std::function<void()> begin);

}  // namespace tundrel
