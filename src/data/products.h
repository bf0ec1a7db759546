#pragma once

#include <string>
#include <vector>

/// Things made of wool. A new one is a word in products.cpp; README.md lists what else it needs.
namespace tundrel {

const std::vector<std::string>& ProductsOf(const std::string& roomType);  ///< none of what is no workshop for wool
const std::vector<std::string>& AllProducts();
const std::vector<std::string>& WoolWorkshops();     ///< the rooms that make them
std::string WorkshopOf(const std::string& product);  ///< "" of all other things

}  // namespace tundrel
