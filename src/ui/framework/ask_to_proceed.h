#pragma once

#include <functional>

namespace tundrel {

/// Before diamonds are paid: is the player sure? The call runs at most once, and only if he is.
void AskToProceed(std::function<void()> proceed);

}  // namespace tundrel
