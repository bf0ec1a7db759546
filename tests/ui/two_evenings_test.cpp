#include <gtest/gtest.h>
#include <unistd.h>

#include <filesystem>
#include <optional>

#include "core/calls.h"
#include "core/event_bus.h"
#include "core/file_based_prefs.h"
#include "core/texts.h"
#include "economy/base_ressources_manager.h"
#include "engine/app/headless.h"
#include "engine/base/clock.h"
#include "engine/render/camera.h"
#include "engine/scene/world.h"
#include "engine/ui/button.h"
#include "engine/ui/controls.h"
#include "farm/base_grid_system.h"
#include "farm/jobs/product_recipe.h"
#include "game/game_data_manager.h"
#include "items/inventory.h"
#include "items/kinds/alpaca.h"
#include "items/kinds/building.h"
#include "items/kinds/goods.h"
#include "items/kinds/lootbox.h"
#include "online/farm_name.h"
#include "scenes/intro_animation_click_behavior.h"
#include "support/new_farm.h"
#include "support/shorthands.h"
#include "tutorials/tutorial_manager.h"
#include "ui/characters/alpaca/example_alpaca.h"
#include "ui/characters/alpaca/ui_alpaca_editor.h"
#include "ui/characters/widgets/counter_item.h"
#include "ui/rooms/ui_building_button.h"
#include "ui/rooms/ui_shop.h"

namespace tundrel {

using namespace engine;
using Bus = KVREventManager;

namespace {

constexpr auto Me = InventoryOwner::Me;

/// What markets, shears and friends would bring is handed out; all else is done on the screens.
struct TwoEvenings : testing::Test {
    std::filesystem::path home = std::filesystem::temp_directory_path() / "evenings";
    std::optional<Headless> game;

    void SetUp() override { std::filesystem::create_directories(home); }
    void TearDown() override {
        game.reset();
        std::error_code ignored;
        std::filesystem::remove_all(home, ignored);
    }

    void Press(const char* element) {
        game->Press(element);
        game->Run(0.6);
    }
    void Choose(const Shared<Building>& room) {
        SelectRoom(*room);
        game->Run(0.6);
    }
    void Close() {
        Bus::TriggerEvent(EventName::CloseAllPanels);
        game->Run(0.6);
    }
    void BeGlad() {
        game->Run(1);
        Bus::TriggerEvent(EventName::ScreenCancel);
        game->Run(0.6);
    }
    /// A tap for each page; then Sam says a few words. On later evenings the farm is there at once.
    void ReadTheBook() {
        game->Open("scenes/Start");
        const auto isOnTheFarm = [] { return IsOnFarm() && !world::Find<IntroAnimationClickBehavior>(); };
        for (int page = 0; page < 20 && !isOnTheFarm(); ++page) {
            game->Run(2);
            game->Tap(1100, 60);
        }
        ASSERT_TRUE(isOnTheFarm());
        game->Run(6);
        for (int sentence = 0; sentence < 4; ++sentence) {
            game->Tap(640, 100);
            game->Run(1.5);
        }
        KnowItAll();
        Close();
    }
    /// As a guest does whom nobody has to lead.
    static void KnowItAll() {
        LearnEverything();
        TutorialManager::Instance->InterruptTutorial();
        TutorialManager::ReleaseFocus();
    }
    void NameTheFarm() {
        Choose(The("Office"));
        Press("InfoButton");
        Press("FarmName");
        for (std::size_t i = GetFarmName().size(); i > 0; --i) game->Key("Backspace");
        game->Type("Red Barn");
        game->Key("Return");
        game->Run(0.5);
        Close();
    }
    void BuildAKitchen() {
        Purse().AlpacaCoins = 6000;
        Purse().PremiumCoins = 2000;
        Press("BuildingButton");
        for (const auto& card : Ui().ShopUIPanel->GetAllElements())
            if (card->m_roomType == "Kitchen") card->PressBuild();
        game->Run(1.5);  // the view goes to the free places
        const Vec2 place(Camera::Main()->WorldToScreen(BaseGridSystem::Instance->GetAvailableBuildingSlotPosition()));
        game->Tap(place.x, place.y);
        game->Run(0.6);
        ASSERT_TRUE(The("Kitchen"));
        Choose(The("Kitchen"));
        Press("Instant0");
        game->Run(1.5);
        Close();
    }
    void KnitSocks() {
        Choose(The("Knittery"));
        Press("ProduceButton");
        Press("UnlockButton");
        BeGlad();
        RawMaterial::GiveToPlayer("Wool", 400, {});
        RawMaterial::GiveToPlayer("Yarn", 90, {});
        for (int step = 0; step < ProductRecipe::StepCount; ++step) Press("Main");
        BeGlad();
        Close();
    }
    void Recolour(const Shared<Alpaca>& alpaca) {
        ChangeCounter("ColorPigment", 300);
        Bus::TriggerEventGeneric(EventName::OpenAlpacaEditingPanel, {EventArgSpec(alpaca)});
        game->Run(0.6);
        game->Find("Palette").Find("Tin1")->Get<Button>()->Click();
        game->Find("AlpacaEditing").Get<UI_AlpacaEditor>()->BuyAndApplyReskin();
        game->Run(1);
        Close();
    }
    void Sell(const Shared<Alpaca>& alpaca) {
        Bus::TriggerEventGeneric(EventName::OpenAlpacaUI, {EventArgSpec(alpaca)});
        game->Run(0.6);
        Press("SellButton");
        Press("Main");
        Close();
    }
    void OpenAChest() {
        LootboxItem::Create(0, 1, "Mystery Box", true, Me, 1);
        Bus::TriggerEvent(EventName::OpenLootboxUI);
        game->Run(0.6);
        Press("OpenButton");
        game->Run(8);
        Press("Main");
        game->Run(2);
        Close();
    }
    void SpeakGerman() {
        Bus::TriggerEvent(EventName::OpenSettingsUI);
        game->Run(0.6);
        game->Find("Language").Get<Dropdown>()->SetValue(int(OptionsSettings::LanguageOption::DE));
        game->Run(0.6);
        Close();
    }
};

}  // namespace

/// The phone dies after the first evening: all that was done is there on the next one.
TEST_F(TwoEvenings, ThroughTheScreens) {
    game.emplace(Vec2(1280, 720), home);
    ReadTheBook();
    NameTheFarm();
    BuildAKitchen();
    KnitSocks();
    ExampleAlpaca();  // came with three others
    const auto herd = Inventory::Instance().GetAlpacas(true, Me);
    ASSERT_EQ(herd.size(), 4u);
    const auto daisy = herd.front(), paco = herd.back();
    Recolour(daisy);
    const uint kept = daisy->UniqueID, sold = paco->UniqueID;
    const int look = daisy->GetStatID();
    Sell(paco);
    OpenAChest();
    SpeakGerman();
    game->Run(3);
    FileBasedPrefs::WaitForWriter();
    const int coins = Purse().AlpacaCoins, diamonds = Purse().PremiumCoins;
    const auto socks = Inventory::Instance().GetProducts(Me, true).size();
    EXPECT_GE(socks, 2u) << "the first ones, and those of the new level";
    game.reset();

    game.emplace(Vec2(1280, 720), home);
    clock::Sleep(20 * 3600);
    ReadTheBook();
    EXPECT_EQ(GetFarmName(), "Red Barn");
    EXPECT_EQ(texts::Language(), "de");
    EXPECT_EQ(Purse().AlpacaCoins, coins);
    EXPECT_EQ(Purse().PremiumCoins, diamonds);
    EXPECT_EQ(Inventory::Instance().GetProducts(Me, true).size(), socks);
    EXPECT_TRUE(The("Kitchen") && The("Kitchen")->IsBuilded);
    const auto again = Cast<Alpaca>(Inventory::Instance().GetItemByID(kept));
    ASSERT_TRUE(again);
    EXPECT_EQ(again->GetStatID(), look);
    EXPECT_FALSE(Cast<Alpaca>(Inventory::Instance().GetItemByID(sold)));  // the chest may have used his number
    Sell(again);
    EXPECT_FALSE(Inventory::Instance().GetItemByID(kept));
}

}  // namespace tundrel
