#include "ui/characters/widgets/skills_display_element.h"

#include "core/loca_helper.h"
#include "engine/scene/type.h"
#include "ui/characters/widgets/explain.h"

namespace tundrel {

using namespace engine;

static const auto known = KnownType<SkillsDisplayElement>().Call<&SkillsDisplayElement::OnInfoButtonClick>();

static const char* KeyOf(SkillsDisplayElement::Skill skill) {
    static constexpr const char* Keys[] = {"Trading", "Coin", "Food", "Wood", "Metal", "Wool"};
    return Keys[int(skill)];
}

void SkillsDisplayElement::setSkill(Skill skill, int value, bool isProfessional) {
    m_skill = skill;
    m_skillIcon->SetSprite(std::string("skill-") + KeyOf(skill));
    m_skillValueText->SetText(std::to_string(value));
    if (m_skillNameText) m_skillNameText->SetText(LocaHelper::GetSkillName(KeyOf(skill)));
    if (ProfessionGlow) ProfessionGlow->SetActive(isProfessional);
}

void SkillsDisplayElement::OnInfoButtonClick() {
    Explain(*object().Get<Rect>(), LocaHelper::GetSkillName(KeyOf(m_skill)),
            LocaHelper::GetSkillDescription(KeyOf(m_skill)));
}

void ShowProduction(const std::vector<Ref<SkillsDisplayElement>>& elements, const SkillLevel& skill, int professional) {
    const auto values = skill.SubProductionStat ? skill.SubProductionStat->SubStats : std::vector<int>();
    for (std::size_t i = 0; i < elements.size(); ++i) {
        const bool isKnown = i < values.size() && values[i] != -1;
        elements[i]->object().SetActive(isKnown);
        if (isKnown) elements[i]->setSkill(SkillsDisplayElement::Skill(i + 1), values[i], int(i) == professional);
    }
}

}  // namespace tundrel
