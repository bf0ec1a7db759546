#pragma once

#include <functional>
#include <string>

namespace tundrel {

/// The call runs at most once, and only if the player says "OK".
void AskPlayer(const std::string& question, std::function<void()> confirmed);

/// Before something is paid: is the player sure? He reads what it is, such as "40 berries", and what it costs.
void AskToProceed(const std::string& thing, int price, std::function<void()> proceed,
                  const std::string& currency = "PremiumCoin");

}  // namespace tundrel
