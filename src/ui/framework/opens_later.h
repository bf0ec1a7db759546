#pragma once

#include "core/event_name.h"

namespace tundrel {

/// For buttons that lead to a panel: raised for one that the game doesn't have yet, nothing would happen. Then this tells
/// the player that it opens later, and says true.
bool OpensLater(EventName opensPanel);

}  // namespace tundrel
