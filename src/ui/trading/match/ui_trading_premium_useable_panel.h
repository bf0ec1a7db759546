#pragma once

#include "engine/ui/text.h"
#include "framework/ui_panel.h"

namespace tundrel {

/// Sells golden megaphones during a match, which holds its breath meanwhile.
class UI_TradingPremiumUseablePanel : public UIPanel {
public:
    void BuyPremiumUseable();
    void closePanel();

private:
    void Shown() override;
    void Hidden() override;
    void Buy();

    int DiamondPrice = 0, PremiumPhoneCount = 3;
    engine::Ref<engine::Text> PremiumCoin_Bar, TitleText, DescriptionText, DiamondCostText, m_countText;

    BOOST_DESCRIBE_CLASS(UI_TradingPremiumUseablePanel, (UIPanel), (), (),
                         (PremiumPhoneCount, PremiumCoin_Bar, TitleText, DescriptionText, DiamondCostText, m_countText))
};

}  // namespace tundrel
