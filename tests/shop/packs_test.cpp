#include <gtest/gtest.h>

#include "core/date_time.h"
#include "core/event_bus.h"
#include "core/loca_helper.h"
#include "core/save_owners.h"
#include "core/unbiased_time.h"
#include "engine/services/services.h"
#include "game.h"
#include "items/item.h"
#include "items/kinds/alpaca.h"
#include "shop/in_app_purchasing_store.h"
#include "shop/offers/alpaca_of_the_day.h"
#include "shop/special_offer_manager.h"

namespace tundrel {

using namespace engine;

namespace {

const std::string Prefix = "com.quillmere.tundrel.";

struct Reader : Component {
    std::string said;
    void Hear(const EventArgs& message) { said = message[0].valueString; }
};

struct Packs : testing::Test {
    Game game;

    LocalPublisher& Publisher() { return dynamic_cast<LocalPublisher&>(*Services::Get().publisher); }
    int Diamonds() { return game.purse().PlayerPurse().PremiumCoins; }
    int Count(const std::string& counter) { return game.progress().GetRawValue(counter).AllTimeCollectedAmount(); }
    int Tickets() {
        const auto tickets = game.inventory().GetFirstItem("Auction Tickets");
        return tickets ? int(tickets->Level()) : 0;
    }
    /// 1 when he has it, 0 when not, -1 before the answer.
    int Buy(const std::string& pack) {
        int answer = -1;
        InAppPurchasingStore::Instance->Buy(Prefix + pack, {}, [&](bool hasIt) {
            EXPECT_EQ(answer, -1) << "answered twice";
            answer = hasIt;
        });
        PlayFrames(5);
        return answer;
    }
};

}  // namespace

TEST_F(Packs, AreCountedWithTheirGoods) {
    const int before = Diamonds();
    EXPECT_FALSE(InAppPurchasingStore::IsPurchaser());
    EXPECT_EQ(Buy("diamondpackage2"), 1);
    EXPECT_EQ(Diamonds(), before + 750);
    EXPECT_EQ(Buy("starterpackage02"), 1);
    EXPECT_EQ(Diamonds(), before + 2250);
    EXPECT_EQ(Tickets(), 500);
    EXPECT_EQ(Count("DP2"), 1);
    EXPECT_EQ(Count(Prefix + "starterpackage02"), 1);
    EXPECT_EQ(Count("IAP_Purchase"), 2);
    EXPECT_TRUE(Publisher().Payments().empty());
}

TEST_F(Packs, NothingIsHandedOutForNothing) {
    const int before = Diamonds();
    Publisher().GetLine().CancelNext();
    EXPECT_EQ(Buy("diamondpackage01"), 0);
    Publisher().GetLine().FailNext();
    EXPECT_EQ(Buy("diamondpackage01"), 0);
    EXPECT_EQ(Diamonds(), before);
    EXPECT_FALSE(InAppPurchasingStore::IsPurchaser());

    InAppPurchasingStore::Instance->Buy(Prefix + "diamondpackage01", {});
    EXPECT_EQ(Buy("diamondpackage01"), 0) << "a second tap while he is asked";
    EXPECT_EQ(Diamonds(), before + 200);
    Publisher().GetLine().LoseNext();
    EXPECT_EQ(Buy("diamondpackage01"), 1) << "it is paid, whatever he heard";
    EXPECT_EQ(Diamonds(), before + 400);
}

/// Killed after the payment, before the goods; and between the save and the receipt.
TEST_F(Packs, WhatWasPaidBeforeARestartIsHandedOutOnce) {
    const int before = Diamonds();
    Publisher().Buy(Prefix + "diamondpackage3");
    PlayFrames(2);
    game.Restart();
    EXPECT_EQ(Diamonds(), before);
    PlayFrames(30, 0.1);
    EXPECT_EQ(Diamonds(), before + 2000);
    EXPECT_TRUE(Publisher().Payments().empty());

    Publisher().Buy(Prefix + "diamondpackage3");
    PlayFrames(2);
    const std::string id = Publisher().Payments().front().id;
    FileBasedPrefs::SetString("PAIDS", R"({"handedOut":[")" + id + R"("],"inSale":[]})", true);  // an earlier version
    game.Restart();
    PlayFrames(30, 0.1);
    EXPECT_EQ(Diamonds(), before + 2000) << "the save holds them already";
    EXPECT_TRUE(Publisher().Payments().empty());
    EXPECT_EQ(Buy("diamondpackage3"), 1);
}

/// Once: earlier versions have noted it in the farm's save.
TEST_F(Packs, ASaleOfAnEarlierVersionKeepsItsPromise) {
    const int before = Diamonds();
    FileBasedPrefs::SetString("PAIDS", R"({"handedOut":[],"inSale":["com.quillmere.tundrel.diamondpackage01"]})", true);
    Publisher().Buy(Prefix + "diamondpackage01");
    PlayFrames(2);
    game.Restart();
    PlayFrames(30, 0.1);
    EXPECT_EQ(Diamonds(), before + 260);
    EXPECT_EQ(Buy("diamondpackage01"), 1);
    EXPECT_EQ(Diamonds(), before + 460);
}

/// A sale's promise ends with its question, also one that an earlier version has noted.
TEST_F(Packs, ASaleThatWasNotTakenPromisesNothing) {
    const int before = Diamonds();
    FileBasedPrefs::SetString("PAIDS", R"({"handedOut":[],"inSale":["com.quillmere.tundrel.diamondpackage01"]})", true);
    EXPECT_EQ(Buy("diamondpackage01"), 1);
    EXPECT_EQ(Diamonds(), before + 200);
}

TEST_F(Packs, TheAlpacaOfTheDayWaitsForTomorrow) {
    AlpacaOfTheDay::Renew();
    const auto name = AlpacaOfTheDay::Get()->Name;
    const auto look = AlpacaOfTheDay::Get()->GetCustomView()->GetFullLook();
    game.Restart();
    ASSERT_TRUE(AlpacaOfTheDay::Get());
    EXPECT_EQ(AlpacaOfTheDay::Get()->Name, name);
    AlpacaOfTheDay::Renew();
    EXPECT_NE(AlpacaOfTheDay::Get()->GetCustomView()->GetFullLook(), look);
    EXPECT_EQ(Buy("woollyfriend"), 1);
    EXPECT_FALSE(AlpacaOfTheDay::Get());
    EXPECT_EQ(game.inventory().GetAlpacas(true, InventoryOwner::Me).size(), 1u);
}

/// At three in the morning another one is on offer.
TEST_F(Packs, TheAlpacaThatWasShownComesHoweverLateHePays) {
    AlpacaOfTheDay::Renew();
    const uint shown = AlpacaOfTheDay::Get()->UniqueID;
    AlpacaOfTheDay::AskedFor();
    Publisher().Buy(Prefix + "woollyfriend");
    PlayFrames(2);
    for (int day = 0; day < 2; ++day) AlpacaOfTheDay::Renew();
    const uint today = AlpacaOfTheDay::Get()->UniqueID;
    EXPECT_NE(today, shown);
    game.Restart();
    PlayFrames(30, 0.1);
    const auto herd = game.inventory().GetAlpacas(true, InventoryOwner::Me);
    ASSERT_EQ(herd.size(), 1u);
    EXPECT_EQ(herd.front()->UniqueID, shown);
    ASSERT_TRUE(AlpacaOfTheDay::Get());
    EXPECT_EQ(AlpacaOfTheDay::Get()->UniqueID, today);
}

/// Until the save lies on the disk, the payment stays open, and the player has his diamonds once.
TEST_F(Packs, AFullDiscKeepsThePayment) {
    const int before = Diamonds();
    {
        const SavingPause pause;
        EXPECT_EQ(Buy("diamondpackage01"), 0) << "nothing may be written";
        EXPECT_EQ(Publisher().Payments().size(), 1u);
    }
    PlayFrames(310, 0.1);
    EXPECT_EQ(Diamonds(), before + 200);
    EXPECT_TRUE(Publisher().Payments().empty());
}

TEST_F(Packs, AFullDiscIsSaidWhenNothingCanBeBought) {
    auto& reader = Object::Make("Reader").Add<Reader>();
    Bus::StartListeningGeneric(EventName::PopupMessage, &reader, &Reader::Hear);
    Publisher().GetLine().CancelNext();
    app::Pretend().freeMegabytes = 0;
    EXPECT_EQ(Buy("diamondpackage01"), 0);
    EXPECT_EQ(reader.said, "") << "he has thought better of it";
    Publisher().GetLine().FailNext();
    EXPECT_EQ(Buy("diamondpackage01"), 0);
    EXPECT_EQ(reader.said, LocaHelper::GetFeedbackMessageHeader("DiscFull"));
}

TEST_F(Packs, ASaleThatEndsWhileHePaysKeepsItsPromise) {
    SpecialOfferSave save;
    save.SSTS = UnbiasedTime::GetNetworkTime().Ticks + DateTime::PerSecond;
    FileBasedPrefs::Store("SPOK", save, false);
    SaveOwners::Call("SPOK", false);
    ASSERT_TRUE(SpecialOfferManager::Instance->IsInSuperSale());
    const int before = Diamonds();
    Publisher().GetLine().SetDelay(5);
    InAppPurchasingStore::Instance->Buy(Prefix + "diamondpackage2", {});
    PlayFrames(60, 0.1);
    EXPECT_FALSE(SpecialOfferManager::Instance->IsInSuperSale());
    EXPECT_EQ(Diamonds(), before + 975);
    EXPECT_EQ(Count("DP2"), 1);
    EXPECT_EQ(Count(Prefix + "diamondpackage2_First"), 1);
    EXPECT_TRUE(InAppPurchasingStore::HadPackage(Prefix + "diamondpackage2"));
}

}  // namespace tundrel
