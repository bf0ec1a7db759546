#include "items/kinds/lootbox.h"

#include "items/inventory.h"
#include "items/saved_kind.h"

namespace tundrel {

LootboxItem::LootboxItem(uint level, const std::string& typeName, InventoryOwner owner, int stackSize)
    : Item(level, typeName, owner), m_stackSize(stackSize) {}

engine::Shared<LootboxItem> LootboxItem::Create(uint uniqueID, uint level, const std::string& typeName, bool validate,
                                                InventoryOwner owner, int stackSize) {
    auto boxes = std::make_shared<LootboxItem>(level, typeName, owner, stackSize);
    boxes->Store(uniqueID, validate);
    return boxes;
}

engine::Shared<Item> LootboxItem::Clone(InventoryOwner owner, bool AddToInventory) const {
    if (AddToInventory) return Create(0, Level(), ItemTypeName(), true, owner, m_stackSize);
    return std::make_shared<LootboxItem>(Level(), ItemTypeName(), owner, m_stackSize);
}

void LootboxItem::SetStackCopy(int amount) { Create(0, Level(), ItemTypeName(), true, Owner(), amount); }

int LootboxItem::LeagueRank() const {
    return ItemTypeName() == "LeagueChest" && Level() >= 1 && Level() <= 4 ? int(Level()) : 0;
}

std::string LootboxItem::TableName() const {
    const int rank = LeagueRank();
    return rank == 0 ? ItemTypeName() : ItemTypeName() + "_" + std::to_string(rank);
}

int LootboxItem::GetCompareValue() const {
    static constexpr std::pair<const char*, int> Values[] = {
        {"Mystery Box", 40}, {"Splendid Box", 30}, {"VIP Chest", 20},   {"Effort Box", 17},
        {"Present", 14},     {"Market Crate", 13}, {"Supply Crate", 10}};
    for (const auto& [type, value] : Values)
        if (ItemTypeName() == type) return value;
    return 0;
}

int LootboxItem::CompareTo(const Item* other) const {
    const auto* box = dynamic_cast<const LootboxItem*>(other);
    return box ? HighestFirst(GetCompareValue(), box->GetCompareValue()) : 1;
}

// --- Saved games

const SavedKind LootboxItem::Saved{
    LOOTBOXTYPE,
    TYPELOOTBOX,
    [](uint level, const std::string& typeName, InventoryOwner owner) {
        return engine::Shared<LootboxItem>(std::make_shared<LootboxItem>(level, typeName, owner, 1));
    },
    {{ITEMSTACKSIZE, iD[0], &LootboxItem::m_stackSize}},
    SavedKind::Holder::Nobody};

}  // namespace tundrel
