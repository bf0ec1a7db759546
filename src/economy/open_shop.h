#pragma once

#include <string>
#include <vector>

#include "data/shop_layer.h"

namespace tundrel {

/// Opens the diamond shop on these shelves. The source is where the player came from, such as "Shop Button".
void OpenPremiumShop(std::vector<ShopLayer> layers, const std::string& source);

}  // namespace tundrel
