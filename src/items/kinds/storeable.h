#pragma once

#include "items/interfaces.h"
#include "items/item.h"

namespace tundrel {

/// Lies in the bag, where it is new until the player has seen it.
class Storeable : public Item, public IStoreable {
public:
    using Item::Item;

    bool GetNewState() const override;
    void SetNewState(bool state, bool save) override;
};

}  // namespace tundrel
