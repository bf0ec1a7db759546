#pragma once

#include "engine/scene/object.h"

namespace tundrel {

/// Tabs at the edges of the screen lead to the house and to the barn. Each is there while one is far from its end.
/// A finger that swipes the farm along begins there, too: it gets as far as a tap.
class QuickCamPanBehavior : public engine::Component {
public:
    void JumpLeft();
    void JumpRight();

private:
    void Created() override;
    void Frame() override;

    engine::Ref<engine::Object> m_leftButton, m_rightButton;
    BOOST_DESCRIBE_CLASS(QuickCamPanBehavior, (engine::Component), (), (), (m_leftButton, m_rightButton))
};

}  // namespace tundrel
