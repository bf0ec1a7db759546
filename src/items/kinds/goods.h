#pragma once

#include <optional>
#include <string>

#include "engine/base/shared.h"
#include "items/kinds/storeable.h"

namespace tundrel {

/// Wool, yarn, fleece and parts, in stacks; wool keeps the look of its alpaca.
class RawMaterial : public Storeable, public IStackable, public ICustomviewed, public IRarity {
public:
    RawMaterial(uint level, const std::string& typeName, int stackSize, InventoryOwner owner);
    static engine::Shared<RawMaterial> Create(uint uniqueID, uint level, const std::string& typeName, int stackSize,
                                              bool validate, std::optional<Customview> look, InventoryOwner owner);

    /// Puts so much into the player's stacks. What it gives is for showing only.
    static engine::Shared<Item> GiveToPlayer(const std::string& typeName, int amount, std::optional<Customview> look);

    int GetStackSize() const override { return m_stackSize; }
    void ChangeStackSize(int delta) override { m_stackSize += delta; }
    void SetStackCopy(int amount) override;

    int GetStatID() const override;
    std::optional<tundrel::Customview> GetCustomView() const override { return m_customview; }
    void SetStats(std::optional<tundrel::Customview> look) { m_customview = look; }
    Rarity ItemRarity() const override { return m_Rarity; }

    int GetCompareValue() const;
    int CompareTo(const Item* other) const override;

    engine::Shared<Item> Clone(InventoryOwner owner, bool AddToInventory) const override;
    static const SavedKind Saved;

private:
    int m_stackSize;
    std::optional<tundrel::Customview> m_customview;
    Rarity m_Rarity = Rarity::common;  // given by the type
};

/// Bonbons, vouchers and the golden megaphone, in stacks.
class PremiumItem : public Storeable, public IStackable, public IRarity {
public:
    PremiumItem(uint level, const std::string& typeName, int stackSize, InventoryOwner owner);
    static engine::Shared<PremiumItem> Create(uint uniqueID, uint level, const std::string& typeName, int stackSize,
                                              bool validate, InventoryOwner owner);

    int GetStackSize() const override { return m_stackSize; }
    void ChangeStackSize(int delta) override { m_stackSize += delta; }
    void SetStackCopy(int amount) override;
    Rarity ItemRarity() const override { return m_Rarity; }

    int CompareTo(const Item* other) const override { return 0; }

    void Delete() override;
    engine::Shared<Item> Clone(InventoryOwner owner, bool AddToInventory) const override;
    static const SavedKind Saved;

private:
    int m_stackSize;
    Rarity m_Rarity = Rarity::common;  // given by the type
};

/// An amount of something; the level is the amount.
class ResourceItem : public Storeable {
public:
    ResourceItem(uint level, const std::string& typeName, InventoryOwner owner);
    static engine::Shared<ResourceItem> Create(uint uniqueID, uint level, const std::string& typeName, bool validate,
                                               InventoryOwner owner);

    void SetNewState(bool state, bool save) override;  ///< resources are never new
    int CompareTo(const Item* other) const override { return 0; }

    engine::Shared<Item> Clone(InventoryOwner owner, bool AddToInventory) const override;
    static const SavedKind Saved;
};

/// One tool for a trading match: megaphone, sleeping powder, treats, rain cloud or confetti.
class UseableItem : public Storeable {
public:
    UseableItem(uint level, const std::string& typeName, InventoryOwner owner);
    static engine::Shared<UseableItem> Create(uint uniqueID, uint level, const std::string& typeName, bool validate,
                                              InventoryOwner owner);

    UseableType m_useableType{};  // given by the type

    int CompareTo(const Item* other) const override { return 0; }

    void Delete() override;  ///< in the loadout another one of its type takes its place
    engine::Shared<Item> Clone(InventoryOwner owner, bool AddToInventory) const override;
    static const SavedKind Saved;
};

}  // namespace tundrel
