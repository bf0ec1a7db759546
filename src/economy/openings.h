#pragma once

#include <string>

#include "data/costs.h"

namespace tundrel {

/// What the office must have grown to, and the last market that must be won. Markets count from 0.
struct Opening {
    uint office = 1;
    BiomLevel market{0, -1};

    bool IsReached() const;
    bool WasReachedLast() const;  ///< its market is the newest that has been won
};

/// What players get to know by and by, and what opens it.
namespace opens {
inline constexpr Opening Recycling{.office = 2};
inline constexpr Opening BaseEditing{.office = 2};
inline constexpr Opening BaseSkinning{.office = 3};
inline constexpr Opening Kitchen{.market = {0, 0}};
inline constexpr Opening AuctionHouse{.market = {0, 1}};
inline constexpr Opening OnlineShop{.market = {0, 3}};
inline constexpr Opening Review{.market = {0, 4}};  // he may be asked what he thinks of the game
inline constexpr Opening Visitors{.market = {0, 5}};
inline constexpr Opening FarmActivities{.market = {0, 5}};
inline constexpr Opening DailyPresent{.market = {0, 5}};
inline constexpr Opening SpecialOffers{.market = {0, 6}};
inline constexpr Opening Gloves{.market = {0, 8}};
inline constexpr Opening Films{.market = {0, 9}};
inline constexpr Opening WorldShop{.market = {0, 10}};
inline constexpr Opening Hikes{.market = {1, 5}};
inline constexpr Opening Barbershop{.market = {1, 7}};
inline constexpr Opening AlpacaColors{.market = {1, 8}};
inline constexpr Opening FarmersLeague{.market = {1, 9}};
inline constexpr Opening TheatreShip{.market = {1, 14}};  // is on the map before its doors open
inline constexpr Opening TalentShow{.market = {2, 2}};
inline constexpr Opening AlpacaOutfits{.market = {2, 9}};
inline constexpr Opening BusRush{.market = {3, 2}};

Opening OfRoom(const std::string& roomType);  ///< most rooms wait for the office only
}  // namespace opens

/// Where the name of a market stands among the texts: "Missions/Names/1-9".
std::string NameKeyOf(BiomLevel market);

}  // namespace tundrel
