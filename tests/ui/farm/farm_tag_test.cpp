#include "core/event_bus.h"
#include "economy/gamedata_handler.h"
#include "engine/scene/world.h"
#include "engine/ui/image.h"
#include "engine/ui/on_screen.h"
#include "engine/ui/text.h"
#include "farm/characters/base_happiness_manager.h"
#include "game/game_data_manager.h"
#include "items/kinds/building.h"
#include "support/new_farm.h"

namespace tundrel {

struct FarmTag : NewFarm {};

TEST_F(FarmTag, ItsSunFeelsAsTheFarmDoesAtOnce) {
    const auto face = [this] { return game.Find("InGame/TundrelIndicator/Face").Get<engine::Image>()->SpriteName(); };
    BaseHappinessManager::Instance->SetBaseHappiness(0.1f);
    EXPECT_EQ(face(), "farm-face-misses");
    BaseHappinessManager::Instance->SetBaseHappiness(0.9f);
    EXPECT_EQ(face(), "farm-face-beaming");
}

TEST_F(FarmTag, ItsSunSaysWhyItIsSadUntilSomebodySmiles) {
    const auto says = [] { return engine::world::FindByName("Says")->IsActive(); };
    EXPECT_FALSE(says());
    BaseHappinessManager::Instance->SetBaseHappiness(0.1f);
    EXPECT_TRUE(says());
    Bus::TriggerEventGeneric(EventName::PickHappiness, {EventArg{}});
    EXPECT_FALSE(says());
}

TEST_F(FarmTag, ItsSunMissesNobodyWhoHasOnlyBeenToAMarket) {
    GameDataManager::Instance->TriedMissionIndex = 3;
    BaseHappinessManager::Instance->SetBaseHappiness(0.1f);
    EXPECT_FALSE(engine::world::FindByName("Says")->IsActive());
}

TEST_F(FarmTag, ItsPaperTellsWhatMoodAndPetsAdd) {
    BaseHappinessManager::Instance->SetBaseHappiness(0.6f);
    game.Press("InGame/TundrelIndicator");
    game.Run(0.3);
    game.Expect("Mood/Altogether", "+4%");
    EXPECT_TRUE(game.Find("Mood/NoPet").IsActive());
    game.Press("Mood/MorePets");
    game.Run(0.5);
    EXPECT_TRUE(engine::ui::FindShown("PremiumShop"));
}

TEST_F(FarmTag, SaysHowFarTheNextLevelIsWhenPointsComeIn) {
    const auto points = [] { return engine::ui::FindShown("TundrelIndicator/PlayerXP"); };
    game.Run(5);  // a new farm gets some at once
    EXPECT_FALSE(points());
    Building::Create(0, 1, "Kitchen", true, InventoryOwner::Me);
    GamedataHandler::UpdatePlayerLevel();
    Bus::TriggerEvent(EventName::UpdateUI);
    game.Run(1);
    EXPECT_TRUE(points());
    game.Run(4);
    EXPECT_FALSE(points());
}

TEST_F(FarmTag, PointsOfAGrownFarmKeepClearOfTheStar) {
    const auto points = engine::world::FindByName("PlayerXP")->Get<engine::Text>();
    points->SetText("48888/51931 EXP");
    EXPECT_TRUE(points->Fits());
}

/// The same before and after the first restart.
TEST_F(FarmTag, TheFirstRoomsCountOnANewFarm) {
    const std::string shown = engine::world::FindByName("PlayerXP")->Get<engine::Text>()->GetText();
    GamedataHandler::UpdatePlayerLevel();
    const auto& level = GamedataHandler::GetPlayerLevel();
    EXPECT_GT(level.currentXP, 0);
    EXPECT_EQ(shown, std::to_string(level.currentXP) + "/" + std::to_string(level.NextLVLXP) + " EXP");
}

}  // namespace tundrel
