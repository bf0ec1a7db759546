#include "items/kinds/decoration.h"

#include <algorithm>

#include "data/crafting_lookups.h"
#include "data/item_lookups.h"
#include "economy/openings.h"
#include "engine/base/log.h"
#include "engine/base/numbers.h"
#include "engine/base/random.h"
#include "items/golden_booths.h"
#include "items/inventory.h"
#include "items/item_rolls.h"
#include "items/kinds/booth.h"
#include "items/kinds/goods.h"
#include "items/kinds/slots.h"
#include "items/saved_kind.h"

namespace tundrel {

DecorationItem::DecorationItem(uint level, const std::string& typeName, InventoryOwner owner)
    : Gear(level, typeName, owner), m_slotPosition(Inventory::Instance().GetSlotPosition(typeName)) {}

engine::Shared<DecorationItem> DecorationItem::Create(uint uniqueID, uint level, const std::string& typeName,
                                                      bool validate, InventoryOwner owner) {
    auto& inventory = Inventory::Instance();
    if (!validate) inventory.AddTypeToCategory("boothdecoration", typeName);  // its record may come later
    auto piece = std::make_shared<DecorationItem>(level, typeName, owner);
    if (piece->Store(uniqueID, validate)) inventory.SaveInventory(false);
    return piece;
}

engine::Shared<Item> DecorationItem::Clone(InventoryOwner owner, bool AddToInventory) const {
    auto copy = AddToInventory ? Create(0, Level(), ItemTypeName(), true, owner)
                               : std::make_shared<DecorationItem>(Level(), ItemTypeName(), owner);
    copy->m_Rarity = m_Rarity;
    copy->m_combatStats = m_combatStats;
    return copy;
}

void DecorationItem::Delete() {
    if (AssignedUniqueID != 0)
        if (const auto booth = engine::Cast<Booth>(Inventory::Instance().GetItemByID(AssignedUniqueID)))
            booth->UnequipItem(shared_from_this());
    Item::Delete();
    DestroyItem();
}

void DecorationItem::ChangeType(const std::string& newType, bool validate) {
    auto& inventory = Inventory::Instance();
    if (!inventory.IsAllowed(newType)) return engine::log::Error("new type conv is not allowed to " + newType);
    if (Owner() == InventoryOwner::Me) {
        Count(ItemTypeName(), -1);
        Count(newType, 1);
    }
    inventory.ChangeType(shared_from_this(), newType);
    if (validate) inventory.SaveInventory(false);
}

// --- Stats

std::vector<CombatStat> DecorationItem::GetCombatValues(Rarity rarity, uint level, const std::string& typeName) {
    const auto& type = ItemLookups::GetItemStatTemplateData(typeName);
    const char* slotNames[] = {"Booth", "Stage", "Addon", "MiniAddon"};
    const auto slot = Inventory::Instance().GetSlotPosition(typeName);
    auto stats = CombatStatContainer::getCombatStatsByGearScore(
        false, rarity, ItemLookups::GetGearScoreDistributionPercentage(slotNames[int(slot)]), {0, 0},
        ItemLookups::GetGearScoreStats(level, rarity), type.BaseAttraction, type.PrestigeAttraction,
        type.SustainabilityAttraction, type.EntertainmentAttraction, type.AttractionSpeed, type.CritChance,
        type.CritBonus, type.AttractionBonus, level, false, false);
    if (rarity != Rarity::common) return stats;
    for (const auto& [trend, weight] : {std::pair(StatType::PrestigeAttraction, type.PrestigeAttraction),
                                        std::pair(StatType::EntertainmentAttraction, type.EntertainmentAttraction),
                                        std::pair(StatType::ConsciousAttraction, type.SustainabilityAttraction)}) {
        const auto rolled = std::ranges::find(stats, trend, &CombatStat::Key);
        if (weight == 0 && rolled != stats.end()) stats.erase(rolled);
    }
    return stats;
}

namespace {

/// A booth's pieces added up: its power counts at their mean level, and more with a golden piece.
struct Power {
    CombatStatContainer stats;
    uint levels = 0, pieces = 0;
    bool isGolden = false;

    void Add(const Item& item, const std::vector<CombatStat>& itsStats) {
        stats.AddCombatStat(itsStats);
        levels += item.Level();
        ++pieces;
        isGolden |= DecorationItem::IsPremium(item.ItemTypeName());
    }
    int Estimate() const {
        const float power = stats.getTradingPowerEstimate(pieces == 0 ? 0 : levels / pieces);
        return engine::ToInt(isGolden ? power * Booth::GoldenMultiplier : power);
    }
};

}  // namespace

bool DecorationItem::CheckItemImprovementOnSlot(const EquippedItems& equipment, uint, int) const {
    Power now, then;
    for (const auto& slot : equipment.EquipSlots) {
        const auto item = slots::ItemIn(slot);
        const auto* present = dynamic_cast<const IStatable*>(item.get());
        if (present) now.Add(*item, present->CombatStats());
        if (slot.slotPosition == m_slotPosition)
            then.Add(*this, m_combatStats);
        else if (present)
            then.Add(*item, present->CombatStats());
    }
    return then.Estimate() > now.Estimate();
}

float DecorationItem::PowerInEquipment(const EquippedItems& equipment, uint controllerLevel) const {
    const auto& all = equipment.EquipSlots;
    const auto own = std::ranges::find(all, m_slotPosition, &EquippmentSlot::slotPosition);
    const int slot = own == all.end() ? -1 : int(own - all.begin());
    return float(slots::Power(equipment, {}, controllerLevel, slot, m_combatStats));
}

int DecorationItem::GetCompareValue() const { return ItemLookups::GetGearScoreStats(Level(), m_Rarity); }

int DecorationItem::CompareTo(const Item* other) const {
    const auto* piece = dynamic_cast<const DecorationItem*>(other);
    return piece ? HighestFirst(GetCompareValue(), piece->GetCompareValue()) : 1;
}

// --- Recycling

bool DecorationItem::CanSalvage() const {
    return AssignedUniqueID == 0 && Owner() == InventoryOwner::Me && opens::Recycling.IsReached() &&
           !std::ranges::count(GoldenBooths, ItemTypeName());
}

Gear::SalvageResult DecorationItem::GetSalvageResult() const {
    // The help with the weakest slot starts anew: what it gave may just have been recycled.
    auto& weakestSlot = ItemRolls::Instance->lastBadestSlot;
    if (weakestSlot == m_slotPosition) weakestSlot = SlotPosition::Wares;
    const int scraps = CraftingLookups::GetDecoScraps(m_Rarity);
    return {{"OddParts", {scraps, scraps}}};
}

std::vector<engine::Shared<Item>> DecorationItem::GetSalvageResultItems() {
    std::vector<engine::Shared<Item>> results;
    for (const auto& [type, span] : GetSalvageResult())
        results.push_back(RawMaterial::GiveToPlayer(type, engine::random::RangeInclusive(span.first, span.second), {}));
    return results;
}

void DecorationItem::SalvageObject() { ShowAndRemove(GetSalvageResultItems()); }

// --- Saved games

const SavedKind DecorationItem::Saved{
    DECORATIONGTYPE,
    TYPEBOOTHDECORATION,
    [](uint level, const std::string& typeName, InventoryOwner owner) {
        Inventory::Instance().AddTypeToCategory("boothdecoration", typeName);  // its record may come later
        return SavedKind::New<DecorationItem>(level, typeName, owner);
    },
    {{COMBATSTATS, sD[0], &DecorationItem::m_combatStats},
     SavedField::Of<DecorationItem>(
         ITEMRARITY, iD[1], [](const DecorationItem& piece) { return std::to_string(int(piece.m_Rarity)); },
         [](DecorationItem& piece, const std::string& text) {
             FromSaved(piece.m_Rarity, text, SavedForm::Record);
             if (IsPremium(piece.ItemTypeName())) piece.m_Rarity = Rarity::legendary;  // older games thought less of it
         }),
     SavedNewState(iD[0])}};

}  // namespace tundrel
