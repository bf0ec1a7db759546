#include "ui/trading/match/ui_trading_premium_useable_panel.h"

#include <string>

#include "core/event_bus.h"
#include "core/loca_helper.h"
#include "core/report.h"
#include "data/goods.h"
#include "economy/base_ressources_manager.h"
#include "economy/gamedata_handler.h"
#include "economy/open_shop.h"
#include "engine/scene/type.h"
#include "framework/ask_to_proceed.h"
#include "framework/cost_text.h"
#include "framework/panel_event.h"
#include "items/inventory.h"
#include "items/kinds/goods.h"
#include "scenes/play_sound.h"
#include "trading/trading.h"
#include "ui/trading/match/ui_trading_action_bar.h"
#include "ui/ui_director_trading.h"

namespace tundrel {

using namespace engine;

static const auto known = KnownType<UI_TradingPremiumUseablePanel>()
                              .Call<&UI_TradingPremiumUseablePanel::BuyPremiumUseable>()
                              .Call<&UI_TradingPremiumUseablePanel::closePanel>();
static const PanelEvent<UI_DirectorTrading> opens(EventName::OpenPremiumUseable,
                                                  [](UI_DirectorTrading& ui, const EventArgs&) {
                                                      ui.Open(ui.PremiumUseablePanel);
                                                  });

static int Diamonds() { return BaseRessourcesManager::Instance->PlayerPurse().PremiumCoins; }

void UI_TradingPremiumUseablePanel::Shown() {
    Trading::Instance->SetTradingState(true);
    DiamondPrice = GamedataHandler::GetPremiumTransferData(true, false).GoldenMegaphones;
    PremiumCoin_Bar->SetText(BaseRessourcesManager::RessourceFormating(Diamonds()));
    TitleText->SetText(LocaHelper::GetItemName(goods::GoldenMegaphone));
    DescriptionText->SetText(LocaHelper::GetItemDescription(goods::GoldenMegaphone));
    m_countText->SetText("x" + std::to_string(PremiumPhoneCount));
    ShowCost(*DiamondCostText, std::to_string(DiamondPrice), Diamonds() >= DiamondPrice);
}

/// The match goes on however this was closed, but not while the shop lies over it.
void UI_TradingPremiumUseablePanel::Hidden() {
    const auto navigator = PanelNavigator::Instance;
    if (!navigator || !Trading::Instance || navigator->currentActivePanel.Get() == this) return;
    Trading::Instance->SetTradingState(false);
    if (const auto display = navigator->Made("Trading"))
        if (const auto bar = display->object().GetInChildren<UI_TradingActionBar>(true)) bar->UpdatePremiumButton();
}

void UI_TradingPremiumUseablePanel::closePanel() { Bus::TriggerEvent(EventName::CloseAllPanels); }

void UI_TradingPremiumUseablePanel::BuyPremiumUseable() {
    if (Diamonds() < DiamondPrice) return OpenPremiumShop({ShopLayer::AllLayer}, "Premium Redirect");
    AskToProceed(LocaHelper::GetItemName(goods::GoldenMegaphone), DiamondPrice, [this] { Buy(); });
}

void UI_TradingPremiumUseablePanel::Buy() {
    const char* type = goods::GoldenMegaphone;
    const int before = Diamonds();
    if (BaseRessourcesManager::Instance->Purchase_WithPremium(DiamondPrice)) {
        PremiumItem::Create(0, 1, type, PremiumPhoneCount, true, InventoryOwner::Me);
        Inventory::Instance().SaveInventory(false);
        Report("prem_useable_purchase",
               {{"prem_useable_name", type}, {"diamonds_used", DiamondPrice}, {"diamonds_final", before}});
        PlaySound(SoundType::Buy_Diamonds);
    }
    closePanel();
}

}  // namespace tundrel
