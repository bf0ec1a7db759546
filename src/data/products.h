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

/// How one sees that a helper has put it on: on these parts of him.
struct Worn {
    engine::Color icon;  ///< its colour, until its wool has another one
    std::vector<const char*> parts;
    bool isDrawn = true;  ///< as "Wool_Coat" in assets/rigs/person.xml; gloves only colour the hands
};
const Worn* WayToWear(const std::string& product);  ///< none of pillows and the like

}  // namespace tundrel
