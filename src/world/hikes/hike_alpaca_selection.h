#pragma once

#include <vector>

#include "engine/base/shared.h"
#include "engine/ui/button.h"
#include "framework/ui_panel.h"

namespace tundrel {

class Alpaca;
class UIAlpacaHikeButton;

/// What both panels of hikes ask: who goes?
class HikeAlpacaSelection : public UIPanel {
public:
    virtual void onAlpacaButtonClick(int idx);

protected:
    static bool CanSpareSomebody();  ///< says so if not
    void ShowWhoCouldGo();
    void clearSpawnedElements_AlpacaSelection();

    std::vector<engine::Shared<Alpaca>> m_alpacas;  // who could go, and their rows
    std::vector<engine::Ref<UIAlpacaHikeButton>> m_buttons;
    engine::Shared<Alpaca> selectedAlpaca;
    engine::Ref<UIAlpacaHikeButton> m_selectedButton;

    engine::Ref<engine::Object> m_selectAlpacaPanel, SelectButton_Alpaca, m_alpacaListContentParent;
    engine::Ref<engine::Button> m_startHikeButton;

    BOOST_DESCRIBE_CLASS(HikeAlpacaSelection, (UIPanel), (),
                         (m_selectAlpacaPanel, SelectButton_Alpaca, m_alpacaListContentParent, m_startHikeButton), ())
};

}  // namespace tundrel
