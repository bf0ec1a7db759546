#pragma once

#include <array>
#include <vector>

#include "framework/ui_panel.h"
#include "ui/characters/items/box_picture.h"
#include "ui/characters/items/lootbox_result_table.h"
#include "ui/characters/widgets/ui_pick_button.h"

namespace tundrel {

class LootboxItem;

/// The player's chests: what the chosen one may hold, and one or five of them opened.
class UI_LootboxPanel : public UIPanel {
public:
    void selectLootbox(int index);
    void OpenObject();
    void OpenMultiple();
    int GetSelectedCount() const;

    static constexpr std::array Types{"Mystery Box",  "Supply Crate", "Splendid Box", "Effort Box",
                                      "Market Crate", "Present",      "VIP Chest"};
    static constexpr int openMultipleAmount = 5;

private:
    using Boxes = std::vector<engine::Shared<LootboxItem>>;
    static Boxes BoxesOf(int index);

    void Created() override;
    void Shown() override;
    void Hidden() override;
    void OnUpdateUI();
    void setupLootboxButtons();
    void OpenOne();
    void OpenFive();
    void Open(int boxes, void (UI_LootboxPanel::*open)());

    int m_selectedIdx = -1;

    std::vector<engine::Ref<UI_PickButton>> m_lootboxSelectionElements;
    engine::Ref<engine::Text> m_currentlySelectedLootbox_title;
    engine::Ref<BoxPicture> m_currentlySelectedLootbox_Icon;
    engine::Ref<LootboxResultTable> m_contents;
    engine::Ref<engine::Object> m_openMultipleButton;

    BOOST_DESCRIBE_CLASS(UI_LootboxPanel, (UIPanel), (), (),
                         (m_lootboxSelectionElements, m_currentlySelectedLootbox_title, m_currentlySelectedLootbox_Icon,
                          m_contents, m_openMultipleButton))
};

}  // namespace tundrel
