#include "economy/base_happiness_manager.h"
#include "economy/gamedata_handler.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"
#include "support/new_farm.h"

namespace tundrel {

struct FarmTag : NewFarm {};

TEST_F(FarmTag, ItsSunFeelsAsTheFarmDoesAtOnce) {
    const auto face = [this] { return game.Find("InGame/TundrelIndicator/Face").Get<engine::Image>()->SpriteName(); };
    BaseHappinessManager::Instance->SetBaseHappiness(0.1f);
    EXPECT_EQ(face(), "farm-face-sulking");
    BaseHappinessManager::Instance->SetBaseHappiness(0.9f);
    EXPECT_EQ(face(), "farm-face-beaming");
}

/// The same before and after the first restart.
TEST_F(FarmTag, TheFirstRoomsCountOnANewFarm) {
    const std::string shown = game.Find("InGame/PlayerXP").Get<engine::Text>()->GetText();
    GamedataHandler::UpdatePlayerLevel();
    const auto& level = GamedataHandler::GetPlayerLevel();
    EXPECT_GT(level.currentXP, 0);
    EXPECT_EQ(shown, std::to_string(level.currentXP) + "/" + std::to_string(level.NextLVLXP) + " EXP");
}

}  // namespace tundrel
