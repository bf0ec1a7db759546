#pragma once

#include "framework/ui_panel.h"
#include "ui/characters/items/lootbox_result_table.h"
#include "ui/characters/widgets/stat_display_element.h"

namespace tundrel {

class Item;

/// All about one thing of the player's, and what he can do with it: set it up, recycle it, open it.
class UI_Item : public UIPanel {
public:
    void setItemInfo(const engine::Shared<Item>& item);
    void Refresh();

    void SalvageObject();
    void OnEquipButtonClick();
    void OpenObject();
    void ClickOnGear();

    static bool CanSalvage(const Item& item);

private:
    void Created() override;
    void ShowWords();
    void ShowPicture();
    void ShowBuilt();
    void ShowActions();

    engine::Shared<Item> m_Item;

    engine::Ref<engine::Text> NameText, TypeText, DescriptionText, m_level, gearPowerLevel;
    engine::Ref<engine::Image> m_picture, m_builtBack, m_builtFront;  // a piece of the booth as it stands there
    engine::Ref<engine::Rect> m_pane;
    engine::Ref<RarityCard> m_rarityCard;
    engine::Ref<StatList> m_stats;
    engine::Ref<LootboxResultTable> m_contents;
    engine::Ref<engine::Object> m_built, m_star, SalvageButton, equipButton, OpenButton, m_gearButton;

    BOOST_DESCRIBE_CLASS(UI_Item, (UIPanel), (), (),
                         (NameText, TypeText, DescriptionText, m_level, gearPowerLevel, m_picture, m_builtBack,
                          m_builtFront, m_pane, m_rarityCard, m_stats, m_contents, m_built, m_star, SalvageButton,
                          equipButton, OpenButton, m_gearButton))
};

}  // namespace tundrel
