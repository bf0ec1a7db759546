#include "ui/trading/match/trading_bar_action_button.h"

#include "engine/scene/type.h"
#include "items/inventory.h"
#include "items/item_factory.h"
#include "ui/trading/match/ui_trading_action_bar.h"

namespace tundrel {

static const engine::KnownType<TradingBarActionButton> known("TradingBarActionButton");

void TradingBarActionButton::Init(const std::string& itemType) {
    m_icon->SetSprite(ItemFactory::GetItemSprite(itemType));
    if (m_used) m_used->SetActive(false);
}

void TradingBarActionButton::Init(int heroIdx) {
    m_icon->SetSprite(ItemFactory::Instance->GetHeroSet(heroIdx).AbilitySprite);
    if (m_used) m_used->SetActive(false);
}

void TradingBarActionButton::SetUsed() {
    button().SetInteractable(false);
    m_used->SetActive(true);
    m_icon->SetAlpha(0.5f);
}

void TradingBarActionButton::PremiumExtension() {
    const int count = Inventory::Instance().GetCountByType(UI_TradingActionBar::Premiumphone);
    PremiumCount->SetText(count < 1 ? "" : std::to_string(count));
    InactivPanel->SetActive(count < 1);
    ActivPanel->SetActive(count >= 1);
    button().SetInteractable(true);
}

}  // namespace tundrel
