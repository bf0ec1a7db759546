/*
 * Declares the panel on which the player accepts or declines an applicant. It needs its candidate
 * through setHumanInformation before it is shown; the button handlers then answer for that
 * candidate.
 */
#pragma once

#include <vector>

#include "framework/ui_panel.h"
#include "ui/characters/widgets/character_stage.h"
#include "ui/characters/widgets/skills_display_element.h"

namespace tundrel {

/// Somebody would like to work here. Most do it for their keep; masters of their trade want diamonds.
class UI_HireHuman : public UIPanel {
public:
    // The candidate must not be null, as his profession is read at once. Calling it again replaces
    // the one before.
    void setHumanInformation(const engine::Shared<Worker>& candidate);
    int GetDiamondPrice() const { return professionalDiamondCost; }

    void OnHireButtonClick();
    void OnHirePremiumButtonClick();
    void OnDeclineButtonClick();

private:
    void Shown() override;
    void Hire();

    // In diamonds; the price shown, the check of the purse and the payment all use this one
    // number.
    int professionalDiamondCost = 250;
    // Empty until the first candidate comes, and kept after an answer.
    engine::Shared<Worker> m_workerData;

    engine::Ref<HumanUIRendererBehavior> m_HumanImg;
    engine::Ref<engine::Text> m_title, m_text, DiamondPricetext;
    engine::Ref<SkillsDisplayElement> m_skillDisplayElement_trading;
    std::vector<engine::Ref<SkillsDisplayElement>> m_skillDisplayElement_production;
    engine::Ref<engine::Object> ProfessionalHireButton, HireButton, m_ownDiamonds;

    BOOST_DESCRIBE_CLASS(UI_HireHuman, (UIPanel), (), (),
                         (professionalDiamondCost, m_HumanImg, m_title, m_text, DiamondPricetext,
                          m_skillDisplayElement_trading, m_skillDisplayElement_production, ProfessionalHireButton,
                          HireButton, m_ownDiamonds))
};

}  // namespace tundrel
