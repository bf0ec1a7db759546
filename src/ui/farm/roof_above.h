#pragma once

#include "engine/ui/rect.h"

namespace tundrel {

/// Above a paper that comes from below one sees the roof of the farmhouse. Signs wait until it is gone.
class RoofAbove : public engine::Component {
public:
    void Shown() override;
    void Hidden() override;

private:
    void LookUp() const;

    float m_right = 0, m_below = 0;          // what papers take of the screen
    engine::Ref<engine::Rect> m_lowerPaper;  // or the lower one itself
    float m_above = 0;                       // or what the lower one leaves of it
    float m_roof = 1.9f, m_floor = 0.2f;     // how much is seen of it, and of the rooms below: no half heads

    BOOST_DESCRIBE_CLASS(RoofAbove, (engine::Component), (), (),
                         (m_right, m_below, m_lowerPaper, m_above, m_roof, m_floor))
};

}  // namespace tundrel
