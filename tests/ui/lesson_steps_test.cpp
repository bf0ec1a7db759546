#include <gtest/gtest.h>

#include <algorithm>

#include "core/calls.h"
#include "core/event_bus.h"
#include "core/tell_player.h"
#include "economy/base_ressources_manager.h"
#include "economy/gamedata_handler.h"
#include "engine/app/headless.h"
#include "engine/ui/button.h"
#include "farm/jobs/product_recipe.h"
#include "framework/panel_example.h"
#include "items/inventory.h"
#include "items/kinds/alpaca.h"
#include "items/kinds/building.h"
#include "items/kinds/farm_product.h"
#include "items/kinds/goods.h"
#include "items/kinds/lootbox.h"
#include "items/kinds/worker.h"
#include "scenes/item_factory.h"
#include "support/new_farm.h"
#include "support/shorthands.h"
#include "ui/characters/alpaca/example_alpaca.h"
#include "ui/characters/alpaca/ui_alpaca.h"
#include "ui/characters/alpaca/ui_auction_house_panel.h"
#include "ui/characters/items/ui_open_reward_panel.h"
#include "ui/characters/widgets/counter_item.h"
#include "ui/characters/widgets/ui_inventory_container.h"
#include "ui/farm/in_game_ui.h"
#include "ui/rooms/example_rooms.h"
#include "ui/rooms/ui_crafting.h"
#include "ui/rooms/ui_room_upgrade.h"
#include "ui/rooms/ui_shop.h"
#include "ui/rooms/ui_upgrade_room_panel.h"

namespace tundrel {

using namespace engine;
using Bus = KVREventManager;

namespace {

constexpr auto Me = InventoryOwner::Me;

struct Listener : Component {
    std::vector<int> lessons, hints;
    void Created() override {
        Bus::StartListeningGeneric(EventName::NextTutorialStep, this, &Listener::Lesson);
        Bus::StartIDListening(EventName::NextHintStep, this, &Listener::Hint);
    }
    void Lesson(const EventArgs& args) { lessons.push_back(args[0].ID); }
    void Hint(int step) { hints.push_back(step); }
};

/// Something that a player does on a screen, and who waits for it.
struct Deed {
    const char* what;
    std::vector<int> lessons, hints;
    std::function<void()> prepare, deed;
};

struct LessonSteps : NewFarm {
    Ref<Listener> listener;

    void SetUp() override {
        listener = &Object::Make("Listener").Add<Listener>();
        auto& purse = BaseRessourcesManager::Instance->PlayerPurse();
        purse.AlpacaCoins = 6000;
        purse.PremiumCoins = 90000;
    }
    static void Example(const char* panel) { PanelExample::Find(panel)->Open(); }
    static void Choose(const Shared<Building>& room) { SelectRoom(*room); }
    void Press(const char* button) { game.Press(button); }
    void Close() {
        Bus::TriggerEvent(EventName::CloseAllPanels);
        game.Run(0.2);
    }

    /// Each step is told once, however much else is said.
    void Do(const Deed& deed) {
        SCOPED_TRACE(deed.what);
        Close();
        if (deed.prepare) deed.prepare();
        game.Run(0.8);
        listener->lessons.clear();
        listener->hints.clear();
        deed.deed();
        game.Run(0.8);
        for (const int step : deed.lessons)
            EXPECT_EQ(std::ranges::count(listener->lessons, step), 1) << "lesson step " << step;
        for (const int step : deed.hints)
            EXPECT_EQ(std::ranges::count(listener->hints, step), 1) << "hint step " << step;
    }
};

}  // namespace

TEST_F(LessonSteps, OfTheFarmsOwnButtons) {
    const auto& hud = Ui().InGameUIPanel;
    const Deed deeds[] = {
        {"build", {-11}, {-27}, {}, [&] { Press("BuildingButton"); }},
        {"diamonds", {}, {-53}, {}, [&] { Press("ShopButton"); }},
        {"tasks", {-30}, {}, {}, [&] { Press("QuestLogButton"); }},
        {"bag", {}, {-16}, {}, [&] { Press("InventoryButton"); }},
        {"settings", {}, {-19}, {}, [&] { hud->OnSettingsButtonLogic(); }},
        {"wheel", {-82}, {-51}, {}, [&] { hud->OnSpinTheWheelButtonClick(); }},
        {"league", {-93}, {-64}, {}, [&] { hud->OnFarmersLeagueButtonClick(); }},
        {"way back", {}, {-66}, {}, [&] { hud->OnCloseButtonClick(); }},
        {"a message", {}, {-45}, {}, [] { TellInPanel("InventoryFull"); }},
        {"closing anything", {}, {0}, [] { Example("Settings"); }, [&] { Press("Close"); }},
    };
    for (const auto& deed : deeds) Do(deed);
}

TEST_F(LessonSteps, OfRooms) {
    const auto storage = ExampleRoom("Storage", 1);
    const auto office = Cast<Building>(Inventory::Instance().GetFirstItem("Office"));
    office->ChangeLevel(std::max(office->Level(), GamedataHandler::GetBuildingInfoData("Storage", 2).RequiredHQLevel));
    const Deed deeds[] = {
        {"a room", {int(storage->UniqueID)}, {int(storage->UniqueID)}, {}, [&] { Choose(storage); }},
        {"what it is", {-60}, {-24}, [&] { Choose(storage); }, [&] { Press("InfoButton"); }},
        {"its next level", {-58}, {-30}, [&] { Choose(storage); }, [&] { Press("UpgradeButton"); }},
        {"the farm's name", {-52}, {}, [] { Example("Info-Office"); }, [&] { Press("FarmName"); }},
        {"leaving the office's page", {-54}, {}, [] { Example("Info-Office"); }, [&] { Press("Close"); }},
        {"the house's rooms", {}, {-29}, [] { Example("Shop"); }, [&] { Ui().ShopUIPanel->ChangeFilter(0); }},
        {"the barn's rooms", {-47}, {-28}, [] { Example("Shop"); }, [&] { Ui().ShopUIPanel->ChangeFilter(1); }},
        {"more than rooms", {}, {-46}, [] { Example("Shop"); }, [&] { Ui().ShopUIPanel->ClickOnPremium(); }},
        {"the office's wishes",
         {-95},
         {},
         [&] { UI_UpgradeRoomPanel::OpenImprovements(office); },
         [&] { Ui().UpgradeRoomPanel_V2->SwitchToRoomUpgrade(); }},
        {"begin",
         {-59},
         {},
         [&] { Bus::TriggerEventGeneric(EventName::OpenUpgradeRoomUI, {EventArgSpec(storage)}); },
         [&] { Press("Main"); }},
        {"be done with it now", {-19}, {}, [&] { Choose(storage); }, [&] { Press("Instant0"); }},
    };
    for (const auto& deed : deeds) Do(deed);
}

TEST_F(LessonSteps, OfCrafting) {
    const auto knittery = ExampleRoom("Knittery", 2);
    RawMaterial::GiveToPlayer("Wool", 400, {});
    RawMaterial::GiveToPlayer("Yarn", 90, {});
    const ProductRecipe socks("Socks", knittery);
    socks.Unlock();
    const auto open = [&] { Bus::TriggerEventGeneric(EventName::OpenCraftingUI, {EventArgSpec(knittery)}); };
    const Deed deeds[] = {
        {"the workshop", {-21}, {-31}, {}, open},
        {"a recipe", {-46}, {}, open, [&] { Ui().CraftingUIPanel->PressedRecepieButton(0); }},
        {"a step", {-24}, {}, open, [&] { Press("Main"); }},
        {"the last step",
         {-50},
         {},
         [&] {
             while (socks.Steps() < 4) socks.FillStep();
             open();
         },
         [&] {
             Press("Main");
             game.Run(3);
         }},
    };
    for (const auto& deed : deeds) Do(deed);
}

TEST_F(LessonSteps, OfAlpacasAndHelpers) {
    const auto alpaca = ExampleAlpaca();
    const auto worker = ExampleWorker();
    const auto sheet = [&] { Bus::TriggerEventGeneric(EventName::OpenAlpacaUI, {EventArgSpec(alpaca)}); };
    const auto work = [&] { Bus::TriggerEventGeneric(EventName::OpenHumanUI, {EventArgSpec(worker)}); };
    const auto tapShelf = [] {
        Ui().AlpacaUIPanel->object().GetInChildren<UI_InventoryContainer>()->itemButtons.front()->button().Click();
    };
    const auto closeReveal = [&] {
        game.Run(4);
        Press("Main");
    };
    const Deed deeds[] = {
        {"a berry", {-90}, {-59}, sheet, [&] { Press("InfusePowerButton"); }},
        {"colours", {}, {-52}, sheet, [&] { Ui().AlpacaUIPanel->OnColorButtonClick(); }},
        {"something to wear", {-27}, {}, sheet, [&] { tapShelf(); }},
        {"putting it on",
         {-28},
         {-14},
         [&] {
             sheet();
             game.Run(0.8);
             tapShelf();
         },
         [&] { Press("EquipButton"); }},
        {"leaving an alpaca", {-33}, {}, sheet, [&] { Press("Close"); }},
        {"a helper", {int(worker->UniqueID)}, {}, {}, work},
        {"leaving a helper", {-26}, {}, work, [&] { Press("Close"); }},
        {"welcoming one", {-38}, {}, [] { Example("HireHuman"); }, [&] { Press("ProfessionalHireButton"); }},
        {"alpacas on offer", {-44}, {}, {}, [] { Example("AuctionHouse"); }},
        {"one's own to sell",
         {},
         {-35},
         [] { Example("AuctionHouse"); },
         [&] { Ui().AuctionHousePanel->OnShopButtonClick(); }},
        {"the new one", {-65}, {}, [] { Example("AlpacaAuctionAnimation"); }, closeReveal},
        {"a birth", {-35}, {}, [] { Example("Breeding"); }, [&] { game.Run(4); }},
        {"a name", {-55}, {}, [] { Example("BreedingResult"); }, closeReveal},
    };
    for (const auto& deed : deeds) Do(deed);
}

TEST_F(LessonSteps, OfThings) {
    const auto chests = [] {
        if (Inventory::Instance().GetLootboxesCount(Me, "Present") < 3)
            LootboxItem::Create(0, 1, "Present", true, Me, 5);
        Bus::TriggerEvent(EventName::OpenLootboxUI);
    };
    FillExampleBag();
    const auto tab = [](int of) { return [of] { Bus::TriggerEventWithID(EventName::OpenInventoryUI, of); }; };
    const Deed deeds[] = {
        {"chests", {-84}, {-47}, {}, chests},
        {"opening one", {-86}, {}, chests, [&] { Press("OpenButton"); }},
        {"being glad",
         {-18},
         {},
         [] { Example("OpenReward"); },
         [&] {
             game.Run(8);
             Press("Main");
             game.Run(2);
         }},
        {"wool things", {}, {-62}, tab(0), [&] { Press("Products"); }},
        {"booth pieces", {}, {-65}, tab(0), [&] { Press("Pieces"); }},
        {"recycling", {}, {-60}, tab(3), [&] { Press("RecycleButton"); }},
        {"levelling what one wears",
         {-81},
         {},
         [] {
             ChangeCounter("Magic Fabric", 9000);
             Example("AlpacaGear");
         },
         [&] {
             for (int i = 0; i < 3; ++i) {
                 Press("InfusingButton");
                 game.Run(0.4);  // what costs something takes no hasty tap
             }
         }},
    };
    for (const auto& deed : deeds) Do(deed);
}

}  // namespace tundrel
