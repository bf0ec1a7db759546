#pragma once

#include <cstdint>
#include <optional>
#include <string>

#include "engine/ui/button.h"
#include "engine/ui/text.h"
#include "shop/offers/offer_rules.h"

namespace tundrel {

/// One offer: its page on the sheet of the panel, and its stage on the meadow beside it.
class UI_SpecialOffer_Element : public engine::Component {
public:
    virtual tundrel::OfferType OfferType() const = 0;
    virtual void init() {}  ///< each time the panel shows it
    virtual std::string Title() const { return {}; }
    virtual std::string Product() const { return {}; }  ///< the pack that it sells; a sale has none
    virtual bool IsAllowed() const { return true; }
    virtual bool IsLookedAtCloser() const { return false; }  ///< swipes mean something else then
    virtual void ScreenCancel() {}                           ///< back from there

    /// "StartButton" of its layout: asks the player to pay, and hands the pack out.
    virtual void StartButton() = 0;
    void ShowPrice(engine::Object& button) const;  ///< as the shop writes it
    void UpdateTime();
    bool IsOver() const;

    engine::Ref<engine::Object> m_stage;
    engine::Ref<engine::Object> m_place;  ///< what is around it, where that is not a quiet morning

protected:
    virtual std::optional<std::int64_t> EndingTime() const { return std::nullopt; }  ///< in ticks
    class UI_SpecialOfferPanel& Panel() const;
    void HandOut(std::function<void()> celebrate = {});

    void Shown() override { UpdateTime(); }  ///< its stage is there already

private:
    void Frame() override;

    engine::Ref<engine::Text> EndingTimeText;
    float timeTick = 0;

    BOOST_DESCRIBE_CLASS(UI_SpecialOffer_Element, (engine::Component), (m_stage, m_place), (), (EndingTimeText))
};

}  // namespace tundrel
