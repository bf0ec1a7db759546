#include "core/event_bus.h"
#include "farm/base_grid_system.h"
#include "framework/ui_input_controller.h"
#include "items/kinds/building.h"
#include "items/kinds/worker.h"
#include "trading/outcome/match_outcome.h"
#include "tutorials/acts.h"
#include "tutorials/lessons/crafting.h"
#include "tutorials/lessons/first_team.h"

namespace tundrel {

namespace {

constexpr int KnitteryStands = 7, WayToMarket = 24, Home = 30, House = 2;
constexpr engine::Vec2 KnitteryCell{5, 0};  // beside the storage

/// A farm that has won it already needs no lesson. After the match it goes on.
engine::Shared<Character> WhoWillSell() {
    return HasWon({0, 0}) && !IsLearning(Lesson::Producing) ? nullptr : Helper();
}

void Repair() {
    CloseTasks({2, 3});
    if (!FindRoom("Knittery")) PutUp("Knittery", House, KnitteryCell);
    FillBooth();
    DressHelpers();
    if (!HasWon({0, 0})) CompleteMission(0, 0);
}

/// The farm's own knittery makes way for the one that is to be built.
void TakeDownKnittery() {
    auto& grids = *BaseGridSystem::Instance;
    if (const auto room = FindRoom("Knittery"))
        grids.FreeCells(grids.removeRoom(room->GetRoomID(), room->GetGridID()), room->GetGridID());
}

/// The whole way at once: a knittery is built, wool becomes socks, a market is won, and the booth gets prettier.
const Tutorial producing({
    .lesson = Lesson::Producing,
    .name = "CraftingProduct",
    .number = 3,
    .afterKill = [](int row) { return HasWon({0, 0})       ? Home
                                      : row >= WayToMarket ? WayToMarket
                                                           : 0; },
    .who = WhoWillSell,
    .steps =
        {
            // The knittery
            {Do([] { GiveRecipeAndWool(1); }), Say("Dialogs/CraftingProduct/1")},
            {GoToTask()},
            {Do(CloseAllPanels), Until([] { return bool(FindRoom("Knittery")); }, KnitteryStands),
             Press("BuildingButton"), Await(Trigger::TRIGGERBUILDBUTTON)},
            {Press("BuildingButton", "Shop/Knittery/Build"), Await(Trigger::TRIGGERBUILDELEMENT)},
            {ChoosePlace(House, KnitteryCell, 3)},
            {Say("Dialogs/CraftingProduct/2"),
             Press(Room("Knittery"), BubbleOf("Knittery", PressableType::UseBuilding)), AwaitTap(Room("Knittery")),
             Await(Trigger::USEBUILDING, KnitteryStands)},
            {Press(Room("Knittery"), "RoomActionBar/Instant0", BubbleOf("Knittery", PressableType::UseBuilding)),
             Until([] { return FindRoom("Knittery")->IsBuilded; })},

            // The first socks
            {Visit(Room("Knittery")), Select("Knittery"), Press(Room("Knittery"), "RoomActionBar/ProduceButton"),
             Await(Trigger::TRIGGERPRODUCEBUTTON)},
            {},  // socks are chosen already
            {Press("Crafting/Main"), Await(Trigger::TRIGGERCRAFTBUTTON)},
            {Say("Dialogs/Crafting/7"), Press("Crafting/Main"), Await(Trigger::TRIGGERCLAIMCRAFTBUTTON)},
            {},
            {Say("Dialogs/Crafting/8"), Press("OpenReward/Main"), Await(Trigger::CLOSEREWARDPANEL)},
            {Do(CloseAllPanels), OpenTasks()},
            {ClaimTask("UPGRADEITEM-Socks-1")},
            {Say("Dialogs/Crafting/9")},
            {GoToTask()},

            // Who sells them
            {Do(CloseAllPanels), Visit(Helper), Say("Dialogs/Crafting/10"), Point(Helper, 2),
             Drag(HelpersIn("Entrance"), "BoothShowcase")},
            {},
            {Do(WelcomeHelper), Press(Helper)},
            {Press(Helper, "Human/Shelf/Socks"), Await(Trigger::TRIGGERCLICKONEQUIPPABLE)},
            {Press(Helper, "Human/Shelf/Socks", "EquipItem/EquipButton"), Await(Trigger::TRIGGEREQUIPITEMBUTTON)},
            {Later(1, Press("Human/Close")), Await(Trigger::ClOSEHUMANUI)},
            {Say("Dialogs/Crafting/12"), Drag(AlpacasIn("Stable"), "BoothShowcase")},

            // The first market
            {OnceThere(Say("Dialogs/Crafting/13"), Point(Room("BoothShowcase")), Press("MapButton")),
             Await(Trigger::TRIGGERMAPBUTTON)},
            {Press(Land(0)), Await(Trigger::BIOMMAPBUTTON)},
            {Press(Market(0, 0)), Await(Trigger::AREAMAPBUTTON)},
            {Say("Dialogs/Crafting/14"), Point("TradingMissionInfo/PlayerPower")},
            {Press(Market(0, 0), "TradingMissionInfo/Start"), Await(Trigger::TRIGGERSTARTBUTTON)},
            {ToMatch(WayToMarket)},

            // What it brought
            {Say("Dialogs/Lootbox/1"), Press("LootBoxButton"), Await(Trigger::TRIGGERCHESTBUTTON)},
            {Press("LootBoxButton", "Lootbox/OpenButton"), Await(Trigger::OPENLOOTBOX)},
            {Press("OpenReward/Main"), Await(Trigger::CLOSEREWARDPANEL)},
            {Do(CloseAllPanels), Visit(Room("BoothShowcase"))},
            {Say("Dialogs/Decoration/4"), Press(TheBooth())},
            {Press(TheBooth(), "Booth/List/Addon Table Sale"), Await(Trigger::TRIGGERBOOTHCLICKONDECO)},
            {Press(TheBooth(), "Booth/List/Addon Table Sale", "EquipItem/EquipButton"),
             Await(Trigger::TRIGGEREQUIPITEMBUTTON)},
            {Later(1, Press("Booth/Close")), Await(Trigger::ClOSEBOOTHUI)},
            {OpenTasks()},
            {ClaimTask("1-1")},
        },
    .repair = Repair,
    .pausesSaving = true,
    .prepare =
        [] {
            if (HasWon({0, 0})) return;
            SettleIn();
            CloseTasks({1});
            TakeDownKnittery();
        },
});

}  // namespace
}  // namespace tundrel
