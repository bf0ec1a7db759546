#include "items/kinds/generic_item.h"

namespace tundrel {

std::vector<std::string> GenericItem::ItemToPairs() const {
    auto pairs = Item::ItemToPairs();
    pairs.push_back(Pair(ITEMTYPE, TYPEGENERICITEM));
    return pairs;
}

}  // namespace tundrel
