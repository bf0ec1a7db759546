#include <algorithm>

#include "core/calls.h"
#include "data/goods.h"
#include "economy/gamedata_handler.h"
#include "engine/base/random.h"
#include "farm/base_room.h"
#include "items/inventory.h"
#include "items/kinds/alpaca.h"
#include "items/kinds/alpaca_accessory.h"
#include "items/kinds/building.h"
#include "items/kinds/goods.h"
#include "tutorials/acts.h"

// Hats for the herd, and the magic fabric that makes them better.
namespace tundrel {

using engine::Shared;

namespace {

constexpr auto Me = InventoryOwner::Me;
using goods::Fabric, goods::Key;

Shared<Alpaca> Model() { return engine::Cast<Alpaca>(Chosen()); }
bool HasPlaceForHat() { return !Model()->Equipment().EquipSlots.empty(); }
Shared<AlpacaAccessoirieItem> HatOf(Alpaca& alpaca) {
    for (const auto& slot : alpaca.Equipment().EquipSlots)
        if (const auto hat =
                std::dynamic_pointer_cast<AlpacaAccessoirieItem>(Inventory::Instance().GetItemByID(slot.DynID)))
            return hat;
    return nullptr;
}

/// Whoever is at the booth needs it most; the weakest first. Heroes have outfits of their own.
Shared<Character> WhoNeedsAHat() {
    auto herd = Inventory::Instance().GetAlpacasSortedBySortingType(true, Me, 0, true);
    std::erase_if(herd, [](auto& alpaca) { return alpaca->IsHeroAlpaca(); });
    const auto stands = [](auto& alpaca) { return alpaca->GetPlacedBuilding() ? 1 : 0; };
    const auto sells = [](auto& alpaca) {
        const auto place = alpaca->GetPlacedBuilding();
        return place && place->ItemTypeName() == "BoothShowcase" ? 1 : 0;
    };
    const auto best =
        std::ranges::max_element(herd, {}, [&](auto& alpaca) { return 2 * sells(alpaca) + stands(alpaca); });
    return best == herd.end() ? nullptr : *best;
}

/// One that nobody wears: the present of the day may have brought it already. His showcase says what may be worn.
Shared<Item> SpareHat() {
    const uint most = GamedataHandler::GetMaxItemLevel();
    for (const auto& spare : Inventory::Instance().GetAlpacaAccessoirie(Me, false))
        if (spare->Level() <= most) return spare;
    const auto types = GamedataHandler::GetTutorialList();
    const uint level = std::clamp(uint(GamedataHandler::GetPlayerLevel().Level), 1u, most);
    const auto& type = *engine::random::Pick(types);
    const auto hat = AlpacaAccessoirieItem::Create(0, level, type, true, Me);
    hat->SetCombatStats(AlpacaAccessoirieItem::GetCombatValues(Rarity::common, level, type));
    Inventory::Instance().SaveInventory(false);
    return hat;
}
void ShowHat() { ShowReward({SpareHat()}); }

Act PressHat(const std::string& then = {}) {
    return [then](Step& step) {
        std::vector<Target> way{Chosen, "Alpaca/Shelf/" + SpareHat()->ItemTypeName()};
        if (!then.empty()) way.push_back(then);
        Press(way)(step);
    };
}

const Tutorial accessory({
    .lesson = Lesson::AlpacaAccessory,
    .name = "AlpacaAccessory",
    .number = 17,
    .afterKill = AfterKill::Restart,
    .who = WhoNeedsAHat,
    .steps =
        {
            {Do([] { LetThemWalk(false); }), Say("Dialogs/AlpacaAccessory/1")},
            {Open(ShowHat), Press("OpenReward/Main"), Await(Trigger::CLOSEREWARDPANEL)},
            {Do(ReleaseFocus), Visit(Chosen)},
            {Press(Chosen)},
            {Until(HasPlaceForHat, 7), Do([] { FillUp(Key, 1); }), Press(Chosen, "Alpaca/UnlockAlpacaSlot"),
             Await(Trigger::PREMIUMUNLOCKSLOTPRESSED, 7)},
            {},
            {},
            {PressHat(), Await(Trigger::TRIGGERCLICKONEQUIPPABLE)},
            {PressHat("EquipItem/EquipButton"), Await(Trigger::TRIGGEREQUIPITEMBUTTON)},
        },
    .prepare = SettleIn,
});

/// The coolest hat that somebody wears. Who wore the first one may be sold, or walk in the hills: the lesson waits.
Shared<Character> WhoWearsTheBest() {
    Shared<Alpaca> model;
    int best = -1;
    for (const auto& alpaca : Inventory::Instance().GetAlpacasSortedBySortingType(true, Me, 0, true)) {
        const auto hat = HatOf(*alpaca);
        if (!hat) continue;
        const auto& stats = hat->CombatStats();
        const auto cool = std::ranges::find(stats, StatType::Coolness, &CombatStat::Key);
        const int coolness = cool == stats.end() ? 0 : int(cool->Value);
        if (coolness > best) best = coolness, model = alpaca;
    }
    return model;
}

constexpr int Sewn = 6;  // the row after the one in which the fabric is spent

/// Three stitches and a half more: enough for the first gain.
void GiveFabric() {
    const auto hat = HatOf(*Model());
    if (hat) FillUp(Fabric, uint(float(GamedataHandler::GetAlpacaAccessoireCost(hat->Level())) * 4.5f));
}
bool IsFull() {
    const auto hat = HatOf(*Model());
    return hat && hat->InfusedPower.PowerLevel >= GamedataHandler::GetAlpacaAccessoireMaxLevel(hat->ItemRarity());
}
const Tutorial accessoryUpgrade({
    .lesson = Lesson::AlpacaAccessoryUpgrade,
    .name = "AlpacaAccessoryUpgrade",
    .number = 20,
    .afterKill = [](int row) { return row < Sewn ? 0 : Sewn; },
    .who = WhoWearsTheBest,
    .steps =
        {
            {Do([] { LetThemWalk(false); }), Say("Dialogs/AlpacaAccessoryUpgrade/1")},
            {Do(ReleaseFocus), Visit(Chosen)},
            {Press(Chosen)},
            {Do(GiveFabric), Press(Chosen, "Alpaca/AccessorySlot"), Await(Trigger::TRIGGERCLICKONEQUIPPABLE)},
            {Press(Chosen, "Alpaca/AccessorySlot", "EquipItem/GearButton"), Await(Trigger::TRIGGERQUALLITYBUTTON)},
            {Until(IsFull, Sewn), Do(GiveFabric), Press("AlpacaGear/InfusingButton"),
             Await(Trigger::TRIGGERQUALLITYUPGRADE)},
            {Say("Dialogs/AlpacaAccessoryUpgrade/2")},
        },
    .prepare =
        [] {
            SettleIn();
            const auto alpaca = engine::Cast<Alpaca>(WhoNeedsAHat());
            if (HatOf(*alpaca)) return;
            if (alpaca->Equipment().EquipSlots.empty()) alpaca->Equipment().EquipSlots.push_back({});
            alpaca->EquipItem(SpareHat());
        },
});

}  // namespace
}  // namespace tundrel
