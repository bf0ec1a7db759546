#pragma once

#include <functional>
#include <string>
#include <vector>

#include "engine/scene/tween.h"
#include "framework/ui_panel.h"
#include "shop/offers/ui_special_offer_element.h"

namespace tundrel {

/// All special offers that there are now, one at a time. What is offered stands on the meadow, its sheet says what is
/// in it; a swipe or an arrow leads to the next.
class UI_SpecialOfferPanel : public UIPanel {
public:
    void switchOffer(int direction);  ///< 1 is the next one
    void Next() { switchOffer(1); }
    void Previous() { switchOffer(0); }
    void ScreenCancel() override;  ///< back to the offer, or out

    /// Asks the player to pay. When he has the pack, the panel closes and the farm shows what is new.
    void HandOut(const std::string& product, std::function<void()> celebrate);
    void SetBlockState(bool state);  ///< while he is asked, nothing can be tapped twice

    void ShowOffer(OfferType type);  ///< if it is there
    void SetTitle(const std::string& title);
    void UpdateIdxText();     ///< and the ways to the others; there are none while one looks closer
    void ShowSheet(bool on);  ///< off: one looks at the farm

    std::vector<engine::Ref<UI_SpecialOffer_Element>> OfferItems, OfferItemsUsed;  // all, and those of today

private:
    void Created() override;
    void Shown() override;
    void Hidden() override;
    void Frame() override;
    void SelectOffers();
    void Place(int idx, int direction);
    void Swipe();
    UI_SpecialOffer_Element& Current() const { return *OfferItemsUsed.at(std::size_t(currentActiveIdx)); }

    int currentActiveIdx = 0;
    bool isOnTransmission = false;  // one is on its way in
    engine::Vec3 originTouchPos{0}, m_sheetHome{0};
    engine::Tween m_rolls;  // a ball of wool, as long as the player is asked to pay

    engine::Ref<engine::Object> NavArrowLeft, NavArrowRight, UI_premiumBlockingFrame, m_free, m_sheet, m_meadow, m_ball;
    engine::Ref<engine::Text> currentOfferIdxText, m_title;

    BOOST_DESCRIBE_CLASS(UI_SpecialOfferPanel, (UIPanel), (OfferItems), (),
                         (NavArrowLeft, NavArrowRight, UI_premiumBlockingFrame, m_free, m_sheet, m_meadow, m_ball,
                          currentOfferIdxText, m_title))
};

}  // namespace tundrel
