#pragma once

#include <vector>

#include "core/serializable_dictionary.h"
#include "data/enums.h"

namespace tundrel {

/// How long a baby of this level takes to be bred and to grow up.
struct BreedingInfoData {
    float BreedingTime = 0, GrowUpTime = 0;
};
BOOST_DESCRIBE_STRUCT(BreedingInfoData, (), (BreedingTime, GrowUpTime))

struct BreedingInfoTable {
    SerializableDictionary<uint, tundrel::BreedingInfoData> BreedingInfoData;
};
BOOST_DESCRIBE_STRUCT(BreedingInfoTable, (), (BreedingInfoData))

/// What a pair of parents brings, in percent; 0 never comes. The order of the parents is free.
struct BreedingProbabilityInfoData {
    Rarity RarityA{}, RarityB{};
    float ToCommon = 0, ToUnCommon = 0, ToRare = 0, ToEpic = 0, ToLegendary = 0;
};
BOOST_DESCRIBE_STRUCT(BreedingProbabilityInfoData, (),
                      (RarityA, RarityB, ToCommon, ToUnCommon, ToRare, ToEpic, ToLegendary))

struct BreedingProbabilityInfoTable {
    SerializableDictionary<uint, std::vector<tundrel::BreedingProbabilityInfoData>> BreedingProbabilityInfoData;
};
BOOST_DESCRIBE_STRUCT(BreedingProbabilityInfoTable, (), (BreedingProbabilityInfoData))

/// The levels of babies from a breeding skill on.
struct BreedingLevelInfoData {
    int SkillLevel = 0, MinLevel = 0, MaxLevel = 0;
};
BOOST_DESCRIBE_STRUCT(BreedingLevelInfoData, (), (SkillLevel, MinLevel, MaxLevel))

struct BreedingLevelInfoDataTable {
    SerializableDictionary<uint, std::vector<tundrel::BreedingLevelInfoData>> BreedingLevelInfoData;
};
BOOST_DESCRIBE_STRUCT(BreedingLevelInfoDataTable, (), (BreedingLevelInfoData))

/// In minutes; the fraction is read as seconds.
struct AlpacaTrainingInfoData {
    float AlpacaTrainingTime = 0;
};
BOOST_DESCRIBE_STRUCT(AlpacaTrainingInfoData, (), (AlpacaTrainingTime))

struct AlpacaTrainingInfo {
    SerializableDictionary<uint, tundrel::AlpacaTrainingInfoData> AlpacaTrainingInfoData;
};
BOOST_DESCRIBE_STRUCT(AlpacaTrainingInfo, (), (AlpacaTrainingInfoData))

struct ShearingResultInfoData {
    int WoolAmount = 0, OddFleece = 0, CuriousFleece = 0, NoteworthyFleece = 0, OutstandingFleece = 0, UniqueFleece = 0;
};
BOOST_DESCRIBE_STRUCT(ShearingResultInfoData, (),
                      (WoolAmount, OddFleece, CuriousFleece, NoteworthyFleece, OutstandingFleece, UniqueFleece))

struct ShearingResultInfo {
    SerializableDictionary<uint, tundrel::ShearingResultInfoData> ShearingResultInfoData;
};
BOOST_DESCRIBE_STRUCT(ShearingResultInfo, (), (ShearingResultInfoData))

struct ShearingRoomContainerInfoData {
    uint Capacity = 0;
};
BOOST_DESCRIBE_STRUCT(ShearingRoomContainerInfoData, (), (Capacity))

struct ShearingRoomContainerInfo {
    SerializableDictionary<uint, tundrel::ShearingRoomContainerInfoData> ShearingRoomContainerInfoData;
};
BOOST_DESCRIBE_STRUCT(ShearingRoomContainerInfo, (), (ShearingRoomContainerInfoData))

/// The tables of breeding, training and shearing.
struct BreedingTables {
    BreedingInfoTable breedingInfoTable;
    BreedingProbabilityInfoTable breedingProbabilityInfoTable;
    BreedingLevelInfoDataTable breedingLevelInfoDataTable;
    AlpacaTrainingInfo alpacaTrainingInfo;
    ShearingResultInfo shearingResultInfoData;
    ShearingRoomContainerInfo shearingRoomContainerInfo;
};
BOOST_DESCRIBE_STRUCT(BreedingTables, (),
                      (breedingInfoTable, breedingProbabilityInfoTable, breedingLevelInfoDataTable, alpacaTrainingInfo,
                       shearingResultInfoData, shearingRoomContainerInfo))

}  // namespace tundrel
