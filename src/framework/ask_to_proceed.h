#pragma once

#include <functional>
#include <string>
#include <utility>
#include <vector>

#include "items/interfaces.h"

namespace tundrel {

/// The call runs at most once, and only if the player says "OK".
void AskPlayer(const std::string& question, std::function<void()> confirmed);

/// Before something is paid: is the player sure? He reads what it is, such as "40 berries", and what it costs.
void AskToProceed(const std::string& thing, int price, std::function<void()> proceed,
                  const std::string& currency = "PremiumCoin");

/// Before a reward is taken: when the storage room can't hold all of it, he may still wait. Who is taught isn't asked.
using Supplies = std::vector<std::pair<std::string, int>>;
void AskIfTooMuch(const Supplies& reward, std::function<void()> take);
void AskIfTooMuch(const ILootboxable::Result& inEachBox, int boxes, std::function<void()> open);

}  // namespace tundrel
