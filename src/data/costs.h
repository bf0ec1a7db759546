#pragma once

#include <boost/describe.hpp>
#include <string>

#include "data/enums.h"

namespace tundrel {

/// What something costs, and how long it takes.
struct CostModul {
    int GemCost = 0, AlpacaCoinCost = 0, FoodCost = 0, WoodCost = 0, MetalCost = 0, WoolCost = 0;
    float BuildingTime = 0;

    CostModul() = default;
    CostModul(int coins, int food, int wood, int metal, int wool, float time)
        : AlpacaCoinCost(coins), FoodCost(food), WoodCost(wood), MetalCost(metal), WoolCost(wool), BuildingTime(time) {}

    bool operator==(const CostModul&) const = default;
    BOOST_DESCRIBE_CLASS(CostModul, (),
                         (GemCost, AlpacaCoinCost, FoodCost, WoodCost, MetalCost, WoolCost, BuildingTime), (), ())
};

/// A mission of the story: biome and mission count from 0.
struct BiomLevel {
    int Biom = 0, Level = 0;

    bool operator==(const BiomLevel&) const = default;
};
BOOST_DESCRIBE_STRUCT(BiomLevel, (), (Biom, Level))

/// A farm skin of a category, as styles are stored.
struct StyleSave {
    std::string Category, Type;

    bool operator==(const StyleSave&) const = default;
};
BOOST_DESCRIBE_STRUCT(StyleSave, (), (Category, Type))

}  // namespace tundrel
