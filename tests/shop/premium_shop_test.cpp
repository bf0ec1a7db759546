#include "core/event_bus.h"
#include "core/file_based_prefs.h"
#include "core/lessons.h"
#include "core/loca_helper.h"
#include "core/save_owners.h"
#include "core/unbiased_time.h"
#include "economy/base_ressources_manager.h"
#include "economy/open_shop.h"
#include "economy/progress_manager.h"
#include "engine/app/loop.h"
#include "engine/scene/world.h"
#include "engine/services/services.h"
#include "engine/ui/button.h"
#include "engine/ui/on_screen.h"
#include "framework/panel_example.h"
#include "game/game_data_manager.h"
#include "items/inventory.h"
#include "items/kinds/building.h"
#include "items/most_alpacas.h"
#include "online/google_mobile_ads_manager.h"
#include "shop/in_app_purchasing_store.h"
#include "shop/special_offer_manager.h"
#include "shop/ui_premium_shop.h"
#include "support/new_farm.h"
#include "support/shorthands.h"
#include "tutorials/tutorial_manager.h"
#include "ui/characters/widgets/counter_item.h"

namespace tundrel {

using namespace engine;

namespace {

struct PremiumShop : NewFarm {
    BaseRessourcesManager::Purse& purse = BaseRessourcesManager::Instance->PlayerPurse();

    void Open(const char* example = "PremiumShop") {
        PanelExample::Find(example)->Open();
        game.Run(1);
    }
    void Press(const std::string& element) {
        game.Press(element);
        game.Run(0.5);
    }
    /// As fast as no finger is.
    void PressTwice(const std::string& element) {
        const auto button = game.Find(element).Get<Button>();
        game.Press(element);
        button->Click();
        game.Run(0.5);
    }
    bool IsChosen(const std::string& tab) { return game.Find(tab).Get<Toggle>()->IsOn(); }
};

}  // namespace

TEST_F(PremiumShop, AFillIsPaidOnceForThePriceThatWasSeen) {
    purse = {500, 1000, 100, 0, 0};
    Open("PremiumShop-Supplies");
    const std::string price = game.TextOf("SupplyFood/Tenth/Amount");
    const int before = purse.Food, tenth = purse.GetFoodLimit() / 10;
    Press("SupplyFood/Tenth");
    EXPECT_EQ(purse.Food, before) << "he is asked first";
    PressTwice("ValidationPopup/Main");
    EXPECT_EQ(purse.Food, before + tenth);
    EXPECT_EQ(std::to_string(500 - purse.PremiumCoins), price);
    EXPECT_TRUE(Ui().IsOnTop(Ui().PremiumShopPanel));
}

TEST_F(PremiumShop, AFullStorageHasNothingToSell) {
    purse = {500, purse.GetAlpacaCoinLimit(), 100, 0, 0};
    Open("PremiumShop-Supplies");
    Bus::TriggerEventGeneric(EventName::PremiumShopFreeHint, {EventArg{.valueString = "Food", .valueBool = true}});
    game.Run(0.3);
    Picture("shop-full");
    EXPECT_FALSE(world::FindByName("SupplyAlpacaCoin")->Find("Offers")->IsActive());
    EXPECT_FALSE(world::FindByName("SupplyMetal")->IsActive()) << "there is none of it yet";
    EXPECT_TRUE(game.Find("SupplyFood/Film").Find("Hint")->IsActive());
    Press("SupplyFood/Half");
    Press("ValidationPopup/Main");
    EXPECT_GT(purse.Food, 100);
}

TEST_F(PremiumShop, EachThingOnTheStoragesShelfIsATenthOfIt) {
    const auto things = [&] {
        const auto shelf = world::FindByName("SupplyFood")->Find("Shelf");
        int count = 0;
        for (const auto& picture : shelf->GetAllInChildren<Image>()) count += picture->object().Name() == "Icon";
        return count;
    };
    purse = {500, 1000, purse.GetFoodLimit() * 32 / 100, 0, 0};
    Open("PremiumShop-Supplies");
    EXPECT_EQ(things(), 3);
    EXPECT_TRUE(game.Find("SupplyFood/Tenant").IsActive());
    Press("SupplyFood/Half");
    Press("ValidationPopup/Main");
    game.Run(1);
    EXPECT_EQ(things(), 8);
    EXPECT_FALSE(world::FindByName("SupplyFood")->Find("Tenant")->IsActive()) << "its board is needed";
}

TEST_F(PremiumShop, OfManySuppliesOneIsLookedAt) {
    Inventory::Instance().GetStorage()->ChangeLevel(5);
    purse = {500, purse.GetAlpacaCoinLimit() / 2, 0, purse.GetWoodLimit(), 1};
    Open("PremiumShop-Supplies");
    const auto open = [] {
        std::string names;
        for (const char* name : {"SupplyAlpacaCoin", "SupplyFood", "SupplyWood", "SupplyMetal"})
            if (!world::FindByName(name)->Find("Look")->IsActive()) names += name;
        return names;
    };
    EXPECT_EQ(open(), "SupplyFood") << "the emptiest";
    Press("SupplyMetal/Look");
    EXPECT_EQ(open(), "SupplyMetal");
    Bus::TriggerEventGeneric(EventName::PremiumShopFreeHint, {EventArg{.valueString = "Food", .valueBool = true}});
    game.Run(0.3);
    EXPECT_TRUE(game.Find("SupplyFood/Film").Find("Hint")->IsActive());
    Press("SupplyFood/Half");
    Press("ValidationPopup/Main");
    EXPECT_GT(purse.Food, 0);
}

TEST_F(PremiumShop, AnOfferThatIsAloneHasTheWholeShelf) {
    Open("PremiumShop-Offers");
    EXPECT_TRUE(game.Find("StarterAlone").IsActive());
    EXPECT_FALSE(world::FindByName("Starter")->IsActive());
    EXPECT_FALSE(world::FindByName("Guest")->IsActive()) << "somebody stands before the shelf already";
    Press("DiamondsTab");
    game.Run(1);
    EXPECT_TRUE(game.Find("Guest").IsActive());
}

TEST_F(PremiumShop, WhatHasNoRoomAnyMoreIsNotPaid) {
    purse = {500, 1000, 100, 0, 0};
    Open("PremiumShop-Supplies");
    Press("SupplyFood/Tenth");
    purse.Food = purse.GetFoodLimit();  // the kitchen was quicker
    PressTwice("ValidationPopup/Main");
    EXPECT_EQ(purse.PremiumCoins, 500);
}

TEST_F(PremiumShop, WhoHasTooFewDiamondsIsLedToTheirShelf) {
    purse = {0, 1000, 100, 0, 0};
    OpenPremiumShop({ShopLayer::Ressources}, "Resource Redirect");
    game.Run(1);
    game.Press("SupplyFood/Half");
    game.Run(0.5);
    game.Expect("Message/Title", LocaHelper::GetFeedbackMessageHeader("ShopIsClosed"));
    Bus::TriggerEvent(EventName::CloseAllPanels);
    game.Run(0.2);

    Open("PremiumShop-Supplies");
    EXPECT_TRUE(IsChosen("SuppliesTab"));
    game.Press("SupplyFood/Half");
    game.Run(1);
    EXPECT_TRUE(IsChosen("DiamondsTab"));
    EXPECT_FALSE(Ui().IsShown(Ui().ValidationPopupPanel));
    EXPECT_EQ(purse.Food, 100);
}

TEST_F(PremiumShop, TheTabsFollowTheFinger) {
    Open();
    EXPECT_TRUE(IsChosen("DiamondsTab"));
    game.Drag({1200, 300}, {100, 300}, 1);
    game.Drag({1200, 300}, {500, 300}, 1);
    game.Run(1);
    EXPECT_FALSE(IsChosen("DiamondsTab"));
    for (int i = 0; i < 4; ++i) game.Drag({1200, 300}, {100, 300}, 0.2);
    game.Run(2);
    EXPECT_TRUE(IsChosen("OffersTab"));
    game.Press("DiamondsTab");
    game.Run(1);
    EXPECT_TRUE(IsChosen("DiamondsTab"));
}

TEST_F(PremiumShop, ATabFillsTheWindowHoweverTheShelfIsLetGo) {
    Open("PremiumShop-Berries");
    const auto edges = [](const char* card) {
        const auto rect = world::FindByName(card)->Get<Rect>();
        return std::pair(rect->ToScreen(rect->Local().min).x, rect->ToScreen(rect->Local().max()).x);
    };
    const auto isAlone = [&] {
        return edges("SupplyFood").second <= 0 && edges("Berries1").first > 0 && edges("Berries50").second < 1280 &&
               edges("Cat").first >= 1280;
    };
    EXPECT_TRUE(isAlone());
    game.Drag({800, 300}, {500, 300}, 1, 0.3);
    game.Run(1);
    EXPECT_TRUE(isAlone());
    EXPECT_TRUE(IsChosen("BerriesTab"));
}

TEST_F(PremiumShop, ADayHasOneFilmForEachSupply) {
    purse = {0, 1000, 100, 0, 0};
    GoogleMobileAdsManager::Instance->InitAds();
    Open("PremiumShop-Supplies");
    const auto give = [&] {
        dynamic_cast<LocalAds&>(*Services::Get().ads).SetFilms(1);
        Press("SupplyFood/Film");
    };
    give();
    const int once = purse.Food;
    game.Run(2);
    Picture("shop-film-seen");
    EXPECT_EQ(once, 100 + purse.GetFoodLimit() / 20);
    EXPECT_EQ(ProgressManager::Instance->GetRawValue("CFRES").AllTimeCollectedAmount(), 1);
    give();
    EXPECT_EQ(purse.Food, once);
    game.Pause();
    game.Resume(86400);
    game.Run(0.5);
    give();
    EXPECT_GT(purse.Food, once);
}

TEST_F(PremiumShop, TheDaysFilmWaitsUntilThereIsRoom) {
    const int gift = purse.GetFoodLimit() / 20, full = purse.GetFoodLimit();
    purse = {0, 1000, full - gift + 1, 0, 0};
    GoogleMobileAdsManager::Instance->InitAds();
    dynamic_cast<LocalAds&>(*Services::Get().ads).SetFilms(1);
    Open("PremiumShop-Supplies");
    Picture("shop-film-without-room");
    Press("SupplyFood/Film");
    EXPECT_EQ(purse.Food, full - gift + 1);
    --purse.Food;
    Press("SupplyFood/Film");
    EXPECT_EQ(purse.Food, full);
}

TEST_F(PremiumShop, BerriesCostTicketsOrDiamonds) {
    purse.PremiumCoins = 15;
    ChangeCounter("Auction Tickets", 10 - CounterAmount("Auction Tickets"));
    const auto berries = [] { return Inventory::Instance().GetCountByType("PowerBonbon"); };
    const int before = berries();
    Open("PremiumShop-Berries");
    PressTwice("Berries1/ForTickets");
    EXPECT_EQ(berries(), before + 1) << "a double tap buys one";
    EXPECT_EQ(CounterAmount("Auction Tickets"), 0);
    PressTwice("Berries1/ForTickets");
    PressTwice("Berries1/ForDiamonds");
    EXPECT_EQ(purse.PremiumCoins, 15) << "he is asked first";
    const std::string question = game.TextOf("ValidationPopup/Question");
    for (const std::string& told : {LocaHelper::GetItemName("PowerBonbon") + " x1", std::string("15")})
        EXPECT_NE(question.find(told), std::string::npos) << question;
    Press("ValidationPopup/Main");
    EXPECT_EQ(berries(), before + 2);
    EXPECT_EQ(purse.PremiumCoins, 0);
}

TEST_F(PremiumShop, APetIsBoughtOnceAndLivesOnTheFarm) {
    purse.PremiumCoins = 1000;
    Open("PremiumShop-Pets");
    Press("Cat/Adopt");
    game.Press("ValidationPopup/Cancel");
    game.Run(0.5);
    EXPECT_EQ(purse.PremiumCoins, 1000);
    Press("Cat/Adopt");
    PressTwice("ValidationPopup/Main");
    EXPECT_EQ(purse.PremiumCoins, 550);
    EXPECT_TRUE(Ui().IsOnTop(Ui().InGameUIPanel)) << "the farm shows who has come";
    game.Run(5);
    EXPECT_TRUE(world::FindByName("Cat") || Inventory::Instance().GetFirstItem("Cat"));

    Open("PremiumShop-Pets");
    Picture("shop-cat-owned");
    game.Press("Cat/Call");
    game.Run(1);
    EXPECT_EQ(purse.PremiumCoins, 550);
}

/// What a card promises is what its pack gives.
TEST_F(PremiumShop, APackGivesWhatItsCardSays) {
    Open();
    for (const char* pack : {"Pack1", "Pack2", "Pack3", "Pack4", "Pack5", "StarterAlone"}) {
        const bool isAlone = pack == std::string("StarterAlone");
        std::string promised = game.TextOf(std::string(pack) + (isAlone ? "/Diamonds/Amount" : "/Diamonds"));
        std::erase(promised, ' ');
        const int before = purse.PremiumCoins;
        game.Find(std::string(pack) + "/Buy").Get<Button>()->Click();
        game.Run(0.5);
        EXPECT_EQ(std::to_string(purse.PremiumCoins - before), promised) << pack;
    }
    EXPECT_FALSE(world::FindByName("StarterAlone")->IsActive()) << "there is one for everybody";
    EXPECT_FALSE(world::FindByName("Paying")->IsActive());
}

TEST_F(PremiumShop, ASaleGivesWhatItPromises) {
    const auto end = UnbiasedTime::GetNetworkTime().AddSeconds(3600).Ticks;
    FileBasedPrefs::Store(SpecialOfferManager::SPECIAL_OFFER_SAVE, SpecialOfferSave{.SSTS = end}, true);
    SaveOwners::Call(SpecialOfferManager::SPECIAL_OFFER_SAVE, false);
    Open();
    Picture("shop-sale");
    game.Expect("Pack1/Diamonds", "260");
    EXPECT_TRUE(world::FindByName("Sale")->IsActive());
    for (const Vec2 screen : {Vec2(1024, 768), Vec2(1280, 720)}) {
        app::SetScreen(screen, {Vec2(0), screen});
        game.Run(0.5);
        for (const std::string pack : {"Pack1", "Pack3", "Pack5"}) {
            const Box badge = *ui::AreaOf(game.Find(pack + "/More")), much = *ui::AreaOf(game.Find(pack + "/Diamonds"));
            EXPECT_TRUE(badge.max().x < much.min.x || badge.min.y > much.max().y)
                << pack << " hides how many there are";
        }
    }
    const int before = purse.PremiumCoins;
    Press("Pack1/Buy");
    EXPECT_EQ(purse.PremiumCoins, before + 260);
}

TEST_F(PremiumShop, WhoThinksBetterOfItGoesOn) {
    Open();
    dynamic_cast<LocalPublisher&>(*Services::Get().publisher).GetLine().CancelNext();
    const int before = purse.PremiumCoins;
    Press("Pack1/Buy");
    EXPECT_EQ(purse.PremiumCoins, before);
    Press("Pack1/Buy");
    EXPECT_EQ(purse.PremiumCoins, before + 200);
}

/// The event's pack can be had once, also when it is paid while no shop is open.
TEST_F(PremiumShop, AnEventsPackClosesItsGateWhereverItIsHandedOut) {
    const auto now = UnbiasedTime::GetNetworkTime();
    PremiumShopSave::Change([&](auto& gates) {
        gates.UpdateTimeGateEvent({.EventKey = "PremiumUseable",
                                   .StartTick = now.AddSeconds(-60).Ticks,
                                   .EndTick = now.AddSeconds(7200).Ticks},
                                  now);
    });
    Open();
    EXPECT_FALSE(world::FindByName("Loud")->IsActive()) << "nobody has told him what it is good for";
    TutorialManager::Instance->tutorialSave.completedTutorials.push_back(int(Lesson::PremiumUseable));
    Open("PremiumShop-Offers");
    Picture("shop-two-offers");
    EXPECT_TRUE(world::FindByName("Loud")->IsActive());
    Bus::TriggerEvent(EventName::CloseAllPanels);
    game.Run(0.2);
    InAppPurchasingStore::Instance->Buy("com.quillmere.tundrel.diamonduseablespackage1", {});
    game.Run(0.5);
    EXPECT_TRUE(PremiumShopSave::Load().GetTimeGateEvent("PremiumUseable")->IsPurchased);
    Open();
    EXPECT_FALSE(world::FindByName("Loud")->IsActive());
}

TEST_F(PremiumShop, ANewGameForgetsWhatWasUsedToday) {
    Open();
    PremiumShopSave::Change([](auto& gates) { gates.AddActivated("FreeFood"); });
    EXPECT_TRUE(UI_PremiumShop::Instance->Gates().CheckAllreadyPressed("FreeFood"));
    SaveOwners::Call(PremiumShopSave::PREMIUMSHOP_KEY, true);
    EXPECT_FALSE(UI_PremiumShop::Instance->Gates().CheckAllreadyPressed("FreeFood"));
    EXPECT_NE(PremiumShopSave::Load().ResetDailySaveTick, 0);
}

// --- Certificates, and the stall on the map

TEST_F(PremiumShop, CertificatesAreEarnedOneAfterTheOther) {
    Bus::TriggerEvent(EventName::OpenCertificatePanel);
    game.Run(1);
    purse.PremiumCoins = 120;
    const int places = Inventory::Instance().GetAlpacaSize();
    for (const char* later : {"Certificate2", "Certificate5"})  // however somebody gets there
        world::FindByName(later)->Find("Earn")->Get<Button>()->OnClick.Raise();
    game.Run(0.5);
    EXPECT_FALSE(Ui().IsShown(Ui().ValidationPopupPanel));

    Press("Certificate1/Earn");
    Picture("certificate-question");
    EXPECT_NE(game.TextOf("ValidationPopup/Question").find("four stables are at level 5"), std::string::npos);
    PressTwice("ValidationPopup/Main");
    EXPECT_EQ(purse.PremiumCoins, 70);
    EXPECT_EQ(Inventory::Instance().GetAlpacaSize(), places + 1);
    game.Run(2);
    game.Press("Certificate2/Earn");  // 100
    game.Run(1);
    EXPECT_TRUE(Ui().IsOnTop(Ui().PremiumShopPanel));
    EXPECT_EQ(purse.PremiumCoins, 70);
}

TEST_F(PremiumShop, ACertificateThatGivesNothingIsNotSold) {
    purse.PremiumCoins = 5000;
    Bus::TriggerEvent(EventName::OpenCertificatePanel);
    game.Run(1);
    Press("Certificate1/Earn");
    while (Inventory::Instance().GetAlpacaSize() < MostAlpacas)  // the builders were quicker
        Building::Create(0, 5, "Stable", true, InventoryOwner::Me)->IsBuilded = true;
    PressTwice("ValidationPopup/Main");
    EXPECT_EQ(purse.PremiumCoins, 5000);
    Bus::TriggerEvent(EventName::UpdateResourceUI);
    EXPECT_FALSE(world::FindByName("Certificate1")->Find("Earn")->IsActive());
    game.Expect("FullWords", LocaHelper::GetPhrase("NoMorePlacesForAlpacas"));
}

TEST_F(PremiumShop, GrannySellsOnceForEachTap) {
    purse.PremiumCoins = 0;
    ChangeCounter("Auction Tickets", 50 - CounterAmount("Auction Tickets"));
    const int before = Inventory::Instance().GetCountByType("PowerBonbon");
    Bus::TriggerEvent(EventName::OpenWorldShopPanel);
    game.Run(1);
    PressTwice("One/ForTickets");
    EXPECT_EQ(Inventory::Instance().GetCountByType("PowerBonbon"), before + 1);
    EXPECT_EQ(CounterAmount("Auction Tickets"), 40);
    game.Press("Five/ForTickets");  // 45
    game.Run(1);
    EXPECT_TRUE(Ui().IsOnTop(Ui().PremiumShopPanel));
    EXPECT_EQ(CounterAmount("Auction Tickets"), 40);
}

}  // namespace tundrel
