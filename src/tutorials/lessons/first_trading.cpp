#include "core/calls.h"
#include "items/inventory.h"
#include "scenes/item_factory.h"
#include "tutorials/acts.h"
#include "tutorials/lessons/crafting.h"
#include "tutorials/lessons/first_team.h"

namespace tundrel {

using engine::Shared;

namespace {

constexpr auto Me = InventoryOwner::Me;
const std::string Piece = "Stage Wooden Pallets";
constexpr int Socks = 3, Undressed = 4, Team = 8, Pallets = 9, BareBooth = 10, WayToMarket = 14, Home = 20;

// --- The team

/// Somebody from the gate, if nobody is there yet.
std::vector<Shared<Character>> WhoCouldCharm() {
    if (!AlpacasIn("BoothShowcase")().empty()) return {};
    const auto atGate = AlpacasIn("Entrance")();
    return atGate.empty() ? AlpacasIn("Stable")() : atGate;
}
void SendOthersToStable() {
    for (const auto& alpaca : AlpacasIn("Entrance")()) Seat(alpaca, "Stable", false);
}

// --- What it is given, once

void Show(const std::string& type) {
    std::vector<Shared<Item>> present{Inventory::Instance().GetItemByName(type, Me).front()};
    ShowReward(std::move(present));
}

bool IsBoothDecorated() { return PiecesOnBooth() > 0; }
void FindPiece() {
    if (!Inventory::Instance().GetItemByName(Piece, Me).empty()) return;
    ItemFactory::Instance->GetLootboxItem(Piece, true, 0, -1, Me, false);
    Inventory::Instance().SaveInventory(false);
}
void DecorateBooth() {
    if (IsBoothDecorated()) return;
    FindPiece();
    PutOnBooth(Inventory::Instance().GetItemByName(Piece, Me).front());
}

int WhereToGoOn(int row) {
    if (row >= WayToMarket) return HasWon({0, 0}) ? Home : WayToMarket;
    if (row >= Pallets) return IsBoothDecorated() ? WayToMarket : BareBooth;
    if (row >= Socks && row < Team) return IsSomebodyDressed() ? Team : Undressed;
    return row;
}

/// Somebody fluffy, somebody who can count, socks and a few planks: a booth, and its first market.
const Tutorial firstTrading({
    .lesson = Lesson::FirstTrading,
    .name = "Trading1",
    .number = 17,
    .afterKill = WhereToGoOn,
    .steps =
        {
            // Who sells
            {Do(ReleaseFocus), Say("Dialogs/Crafting/12"), Drag(WhoCouldCharm, "BoothShowcase")},
            {Do(SendOthersToStable),
             OnceThere(Say("Dialogs/Trading1/2"), Drag(HelpersIn("Entrance"), "BoothShowcase"))},
            {OnceThere(Say("Dialogs/Trading1/5"))},

            // In what
            {Until(IsSomebodyDressed, Team), Do(KnitSocks), Open([] { Show("Socks"); }), Press("OpenReward/Main"),
             Await(Trigger::CLOSEREWARDPANEL)},
            {Do(KnitSocks), Say("Dialogs/Trading1/6"), Press(Helper)},
            {Press(Helper, "Human/Shelf/Socks"), Await(Trigger::TRIGGERCLICKONEQUIPPABLE)},
            {Press(Helper, "Human/Shelf/Socks", "EquipItem/EquipButton"), Await(Trigger::TRIGGEREQUIPITEMBUTTON)},
            {Later(1, Press("Human/Close")), Await(Trigger::ClOSEHUMANUI)},

            // And where
            {Say("Dialogs/Trading1/10")},
            {Until(IsBoothDecorated, WayToMarket), Do(FindPiece), Open([] { Show(Piece); }), Press("OpenReward/Main"),
             Await(Trigger::CLOSEREWARDPANEL)},
            {Do(FindPiece), Press(TheBooth())},
            {Press(TheBooth(), "Booth/List/" + Piece), Await(Trigger::TRIGGERBOOTHCLICKONDECO)},
            {Press(TheBooth(), "Booth/List/" + Piece, "EquipItem/EquipButton"), Await(Trigger::TRIGGEREQUIPITEMBUTTON)},
            {Later(1, Press("Booth/Close")), Await(Trigger::ClOSEBOOTHUI)},

            // The market
            {Until([] { return HasWon({0, 0}); }, Home), Do(CloseAllPanels), Say("Dialogs/Crafting/13"),
             Press("MapButton"), Await(Trigger::TRIGGERMAPBUTTON)},
            {Press(Land(0)), Await(Trigger::BIOMMAPBUTTON)},
            {Press(Market(0, 0)), Await(Trigger::AREAMAPBUTTON)},
            {Say("Dialogs/Crafting/14"), Point("TradingMissionInfo/PlayerPower")},
            {Press(Market(0, 0), "TradingMissionInfo/Start"), Await(Trigger::TRIGGERSTARTBUTTON)},
            {ToMatch(WayToMarket)},
            {Say("Dialogs/Building/1")},
        },
    .repair =
        [] {
            FillBooth();
            DressHelpers();
            DecorateBooth();
        },
    .next = Lesson::SecondTrading,
});

}  // namespace
}  // namespace tundrel
