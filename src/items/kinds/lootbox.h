#pragma once

#include <string>
#include <vector>

#include "engine/base/shared.h"
#include "items/interfaces.h"
#include "items/item.h"

namespace tundrel {

/// A stack of closed boxes of one type.
class LootboxItem : public Item, public IStoreable, public IStackable, public ILootboxable {
public:
    LootboxItem(uint level, const std::string& typeName, InventoryOwner owner, int stackSize);
    static engine::Shared<LootboxItem> Create(uint uniqueID, uint level, const std::string& typeName, bool validate,
                                              InventoryOwner owner, int stackSize);

    int GetStackSize() const override { return m_stackSize; }
    void ChangeStackSize(int delta) override { m_stackSize += delta; }
    void SetStackCopy(int amount) override;

    bool CanOpen() const override { return Owner() == InventoryOwner::Me; }
    Result GetLootboxResult() const override;
    std::vector<engine::Shared<Item>> OpenObject(bool selfManaged) override;  ///< economy/lootbox_opening.cpp

    bool GetNewState() const override { return false; }
    void SetNewState(bool, bool) override {}
    int GetCompareValue() const;
    /// League chests of different ranks hold different things.
    bool HasContentsOf(const LootboxItem& other) const { return LeagueRank() == other.LeagueRank(); }
    int CompareTo(const Item* other) const override;

    engine::Shared<Item> Clone(InventoryOwner owner, bool AddToInventory) const override;
    static const SavedKind Saved;

private:
    std::string TableName() const;  // league chests have a table for each rank
    int LeagueRank() const;         // 0 for all other boxes

    int m_stackSize;
};

}  // namespace tundrel
