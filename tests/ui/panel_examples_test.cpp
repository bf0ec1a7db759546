#include <gtest/gtest.h>

#include <algorithm>
#include <string_view>

#include "core/event_bus.h"
#include "core/language_codes.h"
#include "core/loca_helper.h"
#include "core/texts.h"
#include "economy/base_ressources_manager.h"
#include "engine/app/headless.h"
#include "engine/app/scenes.h"
#include "engine/base/log.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"
#include "framework/panel_example.h"
#include "online/farm_name.h"
#include "support/new_farm.h"
#include "support/shorthands.h"
#include "ui/messages/ui_dialog_panel.h"
#include "ui/messages/ui_locked_video_panel.h"
#include "ui/messages/ui_message_panel.h"

namespace tundrel {

using namespace engine;

namespace {

/// A film lies over the panels and is none of them.
bool HasOpened(UI_Director& ui) { return !ui.IsOnTop(ui.InGameUIPanel) || ui.IsShown(ui.VideoAdPanel); }

struct FarmPanels : NewFarm {};

}  // namespace

/// Whoever adds a panel with its example is tested here.
TEST_F(FarmPanels, OpenWithTheirExampleAndClose) {
    for (const std::string& panel : PanelExample::Names()) {
        SCOPED_TRACE(panel);
        const log::Capture lines;
        PanelExample::Find(panel)->Open();
        game.Run(0.7);
        EXPECT_TRUE(HasOpened(Ui())) << "nothing has opened";
        for (const auto& text : Ui().currentActivePanel->object().GetAllInChildren<Text>())
            EXPECT_TRUE(text->Fits()) << text->object().Name() << ": " << text->GetText();
        Bus::TriggerEvent(EventName::CloseAllPanels);
        Bus::TriggerEventGeneric(EventName::SetupAdLocalVideo, {EventArg{}});
        game.Run(0.2);
        for (const auto& line : lines.lines()) EXPECT_NE(line.level, log::Level::Error) << line.text;
    }
}

TEST_F(FarmPanels, HaveRoomForTheWordsOfEveryLanguage) {
    for (const char* language : LanguageCodes) {
        texts::SetLanguage(language);
        for (const std::string& panel : PanelExample::Names()) {
            PanelExample::Find(panel)->Open();
            game.Run(0.1);
            for (const auto& text : Ui().currentActivePanel->object().GetAllInChildren<Text>())
                EXPECT_TRUE(text->Fits()) << panel << " in " << language << ": " << text->GetText();
            Bus::TriggerEvent(EventName::CloseAllPanels);
            Bus::TriggerEventGeneric(EventName::SetupAdLocalVideo, {EventArg{}});
            game.Run(0.1);
        }
    }
}

/// Some lead back to where one came from first, feasts and films go when they are over.
TEST_F(FarmPanels, GoWithThePhonesBackButton) {
    constexpr std::string_view MustBeAnswered[] = {"AcceptTOS", "AcceptToUnflagDeletion", "FarmName"};
    constexpr int Longest = 40;
    for (const std::string& name : PanelExample::Names()) {
        if (std::ranges::count(MustBeAnswered, name)) continue;
        SCOPED_TRACE(name);
        PanelExample::Find(name)->Open();
        game.Run(0.5);
        for (int presses = 0; presses < Longest && HasOpened(Ui()); ++presses) {
            game.Key("Escape");
            game.Run(1);
        }
        EXPECT_FALSE(HasOpened(Ui()));
        Bus::TriggerEvent(EventName::CloseAllPanels);
        game.Run(0.2);
    }
}

TEST_F(FarmPanels, StayBehindAFilm) {
    Bus::TriggerEvent(EventName::OpenSettingsUI);
    game.Run(0.5);
    PanelExample::Find("VideoAd")->Open();
    game.Run(UI_LockedVideoPanel::WaitingTime / 2);
    game.Key("Escape");
    game.Run(0.5);
    EXPECT_TRUE(Ui().IsShown(Ui().VideoAdPanel)) << "it isn't over yet";
    EXPECT_TRUE(Ui().IsOnTop(Ui().SettingsUIPanel));
    game.Run(UI_LockedVideoPanel::WaitingTime / 2);
    game.Key("Escape");
    game.Run(0.5);
    EXPECT_FALSE(Ui().IsShown(Ui().VideoAdPanel));
    EXPECT_TRUE(Ui().IsOnTop(Ui().SettingsUIPanel)) << "the player is where he came from";
}

/// As `./play --scene Dialog` does: with the farm's managers, but without its scene.
TEST(LonePanels, OpenWithTheirExample) {
    for (const std::string& panel : PanelExample::Names()) {
        if (!scenes::Exists("panels/" + panel)) continue;  // another example of the same panel
        SCOPED_TRACE(panel);
        const log::Capture lines;
        Headless game;
        game.Open("panels/" + panel);
        game.RunUntil([] {
            const auto ui = dynamic_cast<UI_Director*>(PanelNavigator::Instance.Get());
            return ui && ui->currentActivePanel && HasOpened(*ui);
        });
        game.Run(1.5);
        for (const auto& line : lines.lines())
            EXPECT_TRUE(line.level != log::Level::Error || line.text == "STATE SWITCH FALLBACK !") << line.text;
    }
}

/// The example for all panels: from its event to its close.
TEST_F(FarmPanels, AQuestionRunsItsActionOnceWhenItIsConfirmed) {
    int runs = 0;
    const auto ask = [&](int amount = 0) {
        Bus::TriggerEventGeneric(EventName::OpenValidationPopupPanel,
                                 {EventArgSpec([&] { ++runs; }, {.valueString = "Really?", .valueInt = amount})});
        game.Run(0.5);
    };
    ask();
    game.Expect("Question", "Really?");
    EXPECT_FALSE(Ui().CheckBaseState());
    game.Press("Cancel");
    game.Run(0.2);
    EXPECT_EQ(runs, 0);
    EXPECT_TRUE(Ui().CheckBaseState());

    ask(250);
    game.Expect("Gain", "+ 250");
    const auto confirm = game.Find("Main").Get<Button>();
    game.Press("Main");
    confirm->Click();
    EXPECT_EQ(runs, 1) << "however fast one taps";
    game.Run(0.2);
    EXPECT_TRUE(Ui().CheckBaseState());
}

TEST_F(FarmPanels, WhatIsMissingIsBoughtOnceForThePriceThatIsShown) {
    auto& manager = *BaseRessourcesManager::Instance;
    auto& purse = manager.PlayerPurse();
    purse.AlpacaCoins = 1000;
    const CostModul cost(2000, 0, 0, 0, 0, 0);
    const int price = manager.GetPremiumCost(ResourceType::AlpacaCoin, 1000);
    EXPECT_FALSE(manager.Pay(cost));
    UI_MessagePanel::ShowMissing(cost);
    game.Run(0.5);
    const auto buy = game.Find("BuyResourceButton").Get<Button>();
    game.Press("BuyResourceButton");
    buy->Click();
    EXPECT_EQ(purse.PremiumCoins, 100 - price);
    EXPECT_EQ(purse.AlpacaCoins, 2000);
    EXPECT_TRUE(manager.Pay(cost));
    EXPECT_EQ(purse.AlpacaCoins, 0);

    game.Run(0.2);
    UI_MessagePanel::ShowMissing(CostModul(10, 1000, 10, 10, 0, 0));
    game.Run(0.2);
    std::vector<std::string> bill;
    for (const Object* row : game.Find("CostElementParent").Children())
        if (row->IsActiveSelf()) bill.push_back(row->Find("Icon")->Get<Image>()->SpriteName());
    EXPECT_EQ(bill, (std::vector<std::string>{"icon-food", "icon-coin", "icon-wood", "item-Metal"}));

    UI_MessagePanel::ShowMissing(CostModul(1000000, 0, 0, 0, 0, 0));
    game.Run(1.2);
    game.Press("BuyResourceButton");
    game.Run(0.2);
    game.Expect("Title", LocaHelper::GetFeedbackMessageHeader("UpgradeStorageForMoreCapacity"));
    EXPECT_EQ(purse.AlpacaCoins, 0) << "no purse holds that much";
}

TEST_F(FarmPanels, TalkGoesOnWithEachTap) {
    std::string steps;
    const std::function<void()> end = [&] { steps += "end"; };
    const std::function<void(int)> step = [&](int left) { steps += std::to_string(left); };
    Bus::TriggerEventGeneric(EventName::OpenDialogUI,
                             {EventArgSpec(Dialog{.CharacterName = "Sam", .LocaKey = "Hello## there##  you"}),
                              EventArgSpec(end), EventArgSpec(step)});
    game.Frame();
    game.Expect("Words", "Hello");
    EXPECT_TRUE(Ui().CheckBaseState()) << "the farm goes on while somebody talks";
    game.Tap(640, 100);
    EXPECT_EQ(steps, "3") << "the first tap only shows all of it";
    game.Tap(640, 100);
    game.Expect("Words", "there");
    game.Run(1);
    game.Tap(640, 100);
    game.Expect("Words", " you");
    game.Run(1);
    game.Tap(640, 100);
    EXPECT_EQ(steps, "321end");
    EXPECT_TRUE(Ui().IsOnTop(Ui().InGameUIPanel));
    game.Run(1);  // the farm's own buttons come back

    const Vec2 shop = game.Find("ShopButton").Get<Rect>()->ScreenCenter();
    Bus::TriggerEventGeneric(EventName::OpenDialogUI, {EventArgSpec(Dialog{.LocaKey = "Bye!"})});
    game.Run(1);
    game.Tap(shop.x, shop.y);
    game.Run(0.7);  // the button has slid to where he taps
    game.Tap(shop.x, shop.y);
    game.Run(1);
    EXPECT_TRUE(Ui().IsOnTop(Ui().InGameUIPanel)) << "the tap too many was not meant for the shop below the paper";
    game.Tap(shop.x, shop.y);
    game.Run(0.5);
    EXPECT_TRUE(Ui().IsOnTop(Ui().PremiumShopPanel));

    SetFarmName("<b>Farm");
    EXPECT_EQ(UIDialogPanel::CheckMarkUp("{FARMNAME}, {FARMNAME}"), "<<b>Farm, <<b>Farm");
}

}  // namespace tundrel
