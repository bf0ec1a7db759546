#pragma once

#include "engine/ui/text.h"

namespace tundrel {

/// The player has become better at it: flags, a badge with the new number, and somebody hops. Two seconds, and every
/// button works all the time.
class LevelJoy : public engine::Component {
private:
    void Frame() override;
    void Hidden() override { TakeDown(); }  // a panel opens in the midst of it
    bool IsSeen() const;                    ///< nothing lies over the farm
    engine::Routine Celebrate(int level);
    void TakeDown();

    bool m_isOn = false;
    float m_waits = 0;  // seconds that the farm has been seen with the new one
    engine::Ref<engine::Rect> m_flags, m_badge;
    engine::Ref<engine::Text> m_number;
    engine::Ref<engine::Object> m_star, m_rain;

    BOOST_DESCRIBE_CLASS(LevelJoy, (engine::Component), (), (), (m_flags, m_badge, m_number, m_star, m_rain))
};

}  // namespace tundrel
