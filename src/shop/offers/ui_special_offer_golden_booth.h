#pragma once

#include <string>

#include "engine/base/shared.h"
#include "engine/ui/image.h"
#include "shop/offers/offer_packs.h"
#include "shop/offers/ui_special_offer_element.h"
#include "ui/characters/widgets/stat_display_element.h"

namespace tundrel {

class DecorationItem;

/// A golden booth, and how much stronger it makes the player's own.
class UI_SpecialOffer_GoldenBooth : public UI_SpecialOffer_Element {
public:
    tundrel::OfferType OfferType() const override { return OfferType::GoldenBooth; }
    void init() override;
    std::string Title() const override;
    std::string Product() const override { return offer_packs::GoldenBooth::Product; }
    void StartButton() override;
    void onBoothButtonClick();  ///< explains it

private:
    void Created() override;
    std::optional<std::int64_t> EndingTime() const override;

    engine::Shared<DecorationItem> m_boothItem;
    engine::Ref<engine::Image> m_wall, m_counter;
    engine::Ref<engine::Button> m_explain;  // the booth itself
    engine::Ref<engine::Text> PowerText;
    engine::Ref<StatList> m_stats;

    BOOST_DESCRIBE_CLASS(UI_SpecialOffer_GoldenBooth, (UI_SpecialOffer_Element), (), (),
                         (m_wall, m_counter, m_explain, PowerText, m_stats))
};

}  // namespace tundrel
