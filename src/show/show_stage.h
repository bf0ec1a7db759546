#pragma once

#include <string>
#include <vector>

#include "engine/render/sprite_renderer.h"
#include "scenes/curtain.h"
#include "ui/characters/widgets/character_stage.h"
#include "ui/characters/widgets/moment.h"

namespace tundrel {

/// The stage of the talent show with its jury, its public and its lights. It comes with a bundle of its own; without it
/// a show goes on before a plain wall.
class AssetProvider : public engine::Component {
public:
    static inline engine::Ref<AssetProvider> Instance;

    void BeginTurn();  ///< the rival stands in the light, the public makes room for the cards
    void ShowSpotLight(bool isPlayer, bool on);
    void ShowSong(bool isPlayer, bool on);
    void Clap(bool forPlayer);  ///< all throw up their arms
    void Clear();               ///< only night and boards are left

private:
    struct Head {
        engine::Ref<engine::Object> object;
        engine::Vec3 seat{0};
        bool isInTheWay = false, cheers = false;
        float phase = 0;
    };
    void Created() override;
    void Frame() override;
    void FitView();
    void SeatPublic();
    void LookTo(bool player);
    void LayEgg();

    std::vector<Head> m_public;
    float m_ducked = 0, m_clapping = 0;  // seconds
    bool m_makesRoom = false;

    std::vector<engine::Ref<engine::Object>> JuryAnimator;  // the people; the hen is the last one
    engine::Ref<engine::Object> playerSpotLight, enemySpotLight, playerWonFx, enemyWonFx;
    engine::Ref<engine::Object> m_egg;                       // hidden: each of the rival's points is a copy
    engine::Ref<engine::Object> m_high, m_left, m_right;     // what hangs from above, and at the sides
    std::vector<engine::Ref<engine::Object>> m_performance;  // all that goes when it is over
    BOOST_DESCRIBE_CLASS(AssetProvider, (engine::Component), (), (),
                         (JuryAnimator, playerSpotLight, enemySpotLight, playerWonFx, enemyWonFx, m_egg, m_high, m_left,
                          m_right, m_performance))
};

/// Somebody of the jury: clothes by their numbers in the wardrobe. Nobody sees his feet.
class JuryMember : public engine::Component {
private:
    void Created() override;

    int Style = 1, Hat = 1, Hair = 1;
    std::string Beard;
    BOOST_DESCRIBE_CLASS(JuryMember, (engine::Component), (), (), (Style, Hat, Hair, Beard))
};

/// Before the show: somebody of ours in the light before the shut curtain. It opens when the host has spoken.
class ShowIntro : public engine::Component {
public:
    static void Begin(const engine::Shared<Alpaca>& star);

private:
    void Shown() override;
    engine::Routine Appear(engine::Shared<Alpaca> star);
    void Open();

    engine::Ref<Curtain> m_curtain;
    engine::Ref<engine::Object> m_light;
    engine::Ref<AlpacaUIRendererBehavior> m_star;
    BOOST_DESCRIBE_CLASS(ShowIntro, (engine::Component), (), (), (m_curtain, m_light, m_star))
};

}  // namespace tundrel
