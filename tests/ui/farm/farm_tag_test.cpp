#include "economy/base_happiness_manager.h"
#include "engine/ui/image.h"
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

}  // namespace tundrel
