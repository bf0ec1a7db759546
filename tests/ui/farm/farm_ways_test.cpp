#include <vector>

#include "core/calls.h"
#include "core/event_bus.h"
#include "core/tell_player.h"
#include "economy/base_ressources_manager.h"
#include "engine/render/camera.h"
#include "engine/scene/world.h"
#include "engine/ui/canvas.h"
#include "engine/ui/on_screen.h"
#include "engine/ui/text.h"
#include "farm/base_grid_system.h"
#include "framework/cutout_hint_option.h"
#include "items/kinds/lootbox.h"
#include "support/new_farm.h"
#include "ui/farm/purse_bar.h"

namespace tundrel {

using namespace engine;
using Bus = KVREventManager;

/// The farm's counters and buttons, while something lies over it.
struct FarmWaysTest : NewFarm {
    static constexpr const char* Ways[] = {"TundrelIndicator", "QuestLogButton", "MapButton", "InventoryButton",
                                           "BuildingButton",   "ShopButton",     "Banner",    "ToBarn"};
    static bool IsOnScreen(const char* way) {
        const auto button = ui::FindShown(std::string("InGame/") + way);
        const auto area = button ? ui::AreaOf(*button) : std::nullopt;
        return area && Box{Vec2(0), ui::ScreenSize()}.Contains(area->center());
    }
    void ExpectSeen(bool expected, const char* except = nullptr) {
        for (const char* way : Ways)
            if (way != except) EXPECT_EQ(IsOnScreen(way), expected) << way;
    }
};

TEST_F(FarmWaysTest, TheyLeaveForAWindowAndComeBackAfterIt) {
    game.Run(0.5);
    ExpectSeen(true);
    TellInPanel("BuildingIsCurrentlyUpgrading");
    game.Run(0.5);
    ExpectSeen(false);
    game.Press("Message/Close");
    game.Run(0.8);
    ExpectSeen(true);
}

TEST_F(FarmWaysTest, ThePhonesBackButtonShutsTheMenu) {
    game.Press("MenuButton");
    game.Run(0.5);
    ASSERT_TRUE(ui::FindShown("OpenMenu/SettingsButton"));
    for (int presses = 0; presses < 2; ++presses) {
        game.Key("Escape");
        game.Run(0.5);
        EXPECT_FALSE(ui::FindShown("OpenMenu"));
        ExpectSeen(true);
    }
}

/// The way to the barn lies where one begins to swipe.
TEST_F(FarmWaysTest, ASwipeFromTheEdgeMovesTheFarm) {
    game.Run(1);
    const auto edge = ui::AreaOf(*ui::FindShown("InGame/ToBarn"))->center();
    const float before = Camera::Main()->object().WorldPosition().x;
    game.Drag(edge, edge - Vec2(500, 0));
    game.Run(1);
    EXPECT_GT(Camera::Main()->object().WorldPosition().x, before + 1);
}

/// The dot on the three lines keeps its word: behind them is a medal to be taken.
TEST_F(FarmWaysTest, TheMenuCallsOnlyForMedalsThatWait) {
    const auto rooms = world::FindByName("AvailableBuildingIndicator"),
               medals = world::FindByName("ClaimableAchievementsIndicator");
    game.Run(1);
    rooms->SetActive(false);  // the hammer has the word first
    for (const bool waits : {false, true}) {
        medals->SetActive(waits);
        game.Frame();
        EXPECT_EQ(bool(ui::FindShown("MenuButton/Sum")), waits);
    }
}

TEST_F(FarmWaysTest, WhatALessonPointsAtStays) {
    const CutoutHintOption hint{.RectTransform = ui::FindShown("InGame/MapButton")->Get<Rect>()};
    Bus::TriggerEventGeneric(EventName::SetTutorialUIHint, {EventArgSpec(hint, {.valueBool = true})});
    TellInPanel("BuildingIsCurrentlyUpgrading");
    game.Run(0.5);
    ExpectSeen(false, Ways[2]);
    EXPECT_TRUE(IsOnScreen("MapButton"));
}

TEST_F(FarmWaysTest, WhatIsExplainedStaysBesideItsPaper) {
    game.Run(0.5);
    game.Press("InGame/TundrelIndicator");
    game.Run(0.5);
    ASSERT_TRUE(ui::FindShown("InfoPopup"));
    ExpectSeen(true);
}

/// A window that came in the same moment keeps the board away: then nobody would bring the buttons back.
TEST_F(FarmWaysTest, ABoardThatDoesNotOpenTakesNoButtonsAway) {
    game.Run(0.5);
    const Ref<Rect> tag = ui::FindShown("InGame/TundrelIndicator")->Get<Rect>();
    Bus::TriggerEvent(EventName::OpenSettingsUI);
    Bus::TriggerEventGeneric(EventName::OpenInfoPopupPanel,
                             {EventArgSpec(tag, {.valueString = "ActivityBoard", .valueInt = 1}), EventArg{}});
    game.Run(0.5);
    ASSERT_FALSE(ui::FindShown("InfoPopup"));
    Bus::TriggerEvent(EventName::ScreenCancel);
    game.Run(0.8);
    ExpectSeen(true);
}

TEST_F(FarmWaysTest, NoParcelLiesInTheWayOfANewRoom) {
    LootboxItem::Create(0, 1, "Mystery Box", true, InventoryOwner::Me, 1);
    for (const auto state : {BaseState::BaseIdle, BaseState::Building, BaseState::Edit, BaseState::BaseIdle}) {
        SetFarmState(state);
        Bus::TriggerEvent(EventName::UpdateUI);
        game.Run(0.5);
        EXPECT_EQ(bool(ui::FindShown("InGame/LootBoxButton")), state == BaseState::BaseIdle) << int(state);
    }
}

/// In the middle of the bank there is room for one thing at a time, but lessons always find the list.
TEST_F(FarmWaysTest, TheTaskMakesRoomForWhatCanBeDoneWithARoom) {
    const auto bar = world::FindByName("RoomActionBar");
    game.Run(0.5);
    bar->SetActive(true);
    game.Run(0.5);
    ExpectSeen(true);
    EXPECT_FALSE(ui::FindShown("QuestLogWay/Tracked"));
    bar->SetActive(false);
    game.Run(0.5);
    EXPECT_TRUE(ui::FindShown("QuestLogWay/Tracked"));
}

/// Whatever flies there while it is closed arrives where its counter is when it is open.
TEST_F(FarmWaysTest, ThePurseOpensForWhatComesIn) {
    game.Run(0.5);
    const auto food = ui::FindShown("Banner/Food");
    const auto icon = food->Find("Icon");
    const float closed = icon->WorldPosition().x;
    EXPECT_FALSE(food->Find("Amount")->IsActive());
    const auto target = world::Find<PurseBar>()->IconPosition("Food");
    ASSERT_TRUE(target);
    EXPECT_LT(target->x, closed);
    game.Run(0.5);
    EXPECT_TRUE(food->Find("Amount")->IsActive());
    EXPECT_NEAR(icon->WorldPosition().x, target->x, 0.001f);
    game.Run(5);
    EXPECT_FALSE(food->Find("Amount")->IsActive());
}

/// While it folds, no number lies over the next thing.
TEST_F(FarmWaysTest, ThePurseNeverSqueezesItsNumbers) {
    auto& purse = BaseRessourcesManager::Instance->PlayerPurse();
    purse.Food = 1250, purse.Wood = 1667, purse.Metal = 1614;
    Bus::TriggerEvent(EventName::UpdateResourceUI);
    game.Run(6);
    const auto watch = [&] {
        for (int frame = 0; frame < 30; ++frame, game.Frame()) {
            std::vector<const Object*> shown;
            for (const Object* thing : ui::FindShown("InGame/Banner")->Children())
                if (thing->IsActive() && thing->Find("Amount")) shown.push_back(thing);
            for (std::size_t i = 1; i < shown.size(); ++i) {
                const auto number = shown[i - 1]->Find("Amount");
                const auto next = shown[i]->Find("Icon")->Get<Rect>();
                if (!number->IsActive()) continue;
                const float end = number->WorldPosition().x + number->Get<Text>()->PreferredSize().x;
                EXPECT_LT(end, next->object().WorldPosition().x - next->Width() / 2 + 2) << shown[i]->Name();
            }
        }
    };
    game.Press("MenuButton");
    watch();
    game.Press("CloseMenu");
    watch();
}

}  // namespace tundrel
