#include "items/kinds/farm_product.h"

#include <algorithm>

#include "core/kvr_utils.h"
#include "data/crafting_lookups.h"
#include "data/item_lookups.h"
#include "economy/openings.h"
#include "items/inventory.h"
#include "items/item_rolls.h"
#include "items/kinds/goods.h"
#include "items/kinds/slots.h"
#include "items/kinds/stored_text.h"
#include "items/kinds/worker.h"

namespace tundrel {

static const Item::Kind kind{Item::FARMPRODUCTTYPE, Item::TYPEPRODUCT, &FarmProduct::Read, &FarmProduct::Read};

FarmProduct::FarmProduct(uint level, const std::string& typeName, InventoryOwner owner)
    : Gear(level, typeName, owner) {}

engine::Shared<FarmProduct> FarmProduct::Create(uint uniqueID, uint level, const std::string& typeName, bool validate,
                                                std::optional<tundrel::Customview> look, InventoryOwner owner) {
    auto product = std::make_shared<FarmProduct>(level, typeName, owner);
    product->m_customview = look;
    if (!product->Store(uniqueID, validate)) return product;
    product->m_skillLevel.CombatLevel = int(level);
    Inventory::Instance().SaveInventory(false);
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

std::vector<std::string> FarmProduct::ItemToPairs() const {
    auto pairs = Item::ItemToPairs();
    pairs.push_back(Pair(ITEMTYPE, TYPEPRODUCT));
    pairs.push_back(Pair(LOOKSTATSID, GetStatID()));
    pairs.push_back(Pair(ITEMRARITY, int(m_Rarity)));
    pairs.push_back(Pair(COMBATSTATS, JsonHelper::ToJson(m_combatStats)));
    pairs.push_back(Pair(ITEMNEWSTATE, GetNewState()));
    return pairs;
}

IBM FarmProduct::GetIBM() const {
    IBM record = Item::GetIBM();
    record.IT = FARMPRODUCTTYPE;
    record.iD = {GetStatID(), int(m_Rarity), GetNewState(), CurrentUpgradeStep};
    record.sD = {JsonHelper::ToJson(m_combatStats)};
    return record;
}

engine::Shared<Item> FarmProduct::Read(const ItemInfo& pairs) {
    const stored::Head saved(pairs);
    auto product = Create(saved.uniqueID, saved.level, saved.typeName, false,
                          tundrel::Customview{GetValue<uint>(LOOKSTATSID, pairs)}, saved.owner);
    product->AssignedUniqueID = GetValue<uint>(ASSIGNEDUNIQUEID, pairs);
    if (const auto text = GetValue(COMBATSTATS, pairs); !text.empty())
        product->m_combatStats = JsonHelper::FromJson<CombatStat>(text);
    product->m_Rarity = Rarity(GetValue<int>(ITEMRARITY, pairs));
    product->SetNewState(GetValue<int>(ITEMNEWSTATE, pairs) == 1, false);
    return product;
}

engine::Shared<Item> FarmProduct::Read(const IBM& record, const std::string& typeName, bool rerollViewStat) {
    const Rarity rarity{record.Int(1)};
    const uint look = rerollViewStat && ItemRolls::Instance ? ItemRolls::Instance->createLook({}, {}, rarity, 0)
                                                            : uint(record.Int(0));
    auto product = Create(record.UI, record.L, typeName, false, tundrel::Customview{look}, record.O);
    product->AssignedUniqueID = record.AI;
    product->m_Rarity = rarity;
    product->SetNewState(record.Int(2) == 1, false);
    product->CurrentUpgradeStep = record.Int(3);
    product->m_combatStats = JsonHelper::FromJson<CombatStat>(record.Text(0));
    return product;
}

}  // namespace tundrel
