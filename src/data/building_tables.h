#pragma once

#include <string>

#include "core/serializable_dictionary.h"
#include "data/enums.h"

namespace tundrel {

/// Price and build time of one room level.
struct BuildingInfoData {
    float BuildingTime = 0;
    int AlpacaCoinCost = 0, WoodCost = 0, MetalCost = 0;
    uint RequiredHQLevel = 0;
};
BOOST_DESCRIBE_STRUCT(BuildingInfoData, (), (BuildingTime, AlpacaCoinCost, WoodCost, MetalCost, RequiredHQLevel))

/// All levels of a room type, from 1 upward without gaps.
struct BuildingInfo {
    uint MaxLevel = 0;
    SerializableDictionary<uint, tundrel::BuildingInfoData> BuildingInfoData;
};
BOOST_DESCRIBE_STRUCT(BuildingInfo, (), (MaxLevel, BuildingInfoData))

struct BuildingInfoTable {
    SerializableDictionary<std::string, BuildingInfo> BuildingInfos;
};
BOOST_DESCRIBE_STRUCT(BuildingInfoTable, (), (BuildingInfos))

struct StableInfoData {
    int AlpacaSize = 0;
};
BOOST_DESCRIBE_STRUCT(StableInfoData, (), (AlpacaSize))

struct StableInfo {
    SerializableDictionary<uint, tundrel::StableInfoData> StableInfoData;
};
BOOST_DESCRIBE_STRUCT(StableInfo, (), (StableInfoData))

struct LivingRoomInfoData {
    int WorkerSize = 0;
};
BOOST_DESCRIBE_STRUCT(LivingRoomInfoData, (), (WorkerSize))

struct LivingRoomInfo {
    SerializableDictionary<uint, tundrel::LivingRoomInfoData> LivingRoomInfoData;
};
BOOST_DESCRIBE_STRUCT(LivingRoomInfo, (), (LivingRoomInfoData))

struct BoothTradingInfoData {
    int MaxCount = 0;
};
BOOST_DESCRIBE_STRUCT(BoothTradingInfoData, (), (MaxCount))

struct BoothTradingInfo {
    SerializableDictionary<uint, tundrel::BoothTradingInfoData> BoothTradingInfoData;
};
BOOST_DESCRIBE_STRUCT(BoothTradingInfo, (), (BoothTradingInfoData))

struct BoothItemInfoData {
    uint MaxItemBoothLevel = 0;
};
BOOST_DESCRIBE_STRUCT(BoothItemInfoData, (), (MaxItemBoothLevel))

struct BoothItemInfo {
    SerializableDictionary<uint, tundrel::BoothItemInfoData> BoothItemInfoData;
};
BOOST_DESCRIBE_STRUCT(BoothItemInfo, (), (BoothItemInfoData))

/// The tables of rooms.
struct BuildingTables {
    BuildingInfoTable buildingInfoTable, buildingInfoTableNew;
    StableInfo stableInfo;
    LivingRoomInfo livingRoomInfo;
    BoothTradingInfo boothTradingInfo;
    BoothItemInfo boothItemInfo;
};
BOOST_DESCRIBE_STRUCT(BuildingTables, (),
                      (buildingInfoTable, buildingInfoTableNew, stableInfo, livingRoomInfo, boothTradingInfo,
                       boothItemInfo))

}  // namespace tundrel
