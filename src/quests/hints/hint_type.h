#pragma once

namespace tundrel {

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

}  // namespace tundrel
