#pragma once

#include <string>
#include <vector>

#include "engine/render/sprite_renderer.h"
#include "engine/scene/animator.h"

namespace tundrel {

/// The box that opens in front of the camera when the player gets what is in it. League chests go by their rank here:
/// "LeagueChest_1" is the golden one.
class LootboxAnimatedObjectBehavior : public engine::Component {
public:
    void switchLootboxAnimation(const std::string& typeName);  ///< shows the box of that type
    void setLeagueBoxMaterial(int index);
    void playLootboxSpecificSound_BuildUp(const std::string& typeName);
    void playLootboxSpecificSound_Reveal(const std::string& typeName);
    void SetInstantFinish(bool fast);  ///< the player doesn't want to wait

private:
    struct Presentation;
    static const Presentation* Find(const std::string& typeName);

    engine::Ref<engine::Object> m_mysteryBoxObj, m_supplyCrateObj, m_splendidBoxObj, m_VIPBoxObj, m_MarketCrateObj,
        m_EffortBoxObj, m_PresentBoxObj, m_LeagueBoxObj;
    engine::Ref<engine::Animator> m_animator;         // of the box that is shown
    std::vector<engine::Color> m_LeagueBoxMaterials;  // by rank
    std::vector<engine::Ref<engine::SpriteRenderer>> m_LeagueBoxMeshes;

    BOOST_DESCRIBE_CLASS(LootboxAnimatedObjectBehavior, (engine::Component), (), (),
                         (m_mysteryBoxObj, m_supplyCrateObj, m_splendidBoxObj, m_VIPBoxObj, m_MarketCrateObj,
                          m_EffortBoxObj, m_PresentBoxObj, m_LeagueBoxObj, m_animator, m_LeagueBoxMaterials,
                          m_LeagueBoxMeshes))
};

}  // namespace tundrel
