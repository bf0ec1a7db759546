#pragma once

#include <vector>

#include "engine/scene/object.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"
#include "framework/ui_progress_bar.h"

namespace tundrel {

/// The sun's paper: how the farm feels, from missing somebody to sunglasses, what that and the pets add to all work,
/// and how far it is to the next level.
class UI_FarmInfoPopup : public engine::Component {
public:
    void OnPetButtonClick();  ///< to where there are more of them

private:
    void Shown() override;
    void updateBaseHappiness();
    void setPetBonus();
    void ShowLevel();

    std::vector<engine::Ref<engine::Image>> m_faces;  // one for each mood, and what it adds
    std::vector<engine::Ref<engine::Text>> m_HappinessPercentageBrackets;
    engine::Ref<engine::Rect> m_happinessBar, m_happinessBar_indicator;
    engine::Ref<engine::Object> m_hasNoPetInfoText;
    engine::Ref<engine::Text> m_petBonusText_value, productionImprovePercentageText, m_level;
    engine::Ref<UI_ProgressBar> m_points;

    BOOST_DESCRIBE_CLASS(UI_FarmInfoPopup, (engine::Component), (), (),
                         (m_faces, m_HappinessPercentageBrackets, m_happinessBar, m_happinessBar_indicator,
                          m_hasNoPetInfoText, m_petBonusText_value, productionImprovePercentageText, m_level, m_points))
};

}  // namespace tundrel
