#pragma once

#include <string>

#include "engine/ui/image.h"
#include "shop/offers/alpaca_of_the_day.h"
#include "shop/offers/ui_special_offer_element.h"
#include "ui/characters/widgets/character_stage.h"
#include "ui/characters/widgets/rarity_card.h"
#include "ui/characters/widgets/skills_display_element.h"

namespace tundrel {

/// What an alpaca is worth at the market, and where it comes from.
struct AlpacaWorth {
    int total = 0, byNature = 0, accessories = 0, berries = 0, trend = 0;
    StatType trendStat = StatType::None;

    static AlpacaWorth Of(const Alpaca& alpaca);
};

/// Somebody would like to move in: for money, or for a voucher that the player has already. With a full team he can see
/// who would have to make room.
class UI_SpecialOffer_Alpaca : public UI_SpecialOffer_Element {
public:
    tundrel::OfferType OfferType() const override { return OfferType::Alpaca; }
    void init() override;
    std::string Title() const override;
    std::string Product() const override { return AlpacaOfTheDay::Product; }
    bool IsLookedAtCloser() const override;
    void ScreenCancel() override { CloseCompare(); }

    void StartButton() override;
    void OnVoucherUse();
    void CompareAlpaca();
    void CloseCompare();

private:
    void Shown() override;
    void Hidden() override { CloseCompare(); }
    void ShowCompare(bool on);
    bool HasPlace();  ///< says so if not

    engine::Ref<engine::Text> PowerText, TrendText;
    engine::Ref<SkillsDisplayElement> tradeSkill, woolSkill;
    engine::Ref<RarityCard> rarityCard;
    engine::Ref<engine::Image> TrendImage;
    engine::Ref<AlpacaUIRendererBehavior> AlpacaPreview, AlpacaComparePreview, AlpacaOriginPreview;
    engine::Ref<engine::Object> CompareButton, CloseCompareButton, RealIAPButton, VoucherPurchaseButton, m_facts,
        ComparePanel, m_suitcase;

    BOOST_DESCRIBE_CLASS(UI_SpecialOffer_Alpaca, (UI_SpecialOffer_Element), (), (),
                         (PowerText, TrendText, tradeSkill, woolSkill, rarityCard, TrendImage, AlpacaPreview,
                          AlpacaComparePreview, AlpacaOriginPreview, CompareButton, CloseCompareButton, RealIAPButton,
                          VoucherPurchaseButton, m_facts, ComparePanel, m_suitcase))
};

}  // namespace tundrel
