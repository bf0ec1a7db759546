#include "ui/trading/prep/ui_trading_mission_info_panel.h"

#include "core/hints.h"
#include "core/tell_player.h"
#include "economy/open_shop.h"
#include "engine/scene/type.h"

namespace tundrel {

static const engine::KnownType<UI_TradingMissionInfoPanel> known("UI_TradingMissionInfoPanel");
static const engine::KnownType<UI_ReplayTradingInfoPanel> knownReplay("UI_ReplayTradingInfoPanel");

void UI_TradingMissionInfoPanel::AskForFood(int) {
    OpenPremiumShop({ShopLayer::Ressources, ShopLayer::Diamonds}, "Resource Redirect");
}

void UI_TradingMissionInfoPanel::ExplainTrend(const std::string& title, const std::string& words) const {
    TellInPanel(title, words);
}

void UI_TradingMissionInfoPanel::OfferHelp() const { HelpLoser(HintType::EquipBetterDeco); }

void UI_ReplayTradingInfoPanel::OfferHelp() const {
    HelpLoser(HintType::EquipBetterDeco);
    HelpLoser(HintType::EquipBetterProduct);
}

}  // namespace tundrel
