#include "shop/ui_world_shop.h"

#include "core/calls.h"
#include "core/event_bus.h"
#include "core/lessons.h"
#include "core/loca_helper.h"
#include "core/report.h"
#include "core/tell_player.h"
#include "data/goods.h"
#include "economy/base_ressources_manager.h"
#include "economy/open_shop.h"
#include "engine/base/clock.h"
#include "engine/scene/type.h"
#include "engine/ui/button.h"
#include "framework/cost_text.h"
#include "framework/panel_event.h"
#include "framework/panel_example.h"
#include "shop/in_app_purchasing_store.h"
#include "shop/offers/offer_packs.h"
#include "ui/farm/fly_home.h"
#include "ui/ui_director.h"

namespace tundrel {

using namespace engine;

namespace {

const auto known = KnownType<UI_WorldShop>().Call<&UI_WorldShop::ClosePanel>();
const KnownType<WorldShop_ShopButton> knownButton;

const PanelEvent<UI_Director> opens(EventName::OpenWorldShopPanel, [](UI_Director& ui) {
    ui.WorldShopPanel->InitShop();
    ui.Open(ui.WorldShopPanel);
});
const PanelExample example("WorldShop", [] { Bus::TriggerEvent(EventName::OpenWorldShopPanel); });

}  // namespace

void WorldShop_ShopButton::initButton(const BerryDeal& deal) {
    BonbonCountText->SetText(std::to_string(deal.Row().BonbonCount));
    ShowCost(*PriceText, BaseRessourcesManager::RessourceFormating(deal.Price()), deal.IsAffordable());
}

void UI_WorldShop::InitShop() {
    Report("berry_shop_pop_up_open");
    m_lockedUntil = 0;
}

void UI_WorldShop::Created() {
    Bus::StartListening(EventName::UpdateResourceUI, this, &UI_WorldShop::UpdateRessources);
    for (int i = 0; i < int(TicketButton.size()); ++i)
        TicketButton[std::size_t(i)]->object().Get<Button>()->OnClick.Add(
            [this, i] { Buy({i, BerryCurrency::Tickets}, TicketButton[std::size_t(i)]->object()); });
    for (int i = 0; i < int(DiamondButton.size()); ++i)
        DiamondButton[std::size_t(i)]->object().Get<Button>()->OnClick.Add(
            [this, i] { Buy({i, BerryCurrency::Diamonds}, DiamondButton[std::size_t(i)]->object()); });
}

void UI_WorldShop::Shown() {
    constexpr const char* grannyCharaterKey = "CharactersGranny";
    GrannyImage->Show(grannyCharaterKey);
    UpdateRessources();
}

void UI_WorldShop::UpdateRessources() {
    for (int i = 0; i < int(TicketButton.size()); ++i)
        TicketButton[std::size_t(i)]->initButton({i, BerryCurrency::Tickets});
    for (int i = 0; i < int(DiamondButton.size()); ++i)
        DiamondButton[std::size_t(i)]->initButton({i, BerryCurrency::Diamonds});
}

void UI_WorldShop::Buy(const BerryDeal& deal, const Object& button) {
    constexpr float BERRY_LOCK_TIME = 0.5f;
    if (clock::Now() < m_lockedUntil) return;  // a second tap
    m_lockedUntil = clock::Now() + BERRY_LOCK_TIME;
    const auto celebrate = [this, from = button.WorldPosition(), pieces = deal.Pieces()] {
        GrannyImage->Cheer();
        FlyHome(from, goods::Berry, pieces, BonbonImage->WorldPosition());
        UpdateRessources();
    };
    if (!deal.Buy(celebrate)) SayWhatIsMissing(deal.currency);
}

/// Whoever has had the starter's basket knows where tickets come from.
void UI_WorldShop::SayWhatIsMissing(BerryCurrency currency) {
    if (currency == BerryCurrency::Diamonds) return OpenPremiumShop({ShopLayer::Diamonds}, "Premium Bonbon");
    if (!InAppPurchasingStore::HadPackage(offer_packs::StarterPack::Product))
        return OpenPremiumShop({ShopLayer::Diamonds}, "Resource Redirect");
    TellPlayer(LocaHelper::GetFeedbackMessageText("NoTickets"));
}

/// The cross closes the stall by itself; a lesson goes home at once.
void UI_WorldShop::ClosePanel() {
    if (!IsTaught()) return;
    Bus::TriggerEvent(EventName::CloseAllPanels);
    GoToFarm();
    Tell(Trigger::CLOSEWORLDSHOP);
}

}  // namespace tundrel
