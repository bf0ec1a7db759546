#include "farm/welcome_back.h"

#include "core/event_bus.h"
#include "core/lessons.h"
#include "engine/ui/on_screen.h"
#include "farm/base_room.h"
#include "farm/story_hooks.h"
#include "items/inventory.h"
#include "items/kinds/building.h"
#include "items/kinds/worker.h"
#include "online/firebase_manager.h"
#include "support/new_farm.h"

namespace tundrel {

using namespace engine;

struct WelcomeBackTest : NewFarm {};

TEST_F(WelcomeBackTest, ThePresentOfTheDayComesAlsoToWhoNeverClosesTheGame) {
    int asked = 0;
    WelcomeBack::Ask.HasDailyPresent = [&] {
        ++asked;
        return false;
    };
    const auto leave = [&](double hours) {
        game.Run(11);
        game.Pause();
        game.Resume(hours * 3600);
        game.Run(1);
    };
    leave(1);
    EXPECT_EQ(asked, 0);
    leave(2.1);
    EXPECT_EQ(asked, 1) << "once";
    EXPECT_FALSE(FirebaseManager::Instance->triggerNextTimeStartup) << "parcels and updates are asked for again";

    bool isHintRunning = true;
    WelcomeBack::Ask.IsHintRunning = [&] { return isHintRunning; };
    leave(2.1);
    EXPECT_EQ(asked, 1) << "nobody is interrupted";
    isHintRunning = false;
    game.Run(0.1);
    EXPECT_EQ(asked, 2);
}

TEST_F(WelcomeBackTest, ThePresentWaitsForWhoWasFaster) {
    const auto isShown = [](const char* panel) { return bool(ui::FindShown(panel)); };
    WelcomeBack::Ask.HasDailyPresent = [] { return true; };
    game.Run(11);
    game.Pause();
    game.Resume(3 * 3600);
    game.Run(0.1);
    KVREventManager::TriggerEvent(EventName::OpenSettingsUI);
    game.Run(2);
    EXPECT_TRUE(isShown("Settings"));
    EXPECT_FALSE(isShown("DailyLogin"));
    KVREventManager::TriggerEvent(EventName::CloseAllPanels);
    game.Run(2);
    EXPECT_TRUE(isShown("DailyLogin"));
}

TEST_F(WelcomeBackTest, StoriesHearWhoComesAndGoes) {
    std::string heard;
    const auto note = [&](const char* what) { return [&heard, what](UniqueId) { heard += what; }; };
    StoryHooks::Ask = {note("in "), note("out "), note("gone ")};
    const auto office = Cast<Building>(Inventory::Instance().GetFirstItem("Office"));
    const auto mary = Inventory::Instance().GetWorker(InventoryOwner::All).at(0);
    const auto room = BaseRoom::Of(office);
    room->EnterRoom(mary);
    EXPECT_EQ(heard, "in ");
    room->ExitRoom(mary);
    EXPECT_EQ(heard, "in out gone ");
}

}  // namespace tundrel
