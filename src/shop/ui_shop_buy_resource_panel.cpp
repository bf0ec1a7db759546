#include "shop/ui_shop_buy_resource_panel.h"

#include "core/event_bus.h"
#include "core/loca_helper.h"
#include "core/report.h"
#include "economy/base_ressources_manager.h"
#include "economy/progress_manager.h"
#include "engine/scene/type.h"
#include "engine/ui/button.h"
#include "engine/ui/text.h"
#include "framework/cost_text.h"
#include "framework/panel_example.h"
#include "framework/panel_navigator.h"
#include "scenes/item_factory.h"
#include "ui/farm/fly_home.h"

namespace tundrel {

using namespace engine;
using Manager = BaseRessourcesManager;

namespace {

const auto known = KnownType<UI_ShopBuyResourcePanel>()
                       .Call<&UI_ShopBuyResourcePanel::OnButtonClick_LowestFill>()
                       .Call<&UI_ShopBuyResourcePanel::OnButtonClick_MiddleFill>()
                       .Call<&UI_ShopBuyResourcePanel::OnButtonClick_MaxFill>();

/// So far nothing in the game opens it.
const PanelExample example("ShopBuyResource", [] {
    Manager::Instance->PlayerPurse().Food = 156;
    auto& panel = dynamic_cast<UI_ShopBuyResourcePanel&>(PanelNavigator::Instance->Find("ShopBuyResource"));
    panel.Init(ResourceType::Food);
    Bus::TriggerEventGeneric(EventName::OpenUIPanel, {EventArgSpec(static_cast<UIPanel*>(&panel))});
});

constexpr int Percent(FillState state) {
    return state == FillState::Perc10 ? 10 : state == FillState::Perc50 ? 50 : 100;
}

}  // namespace

void UI_ShopBuyResourcePanel::Created() {
    Bus::StartListening(EventName::UpdateResourceUI, this, &UI_ShopBuyResourcePanel::Refresh);
}

void UI_ShopBuyResourcePanel::Init(ResourceType resourceType) {
    m_ResourceType = resourceType;
    const std::string name = Manager::MapResourceEnumToItemTypeName(resourceType);
    m_titleText->SetText(LocaHelper::GetItemName(name));
    for (const auto& image : m_resourceImages) image->SetSprite(ItemFactory::GetItemSprite(name));
    for (std::size_t i = 0; i < steps.size(); ++i) {
        const int percent = Percent(steps[i]);
        m_captions.at(i)->SetText(
            percent == 100 ? LocaHelper::GetPhrase("FillYourStorageToCapacity")
                           : LocaHelper::GetPhrase("FillYourStorageBy", LocaHelper::GetPhrase("Percent", percent)));
    }
    m_cook->SetActive(resourceType == ResourceType::Food);
    m_bystander->SetActive(resourceType != ResourceType::Food);
    Refresh();
}

void UI_ShopBuyResourcePanel::Refresh() {
    const auto all = StorageFill::Of(m_ResourceType, FillState::Full);
    resource_Bar->SetValue(all.limit > 0 ? float(all.held) / float(all.limit) : 0);
    resource_Bar->SetText(Manager::RessourceFormating(all.held) + " / " + Manager::RessourceFormating(all.limit));
    for (std::size_t i = 0; i < steps.size(); ++i) {
        const auto fill = StorageFill::Of(m_ResourceType, steps[i]);
        const bool isAffordable = Manager::Instance->CanPurchaseWithPremium(fill.price);
        m_fillTexts.at(i)->SetText(fill.amount > 0 ? Manager::RessourceFormating(fill.amount) : "");
        ShowCost(*m_costTexts.at(i), Manager::RessourceFormating(fill.price), isAffordable);
        m_fillButtons.at(i)->SetInteractable(fill.isPossible && isAffordable);
    }
}

void UI_ShopBuyResourcePanel::Buy(FillState state) {
    const auto fill = StorageFill::Of(m_ResourceType, state);
    if (fill.isPossible && StorageFill::Buy(m_ResourceType, fill)) {
        const std::string name = Manager::MapResourceEnumToItemTypeName(m_ResourceType);
        Report("market_fill_storage", {{"fill_rate", Percent(state)},
                                       {"resource_type", name},
                                       {"diamonds_used", fill.price},
                                       {"diamonds_final", Manager::Instance->PlayerPurse().PremiumCoins}});
        const std::size_t step = state == FillState::Perc10 ? 0 : state == FillState::Perc50 ? 1 : 2;
        FlyHome(m_fillButtons.at(step)->object().WorldPosition(), name, 6,
                m_resourceImages.front()->object().WorldPosition());
    }
    Refresh();
}

void UI_ShopBuyResourcePanel::AddWatch() { ProgressManager::Instance->ChangeValue(FilterCategory::Amount, "Ad", 1); }

}  // namespace tundrel
