#pragma once

#include <string>

/// Pets for diamonds. There is one of each.
namespace tundrel::PetDeal {

constexpr int Happier = 2;  ///< so much happier is the farm with one, in percent

bool CanPay(int price);
/// Asks first; then it moves in. One that lives there already is shown instead, and costs nothing.
void AdoptOrShow(const std::string& type, int price);

}  // namespace tundrel::PetDeal
