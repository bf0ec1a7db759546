#include "items/kinds/farm_product.h"

#include <algorithm>

#include "data/crafting_lookups.h"
#include "data/item_lookups.h"
#include "economy/openings.h"
#include "items/inventory.h"
#include "items/kinds/goods.h"
#include "items/kinds/slots.h"
#include "items/kinds/worker.h"
#include "items/saved_kind.h"

namespace tundrel {

FarmProduct::FarmProduct(uint level, const std::string& typeName, InventoryOwner owner)
    : Gear(level, typeName, owner) {}

engine::Shared<FarmProduct> FarmProduct::Create(uint uniqueID, uint level, const std::string& typeName, bool validate,
                                                std::optional<tundrel::Customview> look, InventoryOwner owner) {
    auto product = std::make_shared<FarmProduct>(level, typeName, owner);
    product->m_customview = look;
    if (product->Store(uniqueID, validate)) Inventory::Instance().SaveInventory(false);
    return product;
}

int FarmProduct::GetStatID() const { return m_customview ? int(m_customview->LookStatsID) : 0; }

// --- Worn by a worker

bool FarmProduct::CheckItemImprovementOnSlot(const EquippedItems& equipment, uint playerLevel,
                                             int ownerAttraction) const {
    return slots::Improves(equipment, *this, m_combatStats, playerLevel, ownerAttraction);
}

int FarmProduct::PowerInEquipment(const Worker& worker, uint playerLevel) const {
    const auto& equipment = worker.Equipment();
    const auto powerAt = [&](int slot) {
        return slots::Power(equipment, worker.CombatStats(), playerLevel, slot, m_combatStats);
    };
    const auto& all = equipment.EquipSlots;
    for (int i = 0; i < int(all.size()); ++i) {
        const auto worn = slots::ItemIn(all[std::size_t(i)]);
        if (!worn || worn->ItemTypeName() == ItemTypeName()) return powerAt(i);
    }
    int best = 0;
    for (int i = 0; i < int(all.size()); ++i) best = std::max(best, powerAt(i));
    return best;
}

int FarmProduct::GetCompareValue() const { return ItemLookups::GetGearScoreStats(Level(), m_Rarity); }

int FarmProduct::CompareTo(const Item* other) const {
    const auto* product = dynamic_cast<const FarmProduct*>(other);
    return product ? HighestFirst(GetCompareValue(), product->GetCompareValue()) : 1;
}

// --- Recycling

bool FarmProduct::CanSalvage() const {
    return AssignedUniqueID == 0 && Owner() == InventoryOwner::Me && opens::Recycling.IsReached();
}

Gear::SalvageResult FarmProduct::GetSalvageResult() const {
    const int wool = CraftingLookups::GetItemProductCraftingInfo(ItemTypeName(), Level()).RecycleWool;
    return {{"Wool", {wool, wool}}};
}

std::vector<engine::Shared<Item>> FarmProduct::GetSalvageResultItems() {
    int wool = 0;
    for (const auto& [type, span] : GetSalvageResult()) wool += std::max(1, span.first);
    const tundrel::Customview look{Inventory::Instance().AddLookStat({})};
    return {RawMaterial::GiveToPlayer("Wool", wool, look)};
}

void FarmProduct::SalvageObject() { ShowAndRemove(GetSalvageResultItems()); }

// --- Saved games

const SavedKind FarmProduct::Saved{FARMPRODUCTTYPE,
                                   TYPEPRODUCT,
                                   [](uint level, const std::string& typeName, InventoryOwner owner) {
                                       auto product = SavedKind::New<FarmProduct>(level, typeName, owner);
                                       product->SetStats({});  // a saved one has a look, if only the first
                                       return product;
                                   },
                                   {SavedLook<FarmProduct>(iD[0]),
                                    {ITEMRARITY, iD[1], &FarmProduct::m_Rarity},
                                    {COMBATSTATS, sD[0], &FarmProduct::m_combatStats},
                                    SavedNewState(iD[2]),
                                    {"", iD[3], &FarmProduct::CurrentUpgradeStep}}};

}  // namespace tundrel
