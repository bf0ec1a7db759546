#pragma once

#include <string>

/// May one enter? All that a view needs must be on this device first.
namespace tundrel {

/// A place on the world map that is no land.
enum class MapPlace : int { AuctionHouse, Hikes, BusRush, WorldShop, TalentShow };

std::string GetBundlebyId(int biomIndex);  ///< the scenery of a land's markets
bool HasAllAssetsLoaded(int biomindex);
bool HasTeam();  ///< somebody sells, or nobody knows yet that it takes somebody
bool HasAllAssetsLoadedUtils(int place);

/// Something is missing: it is fetched if that is possible, and the player is told. False if the disk is full.
bool FetchLand();
bool FetchPlaces(const std::string& tag);  ///< all of them; the message follows the download of this tag

}  // namespace tundrel
