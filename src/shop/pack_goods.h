#pragma once

#include <string>

/// What packs are made of. Each is given at once; pictures of it fly to its counter.
namespace tundrel::pack_goods {

void GiveDiamonds(int amount, int pieces = 8);
void GiveCounted(const std::string& type, int amount, int pieces = 8);  ///< tickets, keys, fabric, pigments
void GiveStack(const std::string& type, int amount, int pieces = 8);    ///< berries, golden megaphones

}  // namespace tundrel::pack_goods
