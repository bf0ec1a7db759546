#include "engine/services/services.h"
#include "online/rules.h"

namespace tundrel {

/// A game that plays alone has a far side of its own.
static const bool s_isGiven = [] {
    engine::Services::RulesOfTheGame = [] { return FarSide{.rivals = 24}.Rules(); };
    return true;
}();

}  // namespace tundrel
