#include "core/event_bus.h"
#include "economy/base_ressources_manager.h"
#include "economy/gamedata_handler.h"
#include "economy/open_shop.h"
#include "economy/resources.h"
#include "quests/hints/hint_ways.h"
#include "ui/ui_director.h"
#include "world/map/entry_checks.h"
#include "world/map/over_world_manager.h"

// Beyond the farm, to the shop, and into the bag.
namespace tundrel {

using namespace engine;
using Bus = KVREventManager;
using hints::WayTo;

namespace {

// --- On the map

const Hint market(HintType::GoToMissionQuest, [](const HintGoal& goal) -> HintRows {
    const auto [land, market] = goal.market;
    return {hints::OpenMap(land, market),
            {.act = [land] { hints::Maps().FlagBiomForHint(land); },
             .next = {HintStep::BIOMMAPBUTTON},
             .leave = [] { hints::Maps().UnselectFlag(); }},
            {.act = [market] { hints::Maps().FlagMissionForHint(market); },
             .next = {HintStep::AREAMAPBUTTON},
             .leave = [] { hints::Maps().UnselectFlag(); }}};
});

const Hint hikes(HintType::GoToHikeQuest,
                 [](const HintGoal&) { return WayTo(MapPlace::Hikes, HintStep::TRIGGERHIKEBUTTON, 1); });
const Hint busRush(HintType::GoToEndlessQuest,
                   [](const HintGoal&) { return WayTo(MapPlace::BusRush, HintStep::TRIGGERENDLESSBUTTON, 6); });
const Hint talentShow(HintType::GoToTalentQuest,
                      [](const HintGoal&) { return WayTo(MapPlace::TalentShow, HintStep::TRIGGERTALENTSHOWBUTTON); });

const Hint auction(HintType::GoToAuctionSellQuest, [](const HintGoal& goal) -> HintRows {
    const auto& panels = UI_Director::Get();
    const HintRow sell{.press = "AuctionHouse/ToShopButton", .next = {HintStep::SELECTAUCTIONSELLBUTTON}};
    if (panels.IsShown(panels.AuctionHousePanel)) {
        HintRow here = sell;
        here.act = [] { Bus::TriggerEvent(EventName::ScreenCancel_Instant); };  // what lies over it
        return {here};
    }
    auto way = WayTo(MapPlace::AuctionHouse, HintStep::TRIGGERAUCTIONBUTTON);
    if (!goal.isDoorEnough) way.push_back(sell);
    return way;
});

// --- In the shop

const Hint berries(HintType::GoToWorldShop, [](const HintGoal&) -> HintRows {
    return {{.act = [] {
        Bus::TriggerEvent(EventName::ScreenCancel_Instant);
        OpenPremiumShop({ShopLayer::Berries, ShopLayer::Diamonds}, "Premium Bar Click");
    }}};
});

/// The first supply of which a present finds room.
std::string WhatIsShort() {
    for (const auto& kind : Resources)
        if (kind.Held() < kind.Limit() &&
            kind.Held() + GamedataHandler::GetStorageFillFreeRessource(kind.type) <= kind.Limit())
            return kind.item;
    return Resources[0].item;
}

void PointAtPresent(const std::string& resource, bool on) {
    Bus::TriggerEventGeneric(EventName::PremiumShopFreeHint, {EventArg{.valueString = resource, .valueBool = on}});
}

const Hint present(HintType::GoToFreeRessource, [](const HintGoal&) -> HintRows {
    const auto open = [resource = WhatIsShort()] {
        using enum ShopLayer;
        const std::vector shelves{Ressources, Diamonds, PremiumUseables, Pets, Linking};
        Bus::TriggerEventGeneric(EventName::OpenPremiumShop, {EventArgSpec(shelves, {.valueString = resource}),
                                                              EventArg{.valueString = "Daily Task GoTo"}});
        PointAtPresent(resource, true);
    };
    return {{.act = open, .next = {HintStep::CLOSEPANEL}, .leave = [] { PointAtPresent("", false); }}};
});

// --- In the bag

HintRow OpenBag() {
    return {.act = hints::GoHome,
            .press = "InGame/InventoryButton",
            .next = {HintStep::OPENINVENTORY},
            .also = {HintStep::CLOSEACTIONBAR}};
}
HintRow Recycle() { return {.press = "Inventory/RecycleButton", .next = {HintStep::TRIGGERRECYLE}}; }

const Hint recycling(HintType::GoToRecyle, [](const HintGoal&) -> HintRows { return {OpenBag(), Recycle()}; });
const Hint pieces(HintType::GoToDecoRecyle, [](const HintGoal&) -> HintRows {
    return {OpenBag(), {.press = "Inventory/Pieces", .next = {HintStep::CHANGECATEGORYTODECO}}, Recycle()};
});

}  // namespace

}  // namespace tundrel
