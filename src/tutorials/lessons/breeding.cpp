#include <algorithm>

#include "core/calls.h"
#include "data/goods.h"
#include "farm/dynamic_manager.h"
#include "farm/jobs/process_manager.h"
#include "framework/ui_input_controller.h"
#include "items/inventory.h"
#include "items/kinds/alpaca.h"
#include "items/kinds/building.h"
#include "items/kinds/goods.h"
#include "trading/outcome/match_outcome.h"
#include "tutorials/acts.h"
#include "ui/characters/alpaca/auction.h"
#include "world/map/entry_checks.h"

namespace tundrel {

using engine::Shared;

namespace {

constexpr auto Me = InventoryOwner::Me;
constexpr int Naming = 21, IsBorn = 22, WayToMarket = 26;
constexpr uint Price = 20;

/// The first one is on the house: as many tickets as it takes, not more.
void GiveTickets() {
    FillUp(goods::Tickets, Price);
    Inventory::Instance().SaveInventory(false);
}
void ShowTickets() {
    const std::vector<Shared<Item>> present{std::make_shared<ResourceItem>(Price, goods::Tickets, Me)};
    ShowReward(present);
}

/// Who came last.
Shared<Character> Newcomer() {
    const auto all = Inventory::Instance().GetAlpacas(true, Me);
    const auto last = std::ranges::max_element(all, {}, [](auto& alpaca) { return alpaca->UniqueID; });
    return last == all.end() ? nullptr : *last;
}
void LetNewcomerIn() {
    const auto newcomer = Newcomer();
    const auto place = newcomer ? newcomer->GetPlacedBuilding() : nullptr;
    if (place && place->ItemTypeName() == "Entrance") Seat(newcomer, "Stable");
}

/// Those who have nothing better to do.
std::vector<Shared<Character>> Singles() {
    std::vector<Shared<Character>> free;
    for (const auto& alpaca : Inventory::Instance().GetAlpacas(true, Me)) {
        const auto place = alpaca->GetPlacedBuilding();
        const std::string room = place ? place->ItemTypeName() : "";
        if (room != "BoothShowcase" && room != "LoveShack" && room != "Entrance" && room != "ShearingRoom")
            free.push_back(alpaca);
    }
    return free;
}

void Repair() {
    CloseTasks({5, 6, 7});
    if (!HasWon({0, 2})) CompleteMission(0, 2);
    constexpr std::size_t FirstHerd = 3;
    const auto herd = Inventory::Instance().GetAlpacas(false, Me);
    if (herd.size() <= FirstHerd) DynamicManager::Instance->SpawnRandomAlpacaInEntrance(1, Rarity::uncommon, Me);
    if (std::ranges::all_of(herd, [](auto& alpaca) { return alpaca->isAdult(); }))
        DynamicManager::Instance->SpawnRandomBabyAlpacaInStable();
    Auction::CallOthers();
}

/// More mouths for the soup: one is bought, one is born.
const Tutorial breeding({
    .lesson = Lesson::Breeding,
    .name = "Breeding",
    .number = 4,
    .afterKill =
        [](int row) { return HasWon({0, 2})  ? AfterKill::End
                             : row == Naming ? IsBorn
                                             : std::min(row, WayToMarket); },
    .steps =
        {
            // One is bought
            {Say("Dialogs/Breeding/1")},
            {OpenTasks()},
            {ClaimTask()},
            {Say("Dialogs/Breeding/2")},
            {GoToTask()},
            {Count(), Do(CloseAllPanels), Press("MapButton"), Await(Trigger::TRIGGERMAPBUTTON)},
            {Press(Place(MapPlace::AuctionHouse)), Await(Trigger::TRIGGERAUCTIONBUTTON)},
            {Later(1.6f, Say("Dialogs/Breeding/3", {.name = "Characters/Auctioneer"}))},
            {Do(GiveTickets), Open(ShowTickets), Press("OpenReward/Main"), Await(Trigger::CLOSEREWARDPANEL)},
            // New ones come in the morning, and close the door meanwhile
            {Press({Place(MapPlace::AuctionHouse), "AuctionHouse/Card0/BuyButton"}, PresettedSetting::AuctionPreview),
             Press("AuctionHouse/Card1/BuyButton", PresettedSetting::AuctionPreview),
             Press("AuctionHouse/Card2/BuyButton", PresettedSetting::AuctionPreview), Await(Trigger::BUYAUCTIONALPACA)},
            {Press("AlpacaAuctionAnimation/Main"), Await(Trigger::CLOSEAUCTIONANIMATIONPANEL)},
            {Checkpoint(), Count(), Do(ReleaseFocus), Do(LetNewcomerIn), Visit(Newcomer), Say("Dialogs/Breeding/4"),
             OpenTasks()},
            {ClaimTask()},

            // One is born
            {Say("Dialogs/Breeding/5"), GoToTask()},
            {Do(CloseAllPanels), Drag(Singles, "LoveShack")},
            {OnceThere(Drag(Singles, "LoveShack"))},
            {},
            {},
            {Count(),
             OnceThere(Select("LoveShack"), Visit(Room("LoveShack")), Say("Dialogs/Breeding/6"),
                       Press("RoomActionBar/Instant0", BubbleOf("LoveShack", PressableType::UseBreeding))),
             Await(Trigger::USEBREEDING, 20), Await(Trigger::TRIGGERINSTANTBUTTON)},
            {Press(BubbleOf("LoveShack", PressableType::UseBreeding)), Await(Trigger::USEBREEDING)},
            {AlsoAllow("Breeding"), Await(Trigger::CLOSEBREEDINGPANEL)},
            {Checkpoint(), Press("BreedingResult/Main"), AlsoAllow("BreedingResult/Name"),
             Await(Trigger::ClOSEBREEDRESULTUI)},
            {Checkpoint(), OpenTasks()},
            {ClaimTask()},

            // The third market
            {Count(), Say("Dialogs/Breeding/7")},
            {GoToTask()},
            {Do(CloseAllPanels), Press("MapButton"), Await(Trigger::TRIGGERMAPBUTTON)},
            {Press(Land(0)), Await(Trigger::BIOMMAPBUTTON)},
            {Press(Market(0, 2)), Await(Trigger::AREAMAPBUTTON)},
            {Press(Market(0, 2), "TradingMissionInfo/Start"), Await(Trigger::TRIGGERSTARTBUTTON)},
            {Count(), ToMatch(WayToMarket)},
        },
    .repair = Repair,
    .next = Lesson::TradePower,
    .pausesSaving = true,
    .countsSentences = true,
});

}  // namespace
}  // namespace tundrel
