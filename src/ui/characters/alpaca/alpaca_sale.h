#pragma once

#include <functional>

#include "engine/base/shared.h"
#include "engine/scene/object.h"

namespace tundrel {

class Alpaca;

/// For tickets an alpaca finds a new home.
namespace alpaca_sale {

bool IsForSale(const Alpaca& alpaca);
int TicketsFor(const Alpaca& alpaca);
/// Asks whether the player is sure; `sold` runs when the tickets are his and the alpaca has left. They fly to the
/// counter, or into his bag.
void Ask(const engine::Shared<Alpaca>& alpaca, std::function<void()> sold, engine::Ref<engine::Object> counter = {});

}  // namespace alpaca_sale
}  // namespace tundrel
