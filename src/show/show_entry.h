#pragma once

#include <vector>

#include "engine/base/shared.h"
#include "items/line_up.h"

namespace tundrel {

class Alpaca;

namespace talent_show {

/// Three strangers of this level: each has another rarity, look and name.
TradingSet RollRivals(uint level);
/// The next show is theirs, against three strangers who are as far as the first of them.
void Prepare(const std::vector<engine::Shared<Alpaca>>& team);

}  // namespace talent_show
}  // namespace tundrel
