#include <gtest/gtest.h>

#include <filesystem>

#include "core/event_bus.h"
#include "core/file_based_prefs.h"
#include "economy/base_ressources_manager.h"
#include "engine/app/headless.h"
#include "engine/app/system.h"
#include "engine/base/log.h"
#include "engine/data/files.h"
#include "farm/scene/farm_scene.h"
#include "game.h"
#include "items/inventory.h"
#include "items/item.h"
#include "online/redeem_modul.h"
#include "scenes/startup_news_roller.h"
#include "support/new_farm.h"
#include "support/shorthands.h"
#include "ui/messages/ui_dialog_panel.h"

namespace tundrel {

using namespace engine;
using Bus = KVREventManager;

TEST(Parcel, ListsWhatCanBeRead) {
    using Entry = RedeemModul::Entry;
    const auto items = [](const std::string& list) { return RedeemModul{.ItemList = list}.Items(); };
    EXPECT_EQ(items("0#5|5|7#2"), (std::vector<Entry>{{0, 5}, {5, 1}, {7, 2}}));
    EXPECT_EQ(items("|x|4#-1|4#99999999999|3#2"), (std::vector<Entry>{{3, 2}}));
    EXPECT_TRUE(items("").empty());
    EXPECT_TRUE(items(RedeemModul::Empty).empty());
}

TEST(Parcel, IsHandedOutOnceWheneverTheGameEnds) {
    Game game;
    const auto file = app::HomeFolder() / "remote.data";
    RedeemParcel::Waiting() = RedeemModul{50, "0#5", "today", RedeemModul::Empty};
    RedeemParcel::SaveRedeemInFile();
    const std::string untouched = ReadFile(file);
    game.Restart();
    ASSERT_TRUE(RedeemParcel::Waiting() && RedeemParcel::Waiting()->HasGoods()) << "nobody has taken it yet";

    RedeemParcel::SettleGoods();
    ReplaceFile(file, untouched);  // the farm was saved, but the game ended before the parcel was gone
    game.Restart();
    EXPECT_FALSE(RedeemParcel::Waiting() && RedeemParcel::Waiting()->HasGoods());
}

namespace {

struct Notices : NewFarm {
    static std::filesystem::path File() { return app::HomeFolder() / "remote.data"; }
    void Announce(RedeemModul parcel) {
        RedeemParcel::Waiting() = std::move(parcel);
        RedeemParcel::SaveRedeemInFile();
        Bus::TriggerEventGeneric(EventName::AddRolloutEvent, {EventArg{.valueString = StartupNewsRoller::REDEEM_CODE}});
        game.RunUntil([] { return Ui().IsOnTop(Ui().RedeemPopupPanel); });
        game.Run(0.5);
    }
    static int Diamonds() { return BaseRessourcesManager::Instance->PlayerPurse().PremiumCoins; }
    static int Tickets() {
        const auto tickets = Inventory::Instance().GetFirstItem("Auction Tickets");
        return tickets ? int(tickets->Level()) : 0;
    }
};

}  // namespace

TEST_F(Notices, AParcelWaitsUntilItIsTakenAndIsTakenOnce) {
    const int diamonds = Diamonds(), tickets = Tickets();
    Announce({50, "0#5|99", "today", RedeemModul::Empty});
    Bus::TriggerEvent(EventName::ScreenCancel);
    game.Run(0.5);
    EXPECT_EQ(Diamonds(), diamonds);
    ASSERT_TRUE(std::filesystem::exists(File())) << "it is still there the next day";

    Announce(*RedeemParcel::Waiting());
    const auto take = game.Find("Main").Get<Button>();
    game.Press("Main");
    take->Click();
    EXPECT_EQ(Diamonds(), diamonds + 50) << "however fast one taps";
    EXPECT_EQ(Tickets(), tickets + 5);
    EXPECT_FALSE(std::filesystem::exists(File()));
}

TEST_F(Notices, AParcelWaitsUntilGrannyHasSpoken) {
    Bus::TriggerEventGeneric(EventName::OpenDialogUI, {EventArgSpec(Dialog{.LocaKey = "Look!"})});
    game.Run(0.5);
    RedeemParcel::Waiting() = RedeemModul{50, "", "today", RedeemModul::Empty};
    Bus::TriggerEventGeneric(EventName::AddRolloutEvent, {EventArg{.valueString = StartupNewsRoller::REDEEM_CODE}});
    game.Run(3);
    EXPECT_TRUE(Ui().IsOnTop(Ui().DialogUIPanel));
    Ui().closeAllOpenPanels();
    game.RunUntil([] { return Ui().IsOnTop(Ui().RedeemPopupPanel); });
}

TEST_F(Notices, AFarmInAParcelThatCantBeReadChangesNothing) {
    const auto rooms = FarmScene::Instance->Rooms().size();
    Announce({0, RedeemModul::Empty, "today", "{\"StringData\":[{\"Key\":"});
    game.Press("Main");
    game.Run(0.5);
    EXPECT_TRUE(Ui().IsOnTop(Ui().MessageUIPanel)) << "the player hears it";
    EXPECT_EQ(FarmScene::Instance->Rooms().size(), rooms);
    EXPECT_FALSE(std::filesystem::exists(File()));
}

TEST_F(Notices, ARewardComesAfterHalfAMinuteAndOnce) {
    int rewards = 0;
    Bus::TriggerEventGeneric(EventName::SetupAdLocalVideo, {EventArgSpec([&] { ++rewards; }, EventArg{.ID = 1})});
    game.Run(29);
    game.Press("Take");
    EXPECT_EQ(rewards, 0);
    game.Run(1.5);
    const auto take = game.Find("Take").Get<Button>();
    game.Press("Take");
    take->Click();
    EXPECT_EQ(rewards, 1);
    EXPECT_TRUE(Ui().CheckBaseState());
}

}  // namespace tundrel
