#include <algorithm>

#include "core/calls.h"
#include "core/event_bus.h"
#include "data/products.h"
#include "economy/resources.h"
#include "engine/ui/on_screen.h"
#include "farm/base_grid_system.h"
#include "items/inventory.h"
#include "items/kinds/building.h"
#include "quests/hints/fallback_state_manager.h"
#include "quests/hints/hint_ways.h"

// To a room of the farm, and to the button there that is wanted.
namespace tundrel {

using namespace engine;
using Bus = KVREventManager;
using hints::Choose;

namespace {

// --- One that is still to be built

HintTarget CardOf(const std::string& type) {
    return [type]() -> Ref<Object> {
        const auto price = ui::FindShown("Shop/" + type + "/Build");
        return price ? price : ui::FindShown("Shop/" + type);  // locked: it tells why
    };
}

HintRows FindInCatalogue(const std::string& type) {
    const auto card = CardOf(type);
    const HintRow build{.press = card, .next = {HintStep::TRIGGERNOTSTAIRBUILDING, HintStep::TRIGGERSTAIRBUILDING}};
    if (card.Find()) return {build};
    const bool isInHouse = Inventory::Instance().GetBuildingType(type) == BuildingType::Farmhouse;
    return {{.press = isInHouse ? "Shop/FarmhouseTab" : "Shop/BarnTab",
             .next = {isInHouse ? HintStep::TRIGGERHOUSEFILTERBUILDBUTTON : HintStep::TRIGGERBARNFILTERBUILDBUTTON}},
            build};
}

const Hint build(HintType::GoToBuildQuest, [](const HintGoal& goal) -> HintRows {
    for (const auto& item : Inventory::Instance().GetItemByName(goal.type, InventoryOwner::Me))
        if (const auto room = Cast<Building>(item); room && !room->IsBuilded) return {{.act = Choose(room)}};
    return {{.act = hints::GoHome,
             .press = "InGame/BuildingButton",
             .next = {HintStep::TRIGGERBUILDBUTTON},
             .also = {HintStep::TRIGGERHOUSEFILTERBUILDBUTTON, HintStep::TRIGGERBARNFILTERBUILDBUTTON,
                      HintStep::CLOSEACTIONBAR, HintStep::TRIGGEROTHERFILTERBUILDBUTTON}},
            {.then = [type = goal.type] { return FindInCatalogue(type); }}};
});

// --- One that is there

/// The one that is nearest to it: a level above, or the best of those below.
Shared<Building> FindToUpgrade(const std::string& type, uint level) {
    Shared<Item> best;
    for (const auto& room : Inventory::Instance().GetItemByName(type, InventoryOwner::Me)) {
        if (room->Level() == level + 1) return Cast<Building>(room);
        if (room->Level() < level && (!best || room->Level() > best->Level())) best = room;
    }
    return Cast<Building>(best);
}

const Hint upgrade(HintType::GoToUpgradeQuest, [](const HintGoal& goal) -> HintRows {
    if (!FindRoom(goal.type)) return Hint::RowsOf(HintType::GoToBuildQuest, goal);
    const auto room = FindToUpgrade(goal.type, goal.level);
    if (!room) return {};
    if (!room->IsBuilded) return {{.act = Choose(room)}};
    return {{.act = Choose(room),
             .press = "RoomActionBar/UpgradeButton",
             .next = {HintStep::TRIGGERUPGRADEROOMUI},
             .also = {room->UniqueID}}};
});

struct Place {
    const char* room;
    std::vector<const char*> things;
};
const Place Places[] = {{"ShearingRoom", {"Wool"}},
                        {"LoveShack", {"Alpaca"}},
                        {"Barbershop", {"Training", "Barbershop"}},
                        {"DecorationWorkshop", {"DecorationWorkshop"}},
                        {"Office", {"Tutorial"}}};

std::string RoomFor(const std::string& thing) {
    if (const auto workshop = WorkshopOf(thing); !workshop.empty()) return workshop;
    if (const auto* resource = Resource::Of(thing)) return resource->room;
    const auto place =
        std::ranges::find_if(Places, [&](const auto& place) { return std::ranges::count(place.things, thing) > 0; });
    return place == std::end(Places) ? "BoothShowcase" : place->room;
}

/// Where something is made, or done.
const Hint room(HintType::GoToSpecificRoomQuest, [](const HintGoal& goal) -> HintRows {
    const std::string type = RoomFor(goal.type);
    const auto room = FindRoom(type);
    if (!room) return Hint::RowsOf(HintType::GoToBuildQuest, {.type = type});
    const bool isForWool = !ProductsOf(type).empty();
    if (!isForWool || !room->IsNotOnUpgrade()) return {{.act = Choose(room)}};
    return {{.act = Choose(room),
             .press = "RoomActionBar/ProduceButton",
             .next = {HintStep::TRIGGERPRODUCEBUTTON},
             .also = {room->UniqueID}}};
});

const Hint herd(HintType::GoToOwnQuest, [](const HintGoal&) -> HintRows {
    const auto stable = FindRoom("Stable");
    if (!stable) return Hint::RowsOf(HintType::GoToBuildQuest, {.type = "Stable"});
    return {{.act = Choose(stable)}};
});

const Hint certificate(HintType::GoToIncreaseAlpacaAmount, [](const HintGoal&) -> HintRows {
    constexpr int LargeHerd = 7;
    const auto stable = FindRoom("Stable");
    if (!stable || Inventory::Instance().GetAlpacaSize() < LargeHerd)
        return Hint::RowsOf(HintType::GoToAuctionSellQuest);
    return {{.act = Choose(stable),
             .press = "RoomActionBar/Use0",
             .next = {HintStep::TRIGGERCERTIFICATE},
             .also = {stable->UniqueID}}};
});

// --- Room for a room

/// On the side of the room that found no place; some can stand on either.
void ShowBestPlaceForStairs() {
    const auto wanted = Inventory::Instance().GetBuildingType(FallbackStateManager::SelectedType);
    for (const auto side : {wanted, BuildingType::Farmhouse, BuildingType::Field}) {
        const Vec3 place = BaseGridSystem::Instance->GetBestStairPosBySide(side);
        if (place != Vec3(0)) return hints::PointAt(place);
    }
}

/// However he gives it up, also for want of money.
HintRow PutStairsThere() {
    return {.act = ShowBestPlaceForStairs,
            .during = [] { return BaseGridSystem::Instance->baseState != BaseState::BaseIdle; },
            .next = {HintStep::PLACEDROOM},
            .also = {HintStep::CLOSEPANEL}};
}

/// A message lies over the catalogue and says that there is no place left.
const Hint moreStairs(HintType::GoToBuildOpimumStair, [](const HintGoal&) -> HintRows {
    return {{.act = [] { Bus::TriggerEvent(EventName::ScreenCancel); },
             .press = CardOf("Stairs"),
             .next = {HintStep::TRIGGERSTAIRBUILDING},
             .also = {HintStep::CLOSEPANEL, HintStep::CLOSEACTIONBAR}},
            PutStairsThere()};
});

HintRows MoveStairs() {
    const auto stairs = BaseGridSystem::Instance->GetWorstPlacedStair(FallbackStateManager::SelectedType);
    if (!stairs) return {};
    const auto show = [stairs] {
        constexpr float Distance = -10;
        const auto place = BaseGridSystem::Instance->GetPossibleSlotspaceCenter(
            stairs->GetGridID(), {.cellsIDs = {stairs->GetGridIndicies().begin(), stairs->GetGridIndicies().end()}});
        if (place == Vec3(0)) return;
        LookAt(Vec3(place.x, place.y, Distance));
        hints::PointAt(place);
    };
    const auto taken = []() -> Ref<Object> {
        const auto waiting = ui::FindShown("BaseEditing/Taken/Content");
        return waiting && waiting->ChildCount() > 0 ? &waiting->Child(0) : nullptr;
    };
    const HintStep elsewhere = HintStep::CLOSEACTIONBAR;
    return {{.act = show, .next = {stairs->UniqueID}, .also = {HintStep::TRIGGEREDITUI, elsewhere}},
            {.press = "BaseEditing/TakeOut", .next = {HintStep::TRIGGEREDITREMOVE}, .also = {elsewhere}},
            {.press = taken, .next = {HintStep::TRIGGEREDITSELECTBUILD}, .also = {elsewhere}},
            PutStairsThere()};
}

const Hint betterStairs(HintType::GoToRearrageFarm, [](const HintGoal&) -> HintRows {
    const auto office = FindRoom("Office");
    if (!office) return {};
    return {{.act = Choose(office),
             .press = "RoomActionBar/Use1",
             .next = {HintStep::TRIGGEREDITUI},
             .also = {office->UniqueID, HintStep::CLOSEACTIONBAR}},
            {.then = MoveStairs}};
});

}  // namespace

}  // namespace tundrel
