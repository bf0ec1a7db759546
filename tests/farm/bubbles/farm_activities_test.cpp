#include <gtest/gtest.h>

#include "core/event_bus.h"
#include "farm/bubbles/farm_activity_manager.h"
#include "farm/bubbles/farm_with_rooms.h"
#include "farm/bubbles/pressable_button_submit_manager.h"
#include "game/game_data_manager.h"

namespace tundrel {

using engine::Ref, engine::Shared;

namespace {

/// Rooms that invite to a game. Signs are told from each other by whose they are.
struct Activities : testing::Test, FarmWithRooms {
    static FarmActivityManager& manager() { return *FarmActivityManager::Instance; }
    void Win(int mission) {
        game.progress().SetLastTriedLevel(0, mission);
        game.progress().CompleteLevel();
    }
    void SetUp() override {
        Build("Storage", {6, 0});
        game.purse().PlayerPurse().Food = game.purse().PlayerPurse().AlpacaCoins = 0;
        Win(5);
    }
    static std::vector<std::string> Signs() {
        std::vector<std::string> places;
        for (const auto& sign : PressableButtonSubmitManager::Instance->object().GetAllInChildren<PressButtonUI>())
            places.push_back(sign->spawnable->ItemTypeName());
        return places;
    }
    static void Wait(int seconds) { PlayFrames(seconds * 2, 0.5); }
    static bool IsQueued(int subType) { return manager().hasTypeInQueue(FarmActivityManager::Producing, 0, subType); }
};
using Names = std::vector<std::string>;

}  // namespace

TEST_F(Activities, CallOneAfterTheOtherAndOnceForEachKind) {
    const auto kitchen = Build("Kitchen", {0, 0}), other = Build("Kitchen", {0, 1}), shop = Build("OnlineShop", {3, 1});
    for (const auto& room : {kitchen, other, shop}) manager().CheckEvent(room, FarmActivityManager::Producing);
    EXPECT_EQ(GameDataManager::Instance->activityQueueElements.size(), 2u);
    Wait(50);
    EXPECT_EQ(Signs(), Names());
    Wait(15);
    EXPECT_EQ(Signs(), Names{"Kitchen"});
    Wait(50);
    EXPECT_EQ(Signs(), Names{"Kitchen"}) << "a minute between two";
    Wait(15);
    EXPECT_EQ(Signs(), (Names{"Kitchen", "OnlineShop"}));
}

TEST_F(Activities, DontCallForWhatFindsNoRoom) {
    manager().CheckEvent(Build("Kitchen", {0, 0}), FarmActivityManager::Producing);
    auto& purse = game.purse().PlayerPurse();
    purse.Food = purse.GetFoodLimit();
    Wait(70);
    EXPECT_EQ(Signs(), Names());
    purse.Food = 0;
    Wait(3);
    EXPECT_EQ(Signs(), Names{"Kitchen"});
    purse.Food = purse.GetFoodLimit();
    Wait(65);
    EXPECT_EQ(Signs(), Names()) << "the larder is full again";
    Wait(1800);
    EXPECT_FALSE(IsQueued(0)) << "it is forgotten, seen or not";
    purse.Food = 0;
    Wait(65);
    EXPECT_EQ(Signs(), Names());
}

TEST_F(Activities, BeginWithTheGameAndRestUntilTheyAreForgotten) {
    struct Kitchens : engine::Component {
        int opened = 0;
        void Open(const EventArgs&) { ++opened; }
    };
    auto& panels = engine::Object::Make("Panels").Add<Kitchens>();
    Bus::StartListeningGeneric(EventName::OpenKitchenPanel, &panels, &Kitchens::Open);
    const auto kitchen = Build("Kitchen", {0, 0});
    manager().CheckEvent(kitchen, FarmActivityManager::Producing);
    Wait(65);
    manager().TriggerFarmActivity(kitchen, FarmActivityManager::Producing);
    EXPECT_EQ(panels.opened, 1);
    manager().CheckEvent(kitchen, FarmActivityManager::Producing);
    EXPECT_EQ(GameDataManager::Instance->activityQueueElements.size(), 1u);
    Wait(1800);
    EXPECT_FALSE(IsQueued(0));
}

TEST_F(Activities, GoWithTheirRoom) {
    const auto kitchen = Build("Kitchen", {0, 0});
    manager().CheckEvent(kitchen, FarmActivityManager::Producing);
    Wait(65);
    manager().RemoveActivityByID(UniqueId(kitchen->UniqueID));
    EXPECT_EQ(Signs(), Names());
    EXPECT_FALSE(IsQueued(0));
}

TEST_F(Activities, WaitForTheFirstMarkets) {
    game.progress().ResetProgress(nullptr, true);
    manager().CheckEvent(Build("Kitchen", {0, 0}), FarmActivityManager::Producing);
    EXPECT_FALSE(IsQueued(0));
}

}  // namespace tundrel
