#include "core/lessons.h"
#include "core/loca_helper.h"
#include "core/tell_player.h"
#include "data/goods.h"
#include "economy/base_ressources_manager.h"
#include "engine/base/clock.h"
#include "engine/scene/type.h"
#include "engine/ui/text.h"
#include "framework/cost_text.h"
#include "shop/berry_deal.h"
#include "shop/ui_premium_shop.h"
#include "ui/farm/fly_home.h"

namespace tundrel {

using namespace engine;

/// Power berries, for auction tickets or for diamonds.
class UI_PremiumShop_Berry : public UI_PremiumShop_Button {
public:
    void InitButton() override;
    PremiumState CheckPremiumState() const override {
        return HasLearned(Lesson::Bonbon) ? PremiumState::Activ : PremiumState::Disabled;
    }
    void OnPremiumButtonDone();

private:
    static constexpr float LockedTime = 0.5f;

    BerryDeal Deal() const { return {.selector = Selector, .currency = berryCurrency}; }

    BerryCurrency berryCurrency = BerryCurrency::Diamonds;
    int Selector = 0;
    double m_lockedUntil = 0;  // a second tap is none
    Ref<Text> m_PriceText, m_BerryCountText;

    BOOST_DESCRIBE_CLASS(UI_PremiumShop_Berry, (UI_PremiumShop_Button), (), (),
                         (berryCurrency, Selector, m_PriceText, m_BerryCountText))
};

static const auto known = KnownType<UI_PremiumShop_Berry>().Call<&UI_PremiumShop_Berry::OnPremiumButtonDone>();

void UI_PremiumShop_Berry::InitButton() {
    m_BerryCountText->SetText(std::to_string(Deal().Row().BonbonCount));
    ShowCost(*m_PriceText, BaseRessourcesManager::RessourceFormating(Deal().Price()), Deal().IsAffordable());
}

void UI_PremiumShop_Berry::OnPremiumButtonDone() {
    Tell(HintStep::CLOSEPANEL);
    if (clock::Now() < m_lockedUntil) return;
    m_lockedUntil = clock::Now() + LockedTime;
    const auto deal = Deal();
    const auto celebrate = [from = object().WorldPosition(), pieces = deal.Pieces()] {
        const auto shop = UI_PremiumShop::Instance;
        if (!shop) return;
        FlyHome(from, goods::Berry, pieces, shop->CounterOf(goods::Berry));
        shop->Refresh();
    };
    if (deal.Buy(celebrate)) return;
    if (berryCurrency == BerryCurrency::Diamonds) return UI_PremiumShop::Instance->LeadToDiamonds();
    TellPlayer(LocaHelper::GetFeedbackMessageText("NoTickets"));
}

}  // namespace tundrel
