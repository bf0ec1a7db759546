#pragma once

#include <vector>

#include "engine/ui/text.h"
#include "items/line_up.h"

namespace tundrel {

class ItemUIElement;
class Tool_ValueElement;

/// One piece of a rival's team: a ware, a decoration, or the alpaca itself. Its gear score gives it points for its
/// stats; those that its type fixes are locked.
class Tool_ItemElement : public engine::Component {
public:
    void InitItem(int rowID, int index, bool renderImage);  ///< index -1: the member itself

    static LookStats RollLook(Rarity rarity);

    // What its buttons do
    void DeleteObject();
    void ClickOnImage();  ///< the next product
    void SwitchRarity();
    void ChangeCustomViewRandom();
    void ChangeCustomViewFromAlpaca();

private:
    SpawnElement& Piece() const;
    void Change(bool isSeen);
    void ShowIcon();

    int m_row = 0, m_index = -1;

    std::vector<engine::Ref<Tool_ValueElement>> m_stats;
    engine::Ref<Tool_ValueElement> ItemLevel;
    engine::Ref<engine::Text> ItemName, m_rarity, GearScore, PrimaryPoints, SecPoints;
    engine::Ref<ItemUIElement> IconImage;
    engine::Ref<engine::Object> DeleteButton, SwitchRarityButton, LookDice, LookOfAlpaca;

    BOOST_DESCRIBE_CLASS(Tool_ItemElement, (engine::Component), (), (),
                         (m_stats, ItemLevel, ItemName, m_rarity, GearScore, PrimaryPoints, SecPoints, IconImage,
                          DeleteButton, SwitchRarityButton, LookDice, LookOfAlpaca))
};

}  // namespace tundrel
