/*
 * Holds what the slots inside rooms give at each step and what those steps cost. The values lie in
 * SubUpgradeInfo: a number leads to one record with a field for each kind of room, and that field
 * holds a list of slots. The costs lie apart in SubgradeCostRoomInfo, by a text and then a number,
 * so reading a step in full takes both tables.
 */
#pragma once

#include <string>
#include <vector>

#include "core/serializable_dictionary.h"
#include "data/enums.h"

namespace tundrel {

/// One slot of a room at one step. The value stands in whichever of the three forms the slot uses.
struct SubUpgradeModul {
    ResourceType CostType{};
    int RequiredRoomLevel = 0;
    // Nothing in the record tells which form is in use, so the reader has to know it from the
    // slot. The other two stay empty or 0, and a 0 that is meant looks the same as one never set.
    std::string ValueInfoS;
    int ValueInfoInt = 0;
    float ValueInfoFF = 0;
};
BOOST_DESCRIBE_STRUCT(SubUpgradeModul, (), (CostType, RequiredRoomLevel, ValueInfoS, ValueInfoInt, ValueInfoFF))

struct SubStorageInfo {
    // The entries carry no slot number; their place in the list is what tells them apart, so
    // reordering them changes which slot gets what.
    std::vector<SubUpgradeModul> InfoData;
};
BOOST_DESCRIBE_STRUCT(SubStorageInfo, (), (InfoData))

struct SubProductRoomInfo {
    // Shaped like SubStorageInfo but a type of its own: neither converts to the other, so shared
    // code has to take the InfoData list or be a template.
    std::vector<SubUpgradeModul> InfoData;
};
BOOST_DESCRIBE_STRUCT(SubProductRoomInfo, (), (InfoData))

struct SubRessourceRoomInfo {
    std::vector<SubUpgradeModul> InfoData;
};
BOOST_DESCRIBE_STRUCT(SubRessourceRoomInfo, (), (InfoData))

struct SubResidentRoomInfo {
    std::vector<SubUpgradeModul> InfoData;
};
BOOST_DESCRIBE_STRUCT(SubResidentRoomInfo, (), (InfoData))

struct SubShearingRoomInfo {
    std::vector<SubUpgradeModul> InfoData;
};
BOOST_DESCRIBE_STRUCT(SubShearingRoomInfo, (), (InfoData))

struct SubTrainingRoomInfo {
    std::vector<SubUpgradeModul> InfoData;
};
BOOST_DESCRIBE_STRUCT(SubTrainingRoomInfo, (), (InfoData))

struct SubBreedingRoomInfo {
    std::vector<SubUpgradeModul> InfoData;
};
BOOST_DESCRIBE_STRUCT(SubBreedingRoomInfo, (), (InfoData))

struct SubDecoRoomInfo {
    std::vector<SubUpgradeModul> InfoData;
};
BOOST_DESCRIBE_STRUCT(SubDecoRoomInfo, (), (InfoData))

struct SubResearchRoomInfo {
    std::vector<SubUpgradeModul> InfoData;
};
BOOST_DESCRIBE_STRUCT(SubResearchRoomInfo, (), (InfoData))

struct SubSpindleRoomInfo {
    std::vector<SubUpgradeModul> InfoData;
};
BOOST_DESCRIBE_STRUCT(SubSpindleRoomInfo, (), (InfoData))

/// One step of every slot of every kind of room.
struct SubUpgradeInfoData {
    SubStorageInfo StorageData;
    // The room type in products.cpp is spelled Stitchery, so this field's name can't be made by
    // adding Data to it.
    SubProductRoomInfo KnitteryData, SticheryData, TailorData;
    SubRessourceRoomInfo OnlineshopData, KitchenData, LumbermillData, MetalroomData;
    SubResidentRoomInfo StableData, LivingData;
    SubShearingRoomInfo ShearingData;
    SubTrainingRoomInfo TradeTrainingData, WoolTrainingData;
    SubBreedingRoomInfo BreedingData;
    SubDecoRoomInfo DecoData;
    SubResearchRoomInfo ResearchData;
    SubSpindleRoomInfo SpindleData;
};
BOOST_DESCRIBE_STRUCT(SubUpgradeInfoData, (),
                      (StorageData, KnitteryData, SticheryData, TailorData, OnlineshopData, KitchenData, LumbermillData,
                       MetalroomData, StableData, LivingData, ShearingData, TradeTrainingData, WoolTrainingData,
                       BreedingData, DecoData, ResearchData, SpindleData))

struct SubUpgradeInfo {
    // One key covers all kinds of rooms at once; a new kind needs a field in SubUpgradeInfoData
    // and its name in the description there.
    SerializableDictionary<uint, tundrel::SubUpgradeInfoData> SubUpgradeInfoData;
};
BOOST_DESCRIBE_STRUCT(SubUpgradeInfo, (), (SubUpgradeInfoData))

/// The price of a slot's step at one room level, in each currency.
struct SubgradeCost {
    int GoldCost = 0, WoodCost = 0, MetalCost = 0, WoolCost = 0;
};
BOOST_DESCRIBE_STRUCT(SubgradeCost, (), (GoldCost, WoodCost, MetalCost, WoolCost))

struct SubgradeCostRoomInfoData {
    SerializableDictionary<uint, tundrel::SubgradeCost> SubgradeCost;
};
BOOST_DESCRIBE_STRUCT(SubgradeCostRoomInfoData, (), (SubgradeCost))

struct SubgradeCostRoomInfo {
    // The outer key is a text, the inner one the number that picks the SubgradeCost.
    SerializableDictionary<std::string, tundrel::SubgradeCostRoomInfoData> SubgradeCostRoomInfoData;
};
BOOST_DESCRIBE_STRUCT(SubgradeCostRoomInfo, (), (SubgradeCostRoomInfoData))

/// The tables of what is improved inside a room, slot by slot.
struct SlotTables {
    tundrel::SubUpgradeInfo SubUpgradeInfo;
    tundrel::SubgradeCostRoomInfo SubgradeCostRoomInfo;
};
BOOST_DESCRIBE_STRUCT(SlotTables, (), (SubUpgradeInfo, SubgradeCostRoomInfo))

}  // namespace tundrel
