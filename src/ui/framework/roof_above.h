#pragma once

#include "engine/scene/component.h"

namespace tundrel {

/// Above a paper that comes from below one sees the roof of the farmhouse, and who lives below it.
class RoofAbove : public engine::Component {
public:
    void Shown() override;

private:
    float m_right = 0, m_below = 0;       // what papers take of the screen
    float m_roof = 1.9f, m_floor = 1.5f;  // how much is seen of it, and of the rooms below

    BOOST_DESCRIBE_CLASS(RoofAbove, (engine::Component), (), (), (m_right, m_below, m_roof, m_floor))
};

}  // namespace tundrel
