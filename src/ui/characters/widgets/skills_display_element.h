#pragma once

#include <vector>

#include "engine/ui/image.h"
#include "engine/ui/text.h"
#include "items/skill_level.h"

namespace tundrel {

/// How good somebody is at something: at the market, or at making coins, food, wood, metal or wool.
class SkillsDisplayElement : public engine::Component {
public:
    enum class Skill { Trading, Coin, Food, Wood, Metal, Wool };

    void setSkill(Skill skill, int value, bool isProfessional = false);
    void OnInfoButtonClick();  ///< explains it

private:
    Skill m_skill = Skill::Trading;

    engine::Ref<engine::Image> m_skillIcon;
    engine::Ref<engine::Text> m_skillValueText, m_skillNameText;
    engine::Ref<engine::Object> ProfessionGlow;
    BOOST_DESCRIBE_CLASS(SkillsDisplayElement, (engine::Component), (), (),
                         (m_skillIcon, m_skillValueText, m_skillNameText, ProfessionGlow))
};

/// Shows what somebody can make on one element each, and hides the others.
void ShowProduction(const std::vector<engine::Ref<SkillsDisplayElement>>& elements, const SkillLevel& skill,
                    int professional = -1);

}  // namespace tundrel
