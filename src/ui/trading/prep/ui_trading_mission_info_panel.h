#pragma once

#include "ui/trading/prep/ui_trading_mission_info_panel_v2.h"

namespace tundrel {

/// The bill without tools. Whoever has too little food is led to the shop.
class UI_TradingMissionInfoPanel : public UI_TradingMissionInfoPanel_v2 {
protected:
    bool HasTools() const override { return false; }
    void AskForFood(int cost) override;
    void ExplainTrend(const std::string& title, const std::string& words) const override;
    void OfferHelp() const override;

    BOOST_DESCRIBE_CLASS(UI_TradingMissionInfoPanel, (UI_TradingMissionInfoPanel_v2), (), (), ())
};

/// The same for one of the daily matches.
class UI_ReplayTradingInfoPanel : public UI_TradingMissionInfoPanel {
    void OfferHelp() const override;

    BOOST_DESCRIBE_CLASS(UI_ReplayTradingInfoPanel, (UI_TradingMissionInfoPanel), (), (), ())
};

}  // namespace tundrel
