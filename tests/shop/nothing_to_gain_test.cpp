#include <algorithm>

#include "core/calls.h"
#include "core/event_bus.h"
#include "core/file_based_prefs.h"
#include "core/unbiased_time.h"
#include "economy/base_ressources_manager.h"
#include "economy/resources.h"
#include "engine/scene/world.h"
#include "engine/ui/button.h"
#include "farm/base_grid_system.h"
#include "farm/characters/newcomers.h"
#include "farm/jobs/process_manager.h"
#include "farm/jobs/product_recipe.h"
#include "framework/panel_example.h"
#include "items/inventory.h"
#include "items/kinds/alpaca.h"
#include "items/kinds/building.h"
#include "items/most_alpacas.h"
#include "support/new_farm.h"
#include "support/shorthands.h"
#include "ui/characters/alpaca/auction.h"
#include "ui/characters/alpaca/example_alpaca.h"
#include "ui/rooms/example_rooms.h"

namespace tundrel {

using namespace engine;
using Bus = KVREventManager;

namespace {

constexpr auto Me = InventoryOwner::Me;

/// Something that costs diamonds, and what makes it worth nothing: before the tap and, where the player is asked first,
/// also while he is.
struct Price {
    const char* what;
    bool asks;
    std::function<void()> open;
    const char *panel, *button;
    std::function<void()> meanwhile;
};

struct NothingToGain : NewFarm {
    static constexpr int Rich = 90000;

    NothingToGain() {
        ExampleAlpaca();  // the lessons are over
        ExampleFarm();
        game.Run(1);
    }
    static ProcessManager& Jobs() { return *ProcessManager::Instance; }
    static std::function<void()> Example(const char* name) { return PanelExample::Find(name)->Open; }

    /// However he gets there: also when the button is hidden by then.
    static void Press(const char* panel, const char* button) {
        const auto made = PanelNavigator::Instance->Made(panel);
        ASSERT_TRUE(made) << panel;
        const auto found = made->object().Find(button);
        ASSERT_TRUE(found) << panel << "/" << button;
        found->Get<Button>()->Click();
    }
    void Pay(const Price& price, bool whileAsked) {
        SCOPED_TRACE(std::string(price.what) + (whileAsked ? ", while he is asked" : ""));
        price.open();
        game.Run(1.2);
        auto& diamonds = BaseRessourcesManager::Instance->PlayerPurse().PremiumCoins;
        diamonds = Rich;
        if (!whileAsked) price.meanwhile();
        Press(price.panel, price.button);
        game.Run(0.6);
        if (whileAsked) {
            ASSERT_TRUE(Ui().IsShown(Ui().ValidationPopupPanel));
            price.meanwhile();
        }
        if (Ui().IsShown(Ui().ValidationPopupPanel)) Press("ValidationPopup", "Main");
        game.Run(0.6);
        EXPECT_EQ(diamonds, Rich);
        Bus::TriggerEvent(EventName::CloseAllPanels);
        game.Run(0.6);
    }

    // --- What makes it worth nothing

    static std::function<void()> Tickets(const char* ware, ExternalProcess counter) {
        return [=] {
            if (!Jobs().HasExternalEvent(counter, 0)) Jobs().AddExternalEvent(counter, 0, 0);
            Jobs().ResetCounterExternal(counter, 0);
            Bus::TriggerEventGeneric(EventName::OpenPremiumSpecific, {EventArg{.valueString = ware}});
        };
    }
    static void FillStore() {
        for (const auto& kind : Resources)
            (void)BaseRessourcesManager::Instance->Add(kind.type, std::max(0, kind.Limit() - kind.Held()), false);
    }
    static IDRef WoolThatGrows() {
        for (const auto& [key, jobs] : Jobs().timeCallProcess.timeCallProcess)
            if (key.IsCreature() &&
                std::ranges::any_of(jobs, [](auto& job) { return job.Is(DynamicProcess::Shearing); }))
                return key;
        throw std::runtime_error("nobody is shorn");
    }
    static void FinishRooms() {
        std::vector<IDRef> rooms;
        for (const auto& [key, jobs] : Jobs().timeCallProcess.timeCallProcess)
            if (key.IsRoom()) rooms.push_back(key);
        for (const auto& key : rooms) Jobs().FinishRoomEvent(key, false);
    }
};

}  // namespace

TEST_F(NothingToGain, CostsNoDiamond) {
    const auto knittery = ExampleRoom("Knittery", 2);
    const auto inOneSecond = [] {
        const auto soon = UnbiasedTime::GetNetworkTime().AddSeconds(1.8).Ticks;
        FileBasedPrefs::Store(AuctionSafe::AUCTIONSAVE_KEY, AuctionSafe{.InitTimeTick = soon}, true);
        Bus::TriggerEventGeneric(EventName::OpenAuctionHouseUI, {EventArg{}});
    };
    const Price prices[] = {
        {"tickets that have come back", true, Tickets("EndlessModeTicket", ExternalProcess::EndlessTicketCounter),
         "PremiumSpecific", "Main", [] { Jobs().ResetCounterExternal(ExternalProcess::EndlessTicketCounter, -1); }},
        {"passes that have come back", true, Tickets("TalentModeTicket", ExternalProcess::TalentTicketCounter),
         "PremiumSpecific", "Main", [] { Jobs().ResetCounterExternal(ExternalProcess::TalentTicketCounter, -1); }},
        {"alpacas that come by themselves", false, inOneSecond, "AuctionHouse", "Refresh", [] {}},
        {"a full store", true, Example("PremiumShop-Supplies"), "PremiumShop", "Half", &FillStore},
        {"what is no longer missing", false, Example("Message-Missing"), "Message", "BuyResourceButton", &FillStore},
        {"full wool", false,
         [] {
             const auto key = WoolThatGrows();
             SelectRoom(*BaseGridSystem::Instance->getRoom(RoomId(key.RID), GridId(key.GID)));
         },
         "InGame", "Instant0",
         [] {
             for (auto& [key, jobs] : Jobs().timeCallProcess.timeCallProcess.list)
                 for (auto& job : jobs)
                     if (key.IsCreature() && job.Is(DynamicProcess::Shearing))
                         job.ED = job.ED2, job.ST = UnbiasedTime::GetNetworkTime().Ticks;
         }},
        {"yarn that is ready", false, Example("Spindle"), "Spindle", "ButtonPanelRight", &FinishRooms},
        {"tricks that are ready", false, Example("UseablesCrafting"), "UseablesCrafting", "InstantAllButton",
         &FinishRooms},
        {"socks that can't be better", false, Example("Crafting"), "Crafting", "Diamonds",
         [&] {
             const ProductRecipe socks("Socks", knittery);
             while (!socks.HasReachedCap()) socks.FillForFree();
         }},
        {"who has grown up", false, Example("Alpaca"), "Alpaca", "InstantGrowButton", [] {}},
        {"a room that has all its levels", false, Example("UpgradeRoom-Best"), "UpgradeRoom", "Instant", [] {}},
        {"an alpaca that has left", true,
         [] {
             auto& farm = Inventory::Instance();
             while (farm.GetFarmAlpacaCount() >= farm.GetAlpacaSize()) farm.Remove(farm.GetAlpacas(true, Me).back());
             Example("AuctionHouse")();
         },
         "AuctionHouse", "BuyPremiumButton",
         [] {
             for (const auto& offer : Auction::Offers()) Inventory::Instance().Remove(offer);
         }},
        {"a pet that lives here", true, Example("PremiumShop-Pets"), "PremiumShop", "Adopt",
         [] { WelcomeNewPet("Cat"); }},
        {"a certificate for a farm that is full", true, Example("Certificate"), "Certificate", "Certificate3/Earn",
         [] {
             while (Inventory::Instance().GetAlpacaSize() < MostAlpacas)
                 Building::Create(0, 5, "Stable", true, Me)->IsBuilded = true;
         }},
    };
    for (const Price& price : prices) {
        if (price.asks) Pay(price, true);
        Pay(price, false);
    }
}

}  // namespace tundrel
