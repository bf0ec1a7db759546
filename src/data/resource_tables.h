/*
 * Holds the records of capacities, production, diamond prices and farm skins, gathered in
 * ResourceTables. Most are plain data in dictionaries, some of them nested; RessourceInfoData also
 * works out a room's production from its own row. BOOST_DESCRIBE_STRUCT publishes the fields by
 * name, so its lists have to grow with the structs.
 */
#pragma once

#include <string>

#include "core/serializable_dictionary.h"
#include "data/enums.h"

namespace tundrel {

struct RessourceInfoData {
    int GoldCapacity = 0, FoodCapacity = 0, WoodCapacity = 0, MetalCapacity = 0, BaseProductionPerHalfMin = 0;
    float DynamicMultiplier = 0;

    /// What a room makes whose workers have so many points.
    float PerSecond(float points) const {
        // Both parts are given per half minute, hence the 30. A base of 60, a multiplier of 1.5
        // and 20 points make 2 + 1 = 3 per second. The cast keeps fractions: a base of 45 gives
        // 1.5, where whole numbers would give 1. A row of zeros makes nothing.
        return float(BaseProductionPerHalfMin) / 30 + DynamicMultiplier * points / 30;
    }
};
BOOST_DESCRIBE_STRUCT(RessourceInfoData, (),
                      (GoldCapacity, FoodCapacity, WoodCapacity, MetalCapacity, BaseProductionPerHalfMin,
                       DynamicMultiplier))

struct RessourceInfo {
    // The inner key is the level, below the type in RessourceInfoTable. GetResourceData goes
    // through both, and a miss at either one ends in zeros.
    SerializableDictionary<uint, tundrel::RessourceInfoData> RessourceInfoData;
};
BOOST_DESCRIBE_STRUCT(RessourceInfo, (), (RessourceInfoData))

struct RessourceInfoTable {
    SerializableDictionary<std::string, tundrel::RessourceInfo> RessourceInfo;
};
BOOST_DESCRIBE_STRUCT(RessourceInfoTable, (), (RessourceInfo))

/// The rarities of alpacas and decorations that are made up for a headquarters level.
struct GeneratingInfoData {
    // The braces start all four at the value 0 instead of leaving them undefined.
    Rarity AlpacaMin{}, AlpacaMax{}, DecorationMin{}, DecorationMax{};
};
BOOST_DESCRIBE_STRUCT(GeneratingInfoData, (), (AlpacaMin, AlpacaMax, DecorationMin, DecorationMax))

struct GeneratingInfoDataTable {
    SerializableDictionary<uint, tundrel::GeneratingInfoData> GeneratingInfoData;
};
BOOST_DESCRIBE_STRUCT(GeneratingInfoDataTable, (), (GeneratingInfoData))

/// What a diamond is worth in minutes and resources, and the fixed prices in diamonds.
struct PremiumTransferData {
    // The rates are floats and can hold fractions; the fixed prices below are whole diamonds.
    float MinDiamond = 0, GoldDiamond = 0, FoodDiamond = 0, WoodDiamond = 0, MetalDiamond = 0, BuildingTimeDiamond = 0;
    int Pets = 0, GoldenKeys = 0, GoldenMegaphones = 0, PigmentSmall = 0, PigmentBig = 0, TicketFill = 0,
        AuctionHouseAlpacaPriceUncommon = 0, AuctionHouseAlpacaPriceRare = 0, AuctionHouseAlpacaPriceEpic = 0,
        AuctionHouseAlpacaPriceLegendary = 0, AuctionHouseAlpacaPriceHero = 0, ShearingFullFill = 0, Training = 0,
        GrowUp = 0;
};
BOOST_DESCRIBE_STRUCT(PremiumTransferData, (),
                      (MinDiamond, GoldDiamond, FoodDiamond, WoodDiamond, MetalDiamond, BuildingTimeDiamond, Pets,
                       GoldenKeys, GoldenMegaphones, PigmentSmall, PigmentBig, TicketFill,
                       AuctionHouseAlpacaPriceUncommon, AuctionHouseAlpacaPriceRare, AuctionHouseAlpacaPriceEpic,
                       AuctionHouseAlpacaPriceLegendary, AuctionHouseAlpacaPriceHero, ShearingFullFill, Training,
                       GrowUp))

struct PremiumInfoTable {
    SerializableDictionary<uint, tundrel::PremiumTransferData> PremiumTransferData;
};
BOOST_DESCRIBE_STRUCT(PremiumInfoTable, (), (PremiumTransferData))

/// The price of a farm skin.
struct StyleInfoData {
    // SkinName is what a price is searched by, so within one category it should occur once: a
    // second row of that name is never reached by the search.
    std::string Category, SkinName;
    int DiamondCost = 0, VoucherCost = 0;
};
BOOST_DESCRIBE_STRUCT(StyleInfoData, (), (Category, SkinName, DiamondCost, VoucherCost))

struct StyleInfoDataTable {
    SerializableDictionary<std::string, tundrel::StyleInfoData> StyleInfoData;
};
BOOST_DESCRIBE_STRUCT(StyleInfoDataTable, (), (StyleInfoData))

struct SkinningInfoDataTable {
    // The outer key is the category of the skin; the table below it holds the skins of that
    // category.
    SerializableDictionary<std::string, tundrel::StyleInfoDataTable> StyleInfoDataTable;
};
BOOST_DESCRIBE_STRUCT(SkinningInfoDataTable, (), (StyleInfoDataTable))

/// The tables of capacities, production, diamonds and skins.
struct ResourceTables {
    RessourceInfoTable ressourceInfoTable;
    PremiumInfoTable premiumInfoTable;
    tundrel::GeneratingInfoDataTable GeneratingInfoDataTable;
    tundrel::SkinningInfoDataTable SkinningInfoDataTable;
};
BOOST_DESCRIBE_STRUCT(ResourceTables, (),
                      (ressourceInfoTable, premiumInfoTable, GeneratingInfoDataTable, SkinningInfoDataTable))

}  // namespace tundrel
