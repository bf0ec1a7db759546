#include "ui/characters/items/lootbox_result_table.h"

#include <algorithm>

#include "core/loca_helper.h"
#include "engine/scene/template.h"
#include "engine/scene/type.h"
#include "framework/cost_text.h"
#include "scenes/item_factory.h"

namespace tundrel {

using namespace engine;

static const KnownType<LootboxResultTableElement> element;
static const KnownType<LootboxResultTable> table;

bool LootboxResultTableElement::setTableInfo(const LootboxElement& content, int least, int most) {
    const bool isPiece = content.Type == "Deco", isOptional = isPiece && least < 1 && most != least;
    m_icon->SetSprite(isPiece ? "item-GenericBooth" : ItemFactory::GetItemSprite(content.Type));
    m_rarity->object().SetActive(isPiece);
    if (isPiece) m_rarity->SetRarity(content.Rarity);
    m_sure->SetActive(!isOptional);
    m_maybe->SetActive(isOptional);
    const auto from = ShortAmount(least), to = ShortAmount(most);
    m_itemText->SetText(isOptional      ? LocaHelper::GetSingleWord("optional")
                        : least == most ? from
                                        : from + "\u2013" + to);
    return isOptional;
}

/// What comes for sure and may come once more is one thing: "1-2".
static ILootboxable::Result Together(const ILootboxable::Result& contents) {
    ILootboxable::Result sums;
    for (const auto& [content, span] : contents) {
        if (span.second <= 0) continue;
        const auto known = std::ranges::find(sums, content, [](const auto& entry) { return entry.first; });
        if (known == sums.end())
            sums.emplace_back(content, span);
        else
            known->second = {known->second.first + span.first, known->second.second + span.second};
    }
    return sums;
}

void LootboxResultTable::Show(const ILootboxable::Result& all) {
    const auto contents = Together(all);
    for (std::size_t i = contents.size(); i < m_LootboxResultTableList.size(); ++i)
        m_LootboxResultTableList[i]->object().SetActive(false);
    int sure = 0;
    for (std::size_t i = 0; i < contents.size(); ++i) {
        if (i == m_LootboxResultTableList.size())
            m_LootboxResultTableList.push_back(
                Template("panels/BoxContent").Copy(&object()).Get<LootboxResultTableElement>());
        const auto& [content, span] = contents[i];
        auto& row = *m_LootboxResultTableList[i];
        row.object().SetActive(true);
        if (!row.setTableInfo(content, span.first, span.second)) row.object().SetIndex(sure++);
    }
}

}  // namespace tundrel
