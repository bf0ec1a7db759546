#pragma once

#include "engine/scene/component.h"
#include "engine/scene/object.h"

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

private:
    void LateFrame() override;
    static engine::Ref<ViewPoint> FindEnabled();

    engine::Ref<ViewPoint> m_current;
    engine::Vec3 m_from{0};
    float m_passed = 0, m_length = 0;

    BOOST_DESCRIBE_CLASS(ViewBlend, (), (DefaultBlendTime), (), ())
};

}  // namespace tundrel
