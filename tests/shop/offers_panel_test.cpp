#include <algorithm>

#include "core/event_bus.h"
#include "core/file_based_prefs.h"
#include "core/loca_helper.h"
#include "core/save_owners.h"
#include "core/unbiased_time.h"
#include "economy/base_ressources_manager.h"
#include "economy/progress_manager.h"
#include "engine/scene/world.h"
#include "engine/services/services.h"
#include "farm/dress/style_factory.h"
#include "framework/panel_example.h"
#include "items/inventory.h"
#include "items/kinds/alpaca.h"
#include "items/kinds/booth.h"
#include "items/kinds/decoration.h"
#include "items/kinds/goods.h"
#include "shop/in_app_purchasing_store.h"
#include "shop/offers/alpaca_of_the_day.h"
#include "shop/offers/farm_look_pack.h"
#include "shop/offers/offer_packs.h"
#include "shop/offers/ui_special_offer_panel.h"
#include "shop/special_offer_manager.h"
#include "support/new_farm.h"
#include "support/shorthands.h"

namespace tundrel {

using namespace engine;

namespace {

struct OffersPanel : NewFarm {
    static UI_SpecialOfferPanel& Panel() { return *world::Find<UI_SpecialOfferPanel>(); }
    static bool IsOpen() { return bool(world::Find<UI_SpecialOfferPanel>()); }
    static int Diamonds() { return BaseRessourcesManager::Instance->PlayerPurse().PremiumCoins; }

    void Open(const std::string& offer) {
        PanelExample::Find(offer.empty() ? "SpecialOffer" : "SpecialOffer-" + offer)->Open();
        game.Run(0.7);
    }
    void MakePlaceForOneMore() {
        while (!AlpacaOfTheDay::HasPlace())
            Inventory::Instance().GetAlpacas(false, InventoryOwner::Me).back()->Delete();
    }
};

}  // namespace

TEST_F(OffersPanel, LeadsFromOneToTheNextAndRoundAgain) {
    Open("");
    const int count = int(Panel().OfferItemsUsed.size());
    ASSERT_GT(count, 3);
    const std::string first = game.TextOf("Title");
    Picture("offers-starter");
    game.Press("NextOffer");
    game.Press("NextOffer");  // the next one is still on its way
    game.Run(0.8);
    EXPECT_NE(game.TextOf("Title"), first);
    game.Drag({200, 300}, {400, 300}, 0.2);
    game.Run(0.8);
    EXPECT_EQ(game.TextOf("Title"), first);
    for (int i = 0; i < count; ++i) {
        Picture("offers-" + std::to_string(i));
        game.Press("NextOffer");
        game.Run(0.8);
    }
    EXPECT_EQ(game.TextOf("Title"), first);
}

TEST_F(OffersPanel, APackIsHandedOutAsItWasShown) {
    Open("Big");
    auto& line = dynamic_cast<LocalPublisher&>(*Services::Get().publisher).GetLine();
    const int before = Diamonds();
    line.SetDelay(0.5);
    line.CancelNext();
    game.Press("Take");
    game.Run(0.3);
    Picture("offers-paying");
    game.Run(0.5);
    ASSERT_TRUE(IsOpen()) << "he thought better of it";
    EXPECT_EQ(Diamonds(), before);

    line.SetDelay(0);
    const int patches = offer_packs::BigPack::PatchesCount();
    const auto fabric = [] { return Inventory::Instance().GetFirstItem("Magic Fabric"); };
    const int hadPatches = fabric() ? int(fabric()->Level()) : 0;
    game.Press("Take");
    game.Run(0.3);
    EXPECT_FALSE(IsOpen());
    EXPECT_EQ(Diamonds(), before + 2000);
    EXPECT_EQ(int(fabric()->Level()), hadPatches + patches);
    game.Run(1.2);
    Picture("offers-taken");
    EXPECT_EQ(std::ranges::count(SpecialOfferManager::Instance->GetAvailableOffers(), OfferType::BigPack), 0);
    EXPECT_EQ(offer_packs::BigPack::RoundedPatches(23), 1100);
}

TEST_F(OffersPanel, AnAlpacaTakesOneVoucherAndOnlyWhereThereIsPlace) {
    PremiumItem::Create(0, 1, AlpacaOfTheDay::Voucher, 2, true, InventoryOwner::Me);
    const auto vouchers = [] { return Inventory::Instance().GetCountByType(AlpacaOfTheDay::Voucher); };
    Open("Alpaca");
    const auto friendly = AlpacaOfTheDay::Get();
    ASSERT_TRUE(friendly);
    Picture("offers-alpaca");
    while (AlpacaOfTheDay::HasPlace()) {
        const auto view = Customview{Inventory::Instance().GetRandomLookByRarity(Rarity::common)};
        Alpaca::Create(0, 1, std::string(Alpaca::ADAULT_KEY), true, view, InventoryOwner::Me);
    }
    game.Press("TakeForVoucher");
    game.Run(0.6);
    EXPECT_EQ(vouchers(), 2);
    EXPECT_EQ(friendly->Owner(), InventoryOwner::Offers);

    Bus::TriggerEvent(EventName::CloseAllPanels);
    MakePlaceForOneMore();
    game.Run(0.3);
    Open("Alpaca");
    game.Press("TakeForVoucher");
    game.Run(0.3);
    EXPECT_EQ(vouchers(), 1);
    EXPECT_EQ(friendly->Owner(), InventoryOwner::Me);
    EXPECT_FALSE(AlpacaOfTheDay::TakeForVoucher()) << "there is only one a day";
    EXPECT_EQ(vouchers(), 1);
    game.Run(1.5);
    Picture("offers-moved-in");
}

/// First he had no place for the alpaca of the day, and then he looked at the booth more closely.
TEST_F(OffersPanel, WhatWasBoughtIsNotOnOfferAgain) {
    const auto leave = [&] {
        game.Run(1);
        game.Key("Escape");
        game.Run(1);
    };
    Open("Alpaca");
    const std::string alpaca = game.TextOf("Title");
    while (AlpacaOfTheDay::HasPlace())
        Alpaca::Create(0, 1, std::string(Alpaca::ADAULT_KEY), true, Customview{}, InventoryOwner::Me);
    game.Press("Take");
    leave();
    EXPECT_EQ(game.TextOf("Title"), alpaca);
    Panel().ShowOffer(OfferType::GoldenBooth);
    game.Run(0.7);
    const std::string booth = game.TextOf("Title");
    game.Press("Explain");
    leave();
    EXPECT_EQ(game.TextOf("Title"), booth);
    game.Press("Take");
    game.Run(5);
    ASSERT_FALSE(IsOpen());
    Bus::TriggerEvent(EventName::OpenSpecialOfferPanel);
    game.Run(1);
    EXPECT_EQ(std::ranges::count(Panel().OfferItemsUsed, OfferType::GoldenBooth,
                                 [](const auto& offer) { return offer->OfferType(); }),
              0);
}

/// The sale was the last one in the row that somebody looked at.
TEST_F(OffersPanel, WhatIsOverGoesWhileOneLooksAtIt) {
    Open("Love");
    const auto last = Panel().OfferItemsUsed.size();
    Bus::TriggerEvent(EventName::CloseAllPanels);
    ProgressManager::Instance->ChangeValue(FilterCategory::Time, offer_packs::AlpacaLove::Product, 1);
    game.Run(0.3);
    Open("Sale");
    EXPECT_EQ(Panel().OfferItemsUsed.size(), last - 1);
    const std::string sale = game.TextOf("Title");
    auto save = FileBasedPrefs::Load<SpecialOfferSave>("SPOK").value();
    save.SSTS = UnbiasedTime::GetNetworkTime().Ticks + DateTime::PerSecond;
    FileBasedPrefs::Store("SPOK", save, false);
    SaveOwners::Call("SPOK", false);
    game.Run(1.5);
    ASSERT_TRUE(IsOpen());
    EXPECT_NE(game.TextOf("Title"), sale);
    EXPECT_EQ(Panel().OfferItemsUsed.size(), last - 2);
}

/// The finger was on its way to the offer before.
TEST_F(OffersPanel, TheNextOneIsNotBoughtForTheOneThatHasJustEnded) {
    Open("Sale");
    const std::string wanted = game.TextOf("Title");
    auto save = FileBasedPrefs::Load<SpecialOfferSave>("SPOK").value();
    save.SSTS = UnbiasedTime::GetNetworkTime().Ticks + DateTime::PerSecond;
    FileBasedPrefs::Store("SPOK", save, false);
    SaveOwners::Call("SPOK", false);
    game.RunUntil([&] { return game.TextOf("Title") != wanted; }, 3);
    const std::string next = game.TextOf("Title");
    game.Press("Take");
    game.Run(0.5);
    EXPECT_EQ(game.TextOf("Title"), next) << "still there to be read";
    game.Run(0.6);
    game.Press("Take");
    game.Run(0.5);
    EXPECT_FALSE(IsOpen());
}

TEST_F(OffersPanel, AGoldenBoothIsPutUpAtOnce) {
    Open("Booth");
    const int gain = std::stoi(game.TextOf("PowerText"));
    EXPECT_GT(gain, 0);
    const auto booth = Inventory::Instance().OwnBooth();
    EXPECT_FALSE(booth->IsGolden());
    const auto shown = offer_packs::GoldenBooth::Preview()->CombatStats();
    game.Press("Explain");
    game.Run(0.5);
    EXPECT_TRUE(Ui().IsOnTop(Ui().ItemUIPanel));
    Picture("offers-booth-explained");
    Bus::TriggerEvent(EventName::ScreenCancel);
    game.Run(0.5);
    EXPECT_EQ(std::stoi(game.TextOf("PowerText")), gain) << "back at the same offer";
    game.Press("Take");
    game.Run(1.2);
    EXPECT_TRUE(booth->IsGolden());
    EXPECT_EQ(booth->GetEquippedCombatStats(), shown) << "the one that he was shown";
    Picture("offers-booth-taken");
    EXPECT_EQ(std::ranges::count(SpecialOfferManager::Instance->GetAvailableOffers(), OfferType::GoldenBooth), 0);
}

TEST_F(OffersPanel, AFullTeamIsComparedWithTheNewcomer) {
    SendTeamToBooth();
    Open("Alpaca");
    const std::string name = game.TextOf("Title");
    game.Press("Compare");
    game.Run(0.5);
    Picture("offers-alpaca-compared");
    EXPECT_NE(game.TextOf("Title"), name);
    game.Drag({500, 300}, {200, 300}, 0.2);
    game.Run(0.8);
    game.Press("Close");  // back to the offer, not out
    game.Run(0.3);
    EXPECT_EQ(game.TextOf("Title"), name);
}

TEST_F(OffersPanel, ALookIsTriedOnAndLeftWithTheSheet) {
    Open("Look");
    Picture("offers-look");
    const auto& pack = *std::ranges::find_if(FarmLookPack::All(), [&](const auto& one) {
        return LocaHelper::GetIAPLoca(one.product) == game.TextOf("Title");
    });
    const auto isWorn = [&] {
        return std::ranges::all_of(pack.skins, [](const char* skin) {
            return StyleFactory::Instance->IsSelected(StyleFactory::Instance->GetCategoryBySkinKey(skin), skin);
        });
    };
    EXPECT_TRUE(isWorn()) << "beside the sheet already";
    game.Press("NextOffer");
    game.Run(0.8);
    EXPECT_FALSE(isWorn());
    game.Press("PreviousOffer");
    game.Run(0.8);
    game.Press("Look");
    game.Run(1.5);
    EXPECT_TRUE(isWorn());
    Picture("offers-look-closer");
    Bus::TriggerEvent(EventName::CloseAllPanels);
    game.Run(0.5);
    EXPECT_FALSE(isWorn());

    Open("Look");
    game.Press("Look");
    game.Run(0.6);
    game.Press("TakeLook");
    game.Run(2);
    EXPECT_FALSE(IsOpen());
    EXPECT_TRUE(isWorn());
    for (const char* skin : pack.skins) EXPECT_TRUE(SkinningSave::Load().Owns(skin));
    EXPECT_FALSE(pack.IsAllowed());
}

TEST_F(OffersPanel, OneComesByItselfOnceAndNeverOverSomethingElse) {
    Open("");
    Bus::TriggerEvent(EventName::CloseAllPanels);
    game.Run(0.3);
    constexpr int SpecialOffer = 2;
    Bus::TriggerEvent(EventName::OpenSettingsUI);
    Ui().TriggerDelayedStartupFeatures(SpecialOffer);
    game.Run(3);
    EXPECT_FALSE(IsOpen()) << "the player has opened something else";
    Bus::TriggerEvent(EventName::CloseAllPanels);
    game.Run(0.3);
    for (const bool comes : {true, false}) {
        Ui().TriggerDelayedStartupFeatures(SpecialOffer);
        game.Run(3);
        EXPECT_EQ(IsOpen(), comes);
        if (comes) EXPECT_EQ(Panel().OfferItemsUsed.size(), 1u);
        Bus::TriggerEvent(EventName::CloseAllPanels);
        game.Run(0.3);
    }
}

}  // namespace tundrel
