#pragma once

#include <vector>

#include "engine/ui/button.h"
#include "engine/ui/text.h"
#include "framework/ui_panel.h"
#include "show/show_manager.h"
#include "ui/characters/widgets/character_stage.h"
#include "ui/characters/widgets/rarity_card.h"

namespace tundrel {

/// One of the player's three on his card, with what he can do in this turn.
class AlpacaTalentAction : public engine::Component {
public:
    void initButton(const engine::Shared<Alpaca>& alpaca);
    void lockSelection();
    void unlockSelection();
    void disableStat();
    void viewStat(const talent_show::TalentShowCategory& turn);

    engine::Shared<Alpaca> m_alpaca;
    bool m_islocked = false;

private:
    void Shown() override;

    engine::Ref<engine::Object> m_free, m_rests, m_stat, NoTrend;
    engine::Ref<engine::Image> StatImage;
    engine::Ref<engine::Text> StatText;
    engine::Ref<RarityCard> m_rarity;
    engine::Ref<AlpacaUIRendererBehavior> m_face;
    BOOST_DESCRIBE_CLASS(AlpacaTalentAction, (engine::Component), (), (),
                         (m_free, m_rests, m_stat, NoTrend, StatImage, StatText, m_rarity, m_face))
};

/// What the jury asks, what the rival has shown, and whom the player could send.
class UI_TalentShowIngame : public UIPanel {
public:
    void PressAlapacaButton(int i);

private:
    void Created() override;
    void InitTalentMode();
    void RolloutNewCategory();
    engine::Routine Enter();
    engine::Routine BeginTurn();
    engine::Routine PointSequence();
    engine::Routine FlyStar(bool isPlayers, std::size_t turn);
    void ShowQuestion();
    void ShowPoints();

    talent_show::TalentShowCategory currentshowCategory;

    std::vector<engine::Ref<AlpacaTalentAction>> alpacaTalentActionButtons;
    engine::Ref<engine::Text> StatValuePlayer, StatValueEnemy, CategoryIconText;
    engine::Ref<engine::Text> PlayerPoints, EnemyPoints;
    engine::Ref<engine::Object> NoTrend, CategoryPanel, AnimatedObject, m_who, m_playerTag, m_enemyTag, m_star;
    engine::Ref<engine::Image> CategoryIcon, m_arrow;
    std::vector<engine::Ref<engine::Image>> m_turns;
    engine::Ref<engine::Object> m_paperRain;
    BOOST_DESCRIBE_CLASS(UI_TalentShowIngame, (UIPanel), (), (),
                         (alpacaTalentActionButtons, StatValuePlayer, StatValueEnemy, CategoryIconText, PlayerPoints,
                          EnemyPoints, NoTrend, CategoryPanel, AnimatedObject, m_who, m_playerTag, m_enemyTag, m_star,
                          CategoryIcon, m_arrow, m_turns, m_paperRain))
};

}  // namespace tundrel
