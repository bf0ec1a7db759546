#pragma once

#include <string>
#include <vector>

#include "engine/base/math.h"

/// Things made of wool. A new one is a line in products.cpp; README.md lists what else it needs.
namespace tundrel {

const std::vector<std::string>& ProductsOf(const std::string& roomType);  ///< none of what is no workshop for wool
const std::vector<std::string>& AllProducts();
const std::vector<std::string>& WoolWorkshops();     ///< the rooms that make them
std::string WorkshopOf(const std::string& product);  ///< "" of all other things

/// How one sees that a helper has put it on: these parts of him change their colour, and their drawing where
/// assets/rigs/person.xml has a label like "Wool_Coat".
struct Worn {
    engine::Color icon;  ///< until its wool has another one
    std::vector<const char*> parts;
};
const Worn* WayToWear(const std::string& product);  ///< none of pillows and the like

}  // namespace tundrel
