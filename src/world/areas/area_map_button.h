#pragma once

#include <string>

#include "economy/progress_manager.h"
#include "engine/input/picking.h"
#include "engine/render/sprite_renderer.h"
#include "engine/scene/object.h"

namespace tundrel {

/// A market on the road of an area. It shows its state; OverWorldManager answers the taps on its collider.
class AreaMapButton : public engine::Component {
public:
    /// Once: whose button is sewn on by a winner, and who is the boss there.
    void Dress(const std::string& land, const std::string& boss);
    /// Each time the area is set up, before it is shown. Behind the last market that there is, it is pale and deaf.
    void init(MapButtonState state, bool isBossLevel, bool commingSoonOverride);
    MapButtonState ButtonState() const { return m_buttonState; }
    const engine::Ref<engine::BoxCollider>& Collider() const { return m_clickCollider; }
    bool PreviousIsCommingSoon() const { return m_previousIsCommingSoon; }
    void SelectForHint();
    void DeselectForHint();
    /// On a sign below it, which stays between these places of the land.
    void ShowName(const std::string& name, float left, float right);
    void Refuse();  ///< it was tapped too early

private:
    engine::Ref<engine::SpriteRenderer> LookOf(MapButtonState state, bool isBoss) const;
    void Shown() override;

    MapButtonState m_buttonState = MapButtonState::Locked;
    bool m_previousIsCommingSoon = false;
    engine::Ref<engine::BoxCollider> m_clickCollider;
    engine::Ref<engine::SpriteRenderer> LockedState_Obj, CompletedState_Obj, CurrentState_Obj, CurrentBossState_Obj,
        LockedBossState_Obj, ReplayState_Obj, ComingSoonState_Obj;
    engine::Ref<engine::Object> m_arrowAnimation, m_sign;

    BOOST_DESCRIBE_CLASS(AreaMapButton, (engine::Component), (), (),
                         (m_clickCollider, LockedState_Obj, CompletedState_Obj, CurrentState_Obj, CurrentBossState_Obj,
                          LockedBossState_Obj, ReplayState_Obj, ComingSoonState_Obj, m_arrowAnimation, m_sign))
};

}  // namespace tundrel
