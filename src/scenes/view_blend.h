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
    bool HasSeen(const ViewPoint& point) const;     ///< the camera is there, or on its way there
    engine::Vec3 Place() const { return m_place; }  ///< between the view points, without the steps below
    void Cut();                                     ///< from now on the camera is where the view point is
    /// Looks from so much further away, whoever leads the view: the player leaves, or comes back with 0.
    void StepBack(float units, float seconds);
    /// Shows more of the ground, by so much of the screen's height, while something covers its lower part.
    void LookLower(float share, float seconds);

private:
    void LateFrame() override;
    static engine::Ref<ViewPoint> FindEnabled();

    engine::Ref<ViewPoint> m_current;
    engine::Vec3 m_from{0}, m_place{0};
    float m_passed = 0, m_length = 0;
    float m_stepBack = 0, m_lower = 0;
    engine::Tween m_stepping, m_lowering;

    BOOST_DESCRIBE_CLASS(ViewBlend, (), (DefaultBlendTime), (), ())
};

}  // namespace tundrel
