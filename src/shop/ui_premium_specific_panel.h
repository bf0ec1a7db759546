#pragma once

#include <string>

#include "engine/ui/image.h"
#include "engine/ui/text.h"
#include "framework/ui_panel.h"
#include "online/google_mobile_ads_manager.h"

namespace tundrel {

/// Sells one thing that has run out, for diamonds: keys, pigments, or tickets, which a film brings back, too.
class UI_PremiumSpecificPanel : public UIPanel {
public:
    void InitPremiumPanel(const std::string& type, bool isBigPack);
    void BuyPremiumSpecific();
    void AdSpecificAdd();
    void closePanel();

private:
    void Shown() override;
    void Hidden() override;
    void ShowPrice();
    void Give();
    bool IsTicket() const;
    AdType Film() const;  ///< that brings a ticket

    std::string m_premiumType;
    int PremiumPremiumCount = 3, DiamondPrice = 0;

    engine::Ref<engine::Text> PremiumCoin_Bar, CountText, DiamondCostText, TitleText, DescriptionText, VerbText;
    engine::Ref<engine::Image> ItemImage;
    engine::Ref<engine::Object> AdSpecialButton, Badge;

    BOOST_DESCRIBE_CLASS(UI_PremiumSpecificPanel, (UIPanel), (), (),
                         (PremiumCoin_Bar, CountText, DiamondCostText, TitleText, DescriptionText, VerbText, ItemImage,
                          AdSpecialButton, Badge))
};

}  // namespace tundrel
