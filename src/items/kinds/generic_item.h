#pragma once

#include "items/interfaces.h"
#include "items/item.h"

namespace tundrel {

/// Shows a reward's type, level and rarity before it is rolled. Never owned, never read back.
class GenericItem : public Item, public IRarity {
public:
    using Item::Item;

    Rarity ItemRarity() const override { return m_Rarity; }
    void SetRarity(Rarity rarity) { m_Rarity = rarity; }
    static const SavedKind Saved;

private:
    Rarity m_Rarity = Rarity::common;
};

}  // namespace tundrel
