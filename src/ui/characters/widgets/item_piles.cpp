#include "ui/characters/widgets/item_piles.h"

#include <algorithm>
#include <string_view>
#include <utility>

#include "items/interfaces.h"
#include "items/item.h"
#include "items/kinds/alpaca_accessory.h"
#include "items/kinds/goods.h"

namespace tundrel {

/// All that a player could tell them apart by. Materials and supplies count themselves.
static std::vector<int> LikenessOf(const Item& item) {
    if (dynamic_cast<const IStackable*>(&item) || dynamic_cast<const ResourceItem*>(&item)) return {int(item.UniqueID)};
    std::vector<int> likeness{-1, int(item.Level())};
    if (const auto* rare = dynamic_cast<const IRarity*>(&item)) likeness.push_back(int(rare->ItemRarity()));
    if (const auto* dyed = dynamic_cast<const ICustomviewed*>(&item)) likeness.push_back(dyed->GetStatID());
    if (const auto* outfit = dynamic_cast<const AlpacaAccessoirieItem*>(&item))
        likeness.insert(likeness.end(), {outfit->InfusedPower.PowerLevel, outfit->InfusedPower.UpgradeStep});
    if (const auto* able = dynamic_cast<const IStatable*>(&item))
        for (const auto& stat : able->CombatStats()) likeness.insert(likeness.end(), {int(stat.Key), stat.Value});
    return likeness;
}

ItemPiles::ItemPiles(const Items& items, const engine::Shared<Item>& wanted) {
    std::map<std::pair<std::string_view, std::vector<int>>, std::size_t> places;
    std::vector<std::size_t> placeOf;
    for (const auto& item : items) {
        const auto [place, isNew] = places.try_emplace({item->ItemTypeName(), LikenessOf(*item)}, m_tops.size());
        if (isNew) m_tops.push_back(item);
        if (item == wanted) m_tops[place->second] = item;
        placeOf.push_back(place->second);
    }
    for (std::size_t i = 0; i < items.size(); ++i) m_topOf[items[i].get()] = m_tops[placeOf[i]].get();
}

int ItemPiles::CountBelow(const Item& top) const {
    return int(std::ranges::count(m_topOf, &top, [](const auto& entry) { return entry.second; }));
}

const Item* ItemPiles::PileOf(const Item& item) const {
    const auto found = m_topOf.find(&item);
    return found == m_topOf.end() ? &item : found->second;
}

}  // namespace tundrel
