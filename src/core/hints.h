#pragma once

#include <string>

namespace tundrel {

struct BaseUpgradeRequirement;

/// What hints can show. Messages ask for them by these numbers.
enum class HintType : int {
    EquipBetterDeco,
    NothingHappensShowNextQuest,
    StoryDialog,
    EquipBetterAlpaca,
    EquipBetterProduct,
    GoToMissionQuest,
    GoToUpgradeQuest,
    GoToSpecificRoomQuest,
    GoToBuildQuest,
    GoToHikeQuest,
    GoToAuctionSellQuest,
    GoToOwnQuest,
    GoToBuildOpimumStair,
    GoToRearrageFarm,
    GoToEndlessQuest,
    GoToFreeRessource,
    GoToReplaceBetterSocksQuest,
    GoToLootbox,
    AlpacaColorAvailableHint,
    GoToIncreaseAlpacaAmount,
    GoToWorldShop,
    GoToTalentQuest,
    DisplayAlpacaBerry,
    GoToRecyle,
    RecyleLowestProduct,
    GoToDecoRecyle
};

// Who asks is led there by quests/hints/, unless a lesson runs. Only on the farm: elsewhere nothing happens.
bool CanShowWay();
bool IsHintRunning();
void ShowWay(HintType hint);
/// He has asked for it: without a word, however often he was told, and to this thing, if it is one of several.
void ShowWayAtOnce(HintType hint, const std::string& type = "", unsigned item = 0);
void ShowWayTo(const BaseUpgradeRequirement& requirement);  ///< of the next office
void ShowWayToBuild(const std::string& room);
void SetRoomWithoutPlace(const std::string& room);  ///< GoToRearrageFarm looks for one

}  // namespace tundrel
