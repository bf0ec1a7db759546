#include "core/event_bus.h"
#include "economy/base_happiness_manager.h"
#include "engine/scene/world.h"
#include "engine/ui/image.h"
#include "engine/ui/on_screen.h"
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
    KVREventManager::TriggerEventGeneric(EventName::PickHappiness, {EventArg{}});
    EXPECT_FALSE(says());
}

TEST_F(FarmTag, ItsPaperTellsWhatMoodAndPetsAdd) {
    BaseHappinessManager::Instance->SetBaseHappiness(0.6f);
    game.Press("InGame/TundrelIndicator");
    game.Run(0.3);
    game.Expect("Mood/Altogether", "= 4%");
    EXPECT_TRUE(game.Find("Mood/NoPet").IsActive());
    game.Press("Mood/MorePets");
    game.Run(0.5);
    EXPECT_TRUE(engine::ui::FindShown("PremiumShop"));
}

}  // namespace tundrel
