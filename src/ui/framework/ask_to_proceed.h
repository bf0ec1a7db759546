#pragma once

#include <functional>
#include <string>

namespace tundrel {

/// Before something is paid: is the player sure? He reads what it is, such as "40 berries", and what it costs. The call
/// runs at most once, and only if he is.
void AskToProceed(const std::string& thing, int price, std::function<void()> proceed,
                  const std::string& currency = "PremiumCoin");

}  // namespace tundrel
