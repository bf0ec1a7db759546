#pragma once

#include <map>
#include <vector>

#include "engine/base/shared.h"

namespace tundrel {

class Item;

/// Things that are as good as each other lie on one pile, where the first of them was.
class ItemPiles {
public:
    using Items = std::vector<engine::Shared<Item>>;

    ItemPiles() = default;
    explicit ItemPiles(const Items& items, const engine::Shared<Item>& wanted = nullptr);  ///< which lies on top

    const Items& Tops() const { return m_tops; }
    int CountBelow(const Item& top) const;       ///< with the top itself; 0 for a stranger
    const Item* PileOf(const Item& item) const;  ///< its top; the item itself for a stranger

private:
    Items m_tops;
    std::map<const Item*, const Item*> m_topOf;
};

}  // namespace tundrel
