/*
 * Ranks alpacas, products, workers and booth pieces by estimated trading power, picks what would
 * strengthen the booth, and makes items from their type names. The sorted lists go through one
 * helper that measures each item once and then orders by those numbers. The picks for the booth
 * compare items that are free with what is in use, and come back empty when nothing gains.
 * GetRandomHuman and ConvertItemFromString take a flag that chooses between creating the item in
 * the inventory and handing out a loose one.
 */
#include <algorithm>

#include "core/lessons.h"
#include "data/goods.h"
#include "economy/gamedata_handler.h"
#include "engine/base/numbers.h"
#include "items/better_piece.h"
#include "items/inventory.h"
#include "items/item_rolls.h"
#include "items/kinds/alpaca.h"
#include "items/kinds/alpaca_accessory.h"
#include "items/kinds/booth.h"
#include "items/kinds/decoration.h"
#include "items/kinds/farm_product.h"
#include "items/kinds/goods.h"
#include "items/kinds/lootbox.h"
#include "items/kinds/slots.h"
#include "items/kinds/worker.h"
#include "items/own_order.h"

// Which item is the better one, and items made from their names.
namespace tundrel {

namespace {

int PowerOf(const std::vector<CombatStat>& stats, uint level) {
    return CombatStatContainer::GetTradingPowerEstimateRounded(stats, level);
}

// A negative level has to be raised to 0 before the conversion, as it would otherwise wrap round
// to a huge uint.
uint PlayerLevel() { return uint(std::max(0, GamedataHandler::GetPlayerLevel().Level)); }

/// Puts the best one first, then the best of the rest, and so on; equal ones may change their order, always alike.
template <class Kind, class Value>
List<Kind> Sorted(List<Kind> list, Value valueOf, bool ascending) {
    // The values are read once and kept beside the list, so every swap has to move both, or the
    // numbers would belong to the wrong items.
    std::vector<int> values;
    for (const auto& item : list) values.push_back(valueOf(*item));
    // Each round picks the best of what is left. Descending, the values 3, 5, 5 become 5, 3, 5 and
    // then 5, 5, 3. The comparison is strict, so a list whose values are all equal stays as it
    // came. With ascending set, the lowest value comes first.
    for (std::size_t i = 0; i < list.size(); ++i) {
        std::size_t best = i;
        for (std::size_t other = i + 1; other < list.size(); ++other)
            if (ascending ? values[other] < values[best] : values[other] > values[best]) best = other;
        std::swap(list[i], list[best]);
        std::swap(values[i], values[best]);
    }
    return list;
}

}  // namespace

// Only sorting type 0 ranks by power, equipment included. Any other type gives each alpaca the
// value 0, which keeps the order of GetAlpacas.
List<Alpaca> Inventory::GetAlpacasSortedBySortingType(bool justAdault, InventoryOwner owner, int sortingType,
                                                      bool ascending) const {
    const uint level = PlayerLevel();
    const auto power = [&](const Alpaca& alpaca) {
        return sortingType == 0 ? PowerOf(alpaca.GetEquippedCombatStats(), level) : 0;
    };
    return Sorted(GetAlpacas(justAdault, owner), power, ascending);
}

// With addAssigned false, products that are assigned to somebody are left out before the sorting.
// Types other than 0 keep the order of GetProducts.
List<FarmProduct> Inventory::GetProductsSortedBySortingType(InventoryOwner owner, bool addAssigned, int sortingType,
                                                            bool ascending) const {
    const uint level = PlayerLevel();
    const auto power = [&](const FarmProduct& product) {
        return sortingType == 0 ? PowerOf(product.CombatStats(), level) : 0;
    };
    return Sorted(GetProducts(owner, addAssigned), power, ascending);
}

List<Worker> Inventory::GetWorkerSortedBySortingType(InventoryOwner owner, int sortingType, bool ascending) const {
    const uint level = PlayerLevel();
    const auto power = [&](const Worker& worker) {
        return sortingType == 0 ? PowerOf(worker.CombatStats(), level) : 0;
    };
    return Sorted(GetWorker(owner), power, ascending);
}

// The groups follow each other in a fixed order, and each is put in its own order before it is
// appended. The call may create missing resource items, so it can change the inventory and is not
// const.
List<Item> Inventory::GetAllStoreables(InventoryOwner owner, bool addAssigned) {
    List<Item> all;
    const auto append = [&](const auto& group) { all.insert(all.end(), group.begin(), group.end()); };
    append(InOwnOrder(GetRawmaterials(owner)));
    for (const char* resource : {goods::Tickets, goods::Pigment, goods::Fabric, goods::Key}) {
        // A resource without an item gets one first, which is why it is looked up again below. Its
        // level serves as the amount, and a resource at 0 is not listed.
        if (!GetFirstItem(resource)) ResourceItem::Create(0, 0, resource, true, InventoryOwner::Me);
        if (const auto amount = GetFirstItem(resource); amount && amount->Level() != 0) all.push_back(amount);
    }
    append(InOwnOrder(GetPremiumItems(owner)));
    append(InOwnOrder(GetAlpacaAccessoirie(owner, addAssigned)));
    append(InOwnOrder(GetDecoration(owner, addAssigned)));
    append(InOwnOrder(GetProducts(owner, addAssigned)));
    return all;
}

// --- The booth

BetterPiece BetterPiece::For(const Booth& booth, const EquippmentSlot& slot) {
    // A piece is measured twice: by its gain over what lies in this slot, and by what the whole
    // booth would gain from the exchange.
    const auto& inventory = Inventory::Instance();
    const auto powerOf = [&](const DecorationItem& piece) {
        return engine::ToInt(piece.PowerInEquipment(booth.Equipment(), booth.TradingPowerLevel()));
    };
    const auto present = inventory.GetDecoItem(slot.DynID);
    // An empty slot counts as power 0, so there a piece gains its full power.
    const int power = present ? powerOf(*present) : 0;
    BetterPiece best;
    for (const auto& piece : InOwnOrder(inventory.GetDecoration(InventoryOwner::Me, false))) {
        if (piece->m_slotPosition != slot.slotPosition) continue;
        const BetterPiece better{piece, powerOf(*piece) - power};
        // The cheap comparison comes first, so the whole booth is worked out only for a piece that
        // beats the best so far. With 40 in the slot, pieces of 55 and 50 gain 15 and 10; the
        // second can still win if the first brings the booth no rise. Of equal gains the earlier
        // piece stays.
        if (better.gain > best.gain && better.Rise(booth) > 0) best = better;
    }
    return best;
}

// Power of the whole booth with this piece put in, minus its power now. It can be negative, and it
// is 0 without a piece or when no slot fits, as both sides are then the same.
int BetterPiece::Rise(const Booth& booth) const {
    if (!piece) return 0;
    // This is a copy, so the trial exchange below leaves the booth itself alone.
    EquippedItems then = booth.Equipment();
    const auto slot = std::ranges::find(then.EquipSlots, piece->m_slotPosition, &EquippmentSlot::slotPosition);
    if (slot != then.EquipSlots.end()) slot->DynID = piece->UniqueID;
    const auto power = [](const EquippedItems& pieces) {
        // One premium piece is enough to multiply the power of the entire set. If the only one
        // gives way to a plain piece, the multiplier is lost, so a piece that is stronger by
        // itself may still weaken the booth.
        const bool isGolden = std::ranges::any_of(
            slots::Items(pieces), [](const auto& item) { return DecorationItem::IsPremium(item->ItemTypeName()); });
        const int plain = PowerOf(slots::Stats(pieces, {}).combatStats, slots::MeanLevel(pieces));
        return isGolden ? engine::ToInt(float(plain) * Booth::GoldenMultiplier) : plain;
    };
    return power(then) - power(booth.Equipment());
}

// Takes the largest gain over all slots; on a tie the earlier slot wins. The caller gets the piece
// alone and finds its slot by the piece's m_slotPosition.
engine::Shared<DecorationItem> Inventory::GetBetterItemToEquipForBooth() const {
    const auto booth = OwnBooth();
    if (!booth) return nullptr;
    BetterPiece best;
    for (const auto& slot : booth->Equipment().EquipSlots)
        if (const auto better = BetterPiece::For(*booth, slot); better.gain > best.gain) best = better;
    return best.piece;
}

// Tries each free product on each worker of the booth and keeps the pair with the largest gain,
// though only the product is returned. Products come strongest first, so of equal gains the one
// with more power of its own is kept.
engine::Shared<FarmProduct> Inventory::GetBetterProductToEquipForBooth() const {
    const auto workers = Booth::GetBoothWorker();
    engine::Shared<FarmProduct> best;
    int bestGain = 0;
    for (const auto& product : GetProductsSortedBySortingType(InventoryOwner::Me, false, 0, false)) {
        for (const auto& worker : workers) {
            const uint level = worker->TradingPowerLevel();
            if (!product->CheckItemImprovementOnSlot(worker->Equipment(), level, worker->SkillLevel().CombatLevel))
                continue;
            const int gain =
                product->PowerInEquipment(*worker, level) - PowerOf(worker->GetEquippedCombatStats(), level);
            // As bestGain starts at 0, a product that changes nothing or makes things worse is
            // never chosen.
            if (gain <= bestGain) continue;
            bestGain = gain;
            best = product;
        }
    }
    return best;
}

engine::Shared<Alpaca> Inventory::GetBetterAlpacaToEquipForBooth() const {
    const auto team = Booth::GetBoothAlpaca();
    auto others = GetAlpacasSortedBySortingType(true, InventoryOwner::Me, 0, false);
    // Adults that are expecting or already in the team can't be suggested. The erasing keeps the
    // order, so the front stays the strongest.
    std::erase_if(others, [&](auto& alpaca) { return alpaca->IsExpecting() || std::ranges::count(team, alpaca) > 0; });
    if (others.empty()) return nullptr;
    // With a free place any further alpaca helps, so nobody has to be beaten.
    if (int(team.size()) < Booth::GetMaxAlpacaSlots()) return others.front();

    const auto power = [level = PlayerLevel()](const engine::Shared<Alpaca>& alpaca) {
        return PowerOf(alpaca->GetEquippedCombatStats(), level);
    };
    const auto weakest = std::ranges::min_element(team, {}, power);
    // A full team changes only for a real gain: with 30 and 45 in the team, a 38 replaces the 30,
    // but another 30 does not. The test for end covers an empty team, which has no weakest member
    // to read.
    return weakest != team.end() && power(others.front()) > power(*weakest) ? others.front() : nullptr;
}

// --- Made to order

List<Item> Inventory::ReserveItem(const std::string& typeName, int Count) const {
    // Anything that is not a raw material counts as one piece.
    const auto sizeOf = [](const Item& item) {
        const auto* stack = dynamic_cast<const RawMaterial*>(&item);
        return stack ? stack->GetStackSize() : 1;
    };
    List<Item> reserved;
    int total = 0;
    // Small stacks are used up first. For a Count of 10, stacks of 3, 5 and 10 give the 3, the 5
    // and a new part of 2. If there is too little, the list adds up to less than Count, so the
    // caller has to check the sum.
    for (const auto& item : Sorted(GetItemByName(typeName), sizeOf, true)) {
        const int size = sizeOf(*item);
        if (total + size > Count) {
            // The part is a new object with the level and stats of the stack it stands for; that
            // stack is not reduced here.
            const auto part = std::make_shared<RawMaterial>(item->Level(), typeName, Count - total, InventoryOwner::Me);
            if (const auto* whole = dynamic_cast<const RawMaterial*>(item.get()))
                part->SetStats(whole->GetCustomView());
            reserved.push_back(part);
            break;
        }
        total += size;
        reserved.push_back(item);
        if (total == Count) break;
    }
    return reserved;
}

engine::Shared<Worker> Inventory::GetRandomHuman(uint Level, const std::string& humanType, bool addInventory,
                                                 InventoryOwner owner, HumanType humanTypes) {
    const auto look = ItemRolls::GetRandomHumanLook(humanTypes);
    return addInventory ? Worker::Create(0, Level, humanType, true, look, owner, true)
                        : std::make_shared<Worker>(Level, humanType, look, owner, true);
}

// The rarity is ignored, and count matters only for premium items; a lootbox is made as a single
// one. Other categories give null, as does the golden megaphone until its lesson has been learned.
engine::Shared<Item> Inventory::ConvertItemFromString(const std::string& ItemType, uint level, int count, Rarity,
                                                      bool addToInventory) {
    constexpr auto Me = InventoryOwner::Me;
    const std::string category = GetPackageCategorieByItem(ItemType);
    if (category == "LOOTBOX") {
        if (addToInventory) return LootboxItem::Create(0, level, ItemType, true, Me, 1);
        return std::make_shared<LootboxItem>(level, ItemType, Me, 1);
    }
    if (category == "USEABLES") {
        if (addToInventory) return UseableItem::Create(0, level, ItemType, true, Me);
        return std::make_shared<UseableItem>(level, ItemType, Me);
    }
    if (category == "PREMIUM") {
        if (ItemType == goods::GoldenMegaphone && !HasLearned(Lesson::PremiumUseable)) return nullptr;
        if (addToInventory) return PremiumItem::Create(0, level, ItemType, count, true, Me);
        return std::make_shared<PremiumItem>(level, ItemType, count, Me);
    }
    return nullptr;
}

// Types the player's level allows are preferred. If there are none for this slot, or UseNoLevel is
// set, the general rolled items decide; the result can still be empty.
std::vector<std::string> Inventory::GetPossibleDecorationBySlotPos(SlotPosition slotPosition, bool UseNoLevel) const {
    std::vector<std::string> forSlot;
    for (const auto& type : GetAllTypesByCategory("boothdecoration"))
        if (GetSlotPosition(type) == slotPosition) forSlot.push_back(type);
    const auto among = [&](const std::vector<std::string>& allowed) {
        auto possible = forSlot;
        std::erase_if(possible, [&](auto& type) { return std::ranges::find(allowed, type) == allowed.end(); });
        return possible;
    };
    auto possible = UseNoLevel ? std::vector<std::string>() : among(GamedataHandler::GetLevelDependentRolledItems());
    return possible.empty() ? among(GamedataHandler::GetRolledItems(true)) : possible;
}

uint Inventory::GetRandomLookByRarity(Rarity rarity) {
    // Common is rolled as uncommon. Only epic and legendary keep a C2 and C2T that differ from C1
    // and C1T.
    if (rarity == Rarity::common) rarity = Rarity::uncommon;
    LookStats look = GetLookStat(ItemRolls::Instance->createLook({}, {}, rarity, 0));
    look.TCP = 1;
    if (rarity != Rarity::epic && rarity != Rarity::legendary) {
        look.C2 = look.C1;
        look.C2T = look.C1T;
    }
    // The changes above were made to a local copy, so they count only once it is added here.
    return AddLookStat(look);
}

}  // namespace tundrel
