#pragma once

#include <vector>

#include "engine/scene/object.h"
#include "items/interfaces.h"
#include "ui/characters/widgets/rarity_card.h"

namespace tundrel {

/// One line of what a box may hold.
class LootboxResultTableElement : public engine::Component {
public:
    bool setTableInfo(const LootboxElement& element, int least, int most);  ///< true: only maybe

private:
    engine::Ref<engine::Image> m_icon;
    engine::Ref<engine::Text> m_itemText;
    engine::Ref<RarityCard> m_rarity;
    engine::Ref<engine::Object> m_sure, m_maybe;  // the paper, and a dashed line instead
    BOOST_DESCRIBE_CLASS(LootboxResultTableElement, (engine::Component), (), (),
                         (m_icon, m_itemText, m_rarity, m_sure, m_maybe))
};

/// What a box holds for sure, then what it may hold.
class LootboxResultTable : public engine::Component {
public:
    void Show(const ILootboxable::Result& all);

private:
    std::vector<engine::Ref<LootboxResultTableElement>> m_LootboxResultTableList;
    BOOST_DESCRIBE_CLASS(LootboxResultTable, (engine::Component), (), (), ())
};

}  // namespace tundrel
