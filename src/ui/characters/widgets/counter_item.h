#pragma once

#include <string>

#include "engine/base/shared.h"

namespace tundrel {

class Item;

/// Things that are only counted, such as "Auction Tickets": one item, whose level is the amount. Made when there is
/// none.
engine::Shared<Item> CounterItem(const std::string& type);
int CounterAmount(const std::string& type);
void ChangeCounter(const std::string& type, int by);

}  // namespace tundrel
