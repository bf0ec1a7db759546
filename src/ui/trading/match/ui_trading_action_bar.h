#pragma once

#include <vector>

#include "core/event_bus.h"
#include "trading/data/trading_sequence.h"
#include "ui/trading/match/trading_bar_action_button.h"

namespace tundrel {

/// What the player can do in a match: the tools that he brought, the gifts of his heroes, and the golden megaphone.
class UI_TradingActionBar : public engine::Component {
public:
    static constexpr int FirstAbilityButton = 2, LessonPhones = 3;

    void PressPremiumUseable();
    void UpdatePremiumButton() { m_premiumActionBarButton->PremiumExtension(); }

private:
    using Useables = std::vector<TradingUseableElement>;

    void Shown() override;
    void Hidden() override;
    void Frame() override;
    void init(const EventArgs& args);
    void setupUseables(const Useables& useables);
    void setupAlpacaAbilities();
    void SetButtonsActiv();
    void OnUseableActionButtonClick(int button, const TradingUseableElement& useable);
    void useAlpacaAbility(int button, int alpaca, int hero);
    void UpdatePremiumUseable();
    void CallForHelp();

    // The first golden megaphones are a present
    void InitPremiumUseable(int state);
    engine::Routine GivePremiumUseables();

    int m_premiumUseableInitState = -1;
    bool m_isCrowdHere = false;
    float moveTime = 1, initTime = 2;
    engine::Ref<TradingBarActionButton> m_premiumActionBarButton;
    std::vector<engine::Ref<TradingBarActionButton>> actionBarButtons;
    engine::Ref<engine::Object> premiumObject, premiumTarget;

    BOOST_DESCRIBE_CLASS(UI_TradingActionBar, (engine::Component), (), (),
                         (moveTime, initTime, m_premiumActionBarButton, actionBarButtons, premiumObject, premiumTarget))
};

}  // namespace tundrel
