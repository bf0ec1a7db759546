#pragma once

#include "engine/scene/object.h"
#include "engine/scene/tween.h"
#include "engine/ui/rect.h"

namespace tundrel {

/// The balloon in the farm's sky brings offers. With a house or the gate behind it, it rises out of the way until only
/// its basket and the offer look out; without an offer it is gone then.
class FarmBalloon : public engine::Component {
public:
    void Wave();  ///< or shows its offer, if it has one

private:
    void Created() override;
    void Frame() override;
    bool IsBeforeHouse() const;

    engine::Ref<engine::Object> m_offer, m_picture;
    engine::Vec2 m_home{0};
    float m_risen = 0;  // 0 to 1
    engine::Tween m_wave;
    BOOST_DESCRIBE_CLASS(FarmBalloon, (engine::Component), (), (), (m_offer, m_picture))
};

}  // namespace tundrel
