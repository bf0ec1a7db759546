#pragma once

#include "engine/base/shared.h"

namespace tundrel {

class DecorationItem;

/// What the packs on offer hold. They are handed out by InAppPurchasingStore.
namespace offer_packs {

struct StarterPack {
    static constexpr const char *Product = "com.quillmere.tundrel.starterpackage02",
                                *OldProduct = "com.quillmere.tundrel.starterpackage";  ///< its name in older games
    static constexpr int DiamondCount = 1500, TicketCount = 500;
};
struct BerryPack {
    static constexpr const char* Product = "com.quillmere.tundrel.berrybasket";
    static constexpr int DiamondCount = 400, TicketCount = 200, BerryCount = 150;
};
struct BigPack {
    static constexpr const char* Product = "com.quillmere.tundrel.bigpack";
    static constexpr int DiamondCount = 2000, KeyCount = 6, PigmentCount = 200;
    static int PatchesCount();            ///< enough for 45 improvements of an outfit at the player's level
    static int RoundedPatches(int cost);  ///< for 45 of this cost
};
struct AlpacaLove {
    static constexpr const char* Product = "com.quillmere.tundrel.alpacalove";
    static constexpr int DiamondCount = 60000, TicketCount = 10000;
};

/// A booth with the strength of one type and the looks of another.
struct GoldenBooth {
    static constexpr const char* Product = "com.quillmere.tundrel.goldenboothpackage";
    static engine::Shared<DecorationItem> Preview();                    ///< belongs to nobody
    static int PowerGain(const engine::Shared<DecorationItem>& booth);  ///< against the player's own; never below 0
};

}  // namespace offer_packs

}  // namespace tundrel
