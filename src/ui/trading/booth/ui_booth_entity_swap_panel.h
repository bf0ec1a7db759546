#pragma once

#include <vector>

#include "engine/ui/list.h"
#include "framework/ui_panel.h"
#include "ui/characters/widgets/character_stage.h"
#include "ui/characters/widgets/skills_display_element.h"
#include "ui/trading/booth/booth_showcase_entity.h"
#include "ui/trading/booth/booth_spawn.h"

namespace tundrel {

class Character;
class UI_BoothEntitySwapPanel;

/// Somebody who could go to the market, too.
class BoothSwapEntity : public engine::Component {
public:
    /// Takes the place of the other one, or a free one.
    void init(const engine::Shared<Character>& candidate, const engine::Shared<Character>& toSwap,
              UI_BoothEntitySwapPanel& swapPanel);

private:
    engine::Shared<Character> m_selectedItem;

    engine::Ref<engine::RawImage> m_face;
    engine::Ref<engine::Text> m_entityName, m_powerText, m_roomName, m_swapWord;
    engine::Ref<engine::Object> m_better;
    engine::Ref<SkillsDisplayElement> m_skillsDisplayElement;
    engine::Ref<engine::Button> m_swapButton;

    BOOST_DESCRIBE_CLASS(BoothSwapEntity, (engine::Component), (), (),
                         (m_face, m_entityName, m_powerText, m_roomName, m_swapWord, m_better, m_skillsDisplayElement,
                          m_swapButton))
};

/// One who goes to the market, or a free place there, and everybody who could take it.
class UI_BoothEntitySwapPanel : public UIPanel {
public:
    using EntityType = BoothShowcaseEntity::EntityType;

    void init(const engine::Shared<Character>& member);
    void initEmpty(EntityType entityType);
    void swapEntity(const engine::Shared<Character>& newcomer, const engine::Shared<Character>& old);
    /// For guided steps: null stands for the first candidate. None if the row is not in sight.
    engine::Ref<engine::Object> RowOf(const Character* candidate) const;

    /// All of that kind but those who go to the market already.
    static std::vector<engine::Shared<Character>> Candidates(EntityType entityType,
                                                             const engine::Shared<Character>& member);

private:
    void Shown() override { ShowBooth(); }
    void Hidden() override;
    void ShowBooth();
    void generateEntityList(EntityType entityType);
    void ShowWhose(EntityType entityType);  ///< somebody's place, or a free one
    void SetTrend();

    engine::Shared<Character> m_member;  // none for a free place
    std::vector<engine::Shared<Character>> m_candidates;

    engine::Ref<engine::Text> m_entityName, m_powerText, m_question, m_trendName;
    engine::Ref<engine::Object> m_goesNow, m_facts, m_noFacts, m_liking;
    engine::Ref<SkillsDisplayElement> m_skillsDisplayElement;
    engine::Ref<AlpacaUIRendererBehavior> m_alpacaRenderImage;
    engine::Ref<HumanUIRendererBehavior> m_humanRenderImage;
    engine::Ref<PetUIRenderer> m_emptyRenderImage;  // has taken the free place
    engine::Ref<BoothSpawn> m_booth;
    engine::Ref<engine::Image> m_questionIcon, TrendImage;
    engine::Ref<engine::RecyclingList> m_swapEntityList;

    BOOST_DESCRIBE_CLASS(UI_BoothEntitySwapPanel, (UIPanel), (), (),
                         (m_entityName, m_powerText, m_question, m_trendName, m_goesNow, m_facts, m_noFacts, m_liking,
                          m_skillsDisplayElement, m_alpacaRenderImage, m_humanRenderImage, m_emptyRenderImage, m_booth,
                          m_questionIcon, TrendImage, m_swapEntityList))
};

}  // namespace tundrel
