#pragma once

#include <boost/describe/enum.hpp>
#include <functional>

#include "data/feature_tables.h"

namespace tundrel {

enum class BerryCurrency { Diamonds, Tickets };
BOOST_DESCRIBE_ENUM(BerryCurrency, Diamonds, Tickets)

/// Power berries for auction tickets or diamonds: in the shop, and at the stall on the map of the world.
struct BerryDeal {
    int selector = 0;  ///< the size: 0 to 2
    BerryCurrency currency = BerryCurrency::Diamonds;

    const BonbonPricingInfoData& Row() const;
    int Price() const;
    bool IsAffordable() const;
    /// Who pays with diamonds is asked first. `bought` runs when the berries are his; false when there is too little.
    bool Buy(std::function<void()> bought) const;
    int Pieces() const;  ///< so many fly home

private:
    bool Pay() const;
};

}  // namespace tundrel
