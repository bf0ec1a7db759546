#pragma once

#include "engine/scene/component.h"
#include "engine/scene/object.h"
#include "engine/scene/tween.h"

namespace tundrel {

/// A pose that the rendered camera can take: the place of its object. One is enabled at a time.
class ViewPoint : public engine::Component {
    BOOST_DESCRIBE_CLASS(ViewPoint, (), (), (), ())
};

/// Sits on the camera and leads it to the view point that is enabled: smoothly after a change, else at once.
class ViewBlend : public engine::Component {
public:
    float DefaultBlendTime = 0.5f;
    bool IsBlending() const { return m_passed < m_length; }
    void Cut();  ///< from now on the camera is where the view point is
    /// Looks from so much further away, whoever leads the view: the player leaves, or comes back with 0.
    void StepBack(float units, float seconds);

private:
    void LateFrame() override;
    static engine::Ref<ViewPoint> FindEnabled();

    engine::Ref<ViewPoint> m_current;
    engine::Vec3 m_from{0};
    float m_passed = 0, m_length = 0;
    float m_stepBack = 0;
    engine::Tween m_stepping;

    BOOST_DESCRIBE_CLASS(ViewBlend, (), (DefaultBlendTime), (), ())
};

}  // namespace tundrel
