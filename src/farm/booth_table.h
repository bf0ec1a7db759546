#pragma once

#include <vector>

#include "data/enums.h"
#include "engine/base/shared.h"

namespace tundrel {

class Alpaca;
class Booth;
class Worker;

/// A booth with those who stand at it.
struct BoothTable {
    engine::Shared<Booth> Booth_;
    std::vector<engine::Shared<Alpaca>> Alpacas;
    std::vector<engine::Shared<Worker>> Worker_;
    tundrel::InventoryOwner InventoryOwner{};

    static engine::Shared<BoothTable> OfPlayer();  ///< with the booth only if there is one
};

}  // namespace tundrel
