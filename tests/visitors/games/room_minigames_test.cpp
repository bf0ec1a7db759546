#include <gtest/gtest.h>

#include "core/event_bus.h"
#include "economy/base_ressources_manager.h"
#include "economy/gamedata_handler.h"
#include "engine/app/headless.h"
#include "engine/scene/world.h"
#include "engine/ui/button.h"
#include "engine/ui/image.h"
#include "engine/ui/on_screen.h"
#include "farm/scene/farm_scene.h"
#include "framework/panel_example.h"
#include "items/inventory.h"
#include "items/kinds/alpaca.h"
#include "items/kinds/building.h"
#include "scenes/item_factory.h"
#include "support/new_farm.h"
#include "support/shorthands.h"
#include "ui/characters/alpaca/example_alpaca.h"
#include "ui/rooms/example_rooms.h"
#include "visitors/games/ui_spin_the_wheel.h"

namespace tundrel {

using namespace engine;

namespace {

/// The games that rooms offer, played with a finger.
struct RoomMinigames : NewFarm {
    void Play(EventName event, const Shared<Building>& room) {
        Bus::TriggerEventGeneric(event, {EventArgSpec(room)});
        game.Run(1);
    }
    void Leave() {
        game.Press("Close");
        game.Run(0.5);
    }
    Vec2 PlaceOf(const std::string& element) { return game.Find(element).Get<Rect>()->ScreenCenter(); }
};

}  // namespace

TEST_F(RoomMinigames, FiveParcelsBringHalfOfWhatTheShopHoldsOnce) {
    const auto shop = ExampleRoom("OnlineShop", 6);
    const int perBox = GamedataHandler::GetResourceData(*shop).GoldCapacity / 2 / 5;
    ASSERT_GT(perBox, 200) << "a number of four digits together";
    const auto wanted = [this](int mat) {
        const auto& asked = *game.Find("Wanted").Get<Image>();
        const auto& there = *game.Find("Product" + std::to_string(mat)).Find("Thing")->Get<Image>();
        const auto& first = there.GetMaterial();
        return asked.SpriteName() == there.SpriteName() && bool(first) == bool(asked.GetMaterial());
    };
    const auto bring = [&](int mat) {
        game.Drag(PlaceOf("Product" + std::to_string(mat)), PlaceOf("DropArea"));
        game.Run(0.1);
    };
    const int limit = BaseRessourcesManager::Instance->GetResourceCapacity(BaseRessourcesManager::ALPACACOINKEY);
    for (const bool leaves : {false, true}) {
        const int fitting = leaves ? 10 : perBox * 5, before = limit - fitting;
        Purse().AlpacaCoins = before;
        Play(EventName::OpenOnlineShopPanel, shop);
        for (int box = 0; box < 5; ++box) {
            EXPECT_EQ(bool(ui::FindShown("FirstTry")), box == 0) << "a hand shows the first one";
            game.Expect("Progress", std::to_string(box) + "/5");
            for (int mat = 0; mat < 3; ++mat)
                if (!wanted(mat)) bring(mat);  // the box wants something else
            game.Run(1);
            for (int mat = 0; mat < 3 && game.TextOf("Progress") == std::to_string(box) + "/5"; ++mat) bring(mat);
            bring(0);  // the next box isn't there yet
            game.Expect("Progress", std::to_string(box + 1) + "/5");
            game.Run(5);
        }
        EXPECT_EQ(Purse().AlpacaCoins, limit) << "it is his before he collects it";
        game.Expect("Main/Amount", BaseRessourcesManager::RessourceFormating(fitting));
        if (leaves)
            Leave();
        else
            game.Press("Main");
        game.Run(1);
        EXPECT_EQ(Purse().AlpacaCoins, limit);
    }
    Purse().AlpacaCoins = 0;
    Play(EventName::OpenOnlineShopPanel, shop);
    Leave();
    EXPECT_EQ(Purse().AlpacaCoins, 0);
}

TEST_F(RoomMinigames, ThirtyCutsBringAQuarterOfWhatTheKitchenHoldsOnce) {
    const auto kitchen = ExampleRoom("Kitchen", 3);
    const int reward = GamedataHandler::GetResourceData(*kitchen).FoodCapacity / 4;
    ASSERT_GT(reward, 0);
    Purse().Food = 0;
    Play(EventName::OpenKitchenPanel, kitchen);
    const auto& collect = *game.Find("Main").Get<Button>();
    const Vec2 board = PlaceOf("Board");
    game.Drag(board + Vec2(0, 300), board + Vec2(0, -100));  // the knife lies elsewhere
    game.Expect("Share", "0%");
    const auto cutUntil = [&](const auto& isEnough) {  // a carrot may lie in either row
        for (int strokes = 0; strokes < 200 && !isEnough(); ++strokes) {
            const float row = strokes % 2 ? 78 : -78;
            game.Drag(board + Vec2(-380, row), board + Vec2(380, row), 0.2);
            game.Run(0.3);
        }
    };
    cutUntil([&] { return collect.IsInteractable(); });
    game.Expect("Share", "100%");
    EXPECT_EQ(Purse().Food, reward) << "it is his before he collects it";
    game.Press("Main");
    game.Run(1);
    EXPECT_EQ(Purse().Food, reward);

    Play(EventName::OpenKitchenPanel, kitchen);
    game.Expect("Share", "0%");
    Leave();
    EXPECT_EQ(Purse().Food, reward);

    Play(EventName::OpenKitchenPanel, kitchen);
    cutUntil([&] { return game.TextOf("Share") != "0%"; });
    const std::string share = game.TextOf("Share");
    game.Key("Escape");
    game.Run(0.5);
    game.Press("ValidationPopup/Cancel");
    game.Run(0.5);
    game.Expect("Share", share);
    game.Key("Escape");
    game.Run(0.5);
    game.Press("ValidationPopup/Main");
    game.Run(0.5);
    EXPECT_FALSE(ui::FindShown("Kitchen/Board")) << "he really wants to go";
    EXPECT_EQ(Purse().Food, reward);
}

/// The alpaca stands in a room that holds wool.
TEST_F(RoomMinigames, AShornAlpacaGivesWhatItsRoomHoldsOnce) {
    const auto alpaca = ExampleAlpaca();
    const auto room = ExampleRoom("ShearingRoom", 3);
    alpaca->SetGridID(room->GridID);
    alpaca->SetRoomIndex(room->GetRoomID());
    const int most =
        int(GamedataHandler::GetShearingContainerCapacity(*room, 0)) *
        GamedataHandler::GetShearingInfoData(uint(alpaca->SkillLevel().SubProductionStat->SubStats[0])).WoolAmount;
    ASSERT_GT(most, 0);
    const int before = Inventory::Instance().GetCountByType("Wool");
    Bus::TriggerEventGeneric(EventName::OpenAlpacaShearingPanel, {EventArgSpec(alpaca)});
    game.Run(1);
    const Vec2 middle = PlaceOf("Woolly");
    game.Drag({1260, 400}, middle);  // the mower lies elsewhere
    game.Expect("Share", "0%");
    const auto& collect = *game.Find("Main").Get<Button>();
    for (int strokes = 0; strokes < 60 && !collect.IsInteractable(); ++strokes) {
        const float row = float(70 + strokes * 35 % 280);
        game.Drag({middle.x - 140, row}, {middle.x + 160, row}, 0.3);
    }
    game.Expect("Share", "100%");
    EXPECT_EQ(Inventory::Instance().GetCountByType("Wool"), before + most) << "it is his before he collects it";
    game.Press("Main");
    game.Run(1);
    EXPECT_EQ(Inventory::Instance().GetCountByType("Wool"), before + most);
}

/// Who closes the game while the wheel still turns has won all the same.
TEST_F(RoomMinigames, TheWheelPaysAsSoonAsItsFilmIsOver) {
    PanelExample::Find("SpinTheWheel")->Open();
    game.Run(1);
    game.Expect("SpinCount", "3");
    const auto rare = [] {
        const auto& bag = Inventory::Instance();
        return bag.GetLootboxesCount(InventoryOwner::Me, "") + bag.GetCountByType("PowerBonbon");
    };
    const int before = rare();
    game.Find("SpinTheWheel").Get<UI_SpinTheWheel>()->StartWheel();
    EXPECT_GT(rare(), before) << "so the first one always is";
    game.Run(3);
    EXPECT_FALSE(PanelNavigator::Instance->IsOnTop(Ui().OpenRewardPanel));
    game.Run(7);
    EXPECT_TRUE(PanelNavigator::Instance->IsOnTop(Ui().OpenRewardPanel));
}

}  // namespace tundrel
