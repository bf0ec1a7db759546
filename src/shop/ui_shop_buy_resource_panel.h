#pragma once

#include <array>
#include <vector>

#include "engine/ui/controls.h"
#include "engine/ui/image.h"
#include "framework/ui_panel.h"
#include "shop/storage_fill.h"

namespace tundrel {

/// Fills up one thing for diamonds, in three steps.
class UI_ShopBuyResourcePanel : public UIPanel {
public:
    void Init(ResourceType resourceType);
    void OnButtonClick_LowestFill() { Buy(FillState::Perc10); }
    void OnButtonClick_MiddleFill() { Buy(FillState::Perc50); }
    void OnButtonClick_MaxFill() { Buy(FillState::Full); }
    static void AddWatch();  ///< counts a film

private:
    static constexpr std::array steps{FillState::Perc10, FillState::Perc50, FillState::Full};

    void Created() override;
    void Refresh();
    void Buy(FillState state);

    ResourceType m_ResourceType = ResourceType::AlpacaCoin;
    engine::Ref<engine::Text> m_titleText;
    engine::Ref<engine::ProgressBar> resource_Bar;
    std::vector<engine::Ref<engine::Image>> m_resourceImages;                     // the first one is the counter
    std::vector<engine::Ref<engine::Text>> m_captions, m_fillTexts, m_costTexts;  // of each step
    std::vector<engine::Ref<engine::Button>> m_fillButtons;
    engine::Ref<engine::Object> m_cook, m_bystander;  // who keeps the player company

    BOOST_DESCRIBE_CLASS(UI_ShopBuyResourcePanel, (UIPanel), (), (),
                         (m_titleText, resource_Bar, m_resourceImages, m_captions, m_fillTexts, m_costTexts,
                          m_fillButtons, m_cook, m_bystander))
};

}  // namespace tundrel
