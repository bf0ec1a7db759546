#pragma once

#include <string>

#include "engine/base/shared.h"

namespace tundrel {

class Building;

/// What the rooms of a type have made since the player was there, and the fullest one. Only where none is finished it
/// is one that isn't.
struct WaitingGoods {
    int amount = 0, capacity = 0;
    engine::Shared<Building> room;

    static WaitingGoods In(const std::string& type);
};

}  // namespace tundrel
