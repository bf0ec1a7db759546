#pragma once

#include "engine/ui/image.h"
#include "engine/ui/text.h"

namespace tundrel {

/// Introduces the boss of a mission before the market opens.
class BossCardManager : public engine::Component {
public:
    static constexpr float BOSS_CARD_TIMER = 4;  // seconds, however fast the match is

private:
    void Created() override;
    void LoadBossCard(int bossIndex);
    void activateBossCard();

    engine::Ref<engine::Object> bossCard;
    engine::Ref<engine::Image> m_picture;
    engine::Ref<engine::Text> m_bossName, m_words;
    BOOST_DESCRIBE_CLASS(BossCardManager, (engine::Component), (), (), (bossCard, m_picture, m_bossName, m_words))
};

}  // namespace tundrel
