#pragma once

#include "game.h"
#include "items/interfaces.h"
#include "items/item.h"
#include "items/saved_kind.h"

namespace tundrel {

/// The plainest thing one can own, for tests of the store itself. A heap of them is a stack.
class Pebble : public Item {
public:
    static constexpr int Number = 99;
    static constexpr std::string_view Tag = "PEBBLE";
    using Item::Item;

    static std::shared_ptr<Pebble> Create(const std::string& typeName, uint level = 1,
                                          InventoryOwner owner = InventoryOwner::Me) {
        auto pebble = std::make_shared<Pebble>(level, typeName, owner);
        pebble->Store(0, true);
        return pebble;
    }
    static std::shared_ptr<Pebble> Restore(uint id, const std::string& typeName) {
        auto pebble = std::make_shared<Pebble>(1, typeName, InventoryOwner::Me);
        pebble->Store(id, false);
        return pebble;
    }
};

inline const SavedKind pebbles{Pebble::Number, Pebble::Tag, &SavedKind::New<Pebble>, {}};

class Heap : public Item, public IStackable {
public:
    Heap(const std::string& typeName, int size, InventoryOwner owner = InventoryOwner::Me)
        : Item(1, typeName, owner), m_size(size) {}
    static std::shared_ptr<Heap> Create(const std::string& typeName, int size) {
        auto heap = std::make_shared<Heap>(typeName, size);
        heap->Store(0, true);
        return heap;
    }
    int GetStackSize() const override { return m_size; }
    void ChangeStackSize(int delta) override { m_size += delta; }
    void SetStackCopy(int amount) override { Create(ItemTypeName(), amount); }

private:
    int m_size;
};

}  // namespace tundrel
