#pragma once

#include "engine/scene/component.h"
#include "ui/characters/widgets/character_stage.h"

namespace tundrel {

/// One of the herd who looks on. Above a paper that comes from below there are also the roofs of the farmhouse.
class Onlooker : public engine::Component {
public:
    void Shown() override;

private:
    int m_who = 0;                     // of the herd
    float m_right = 0, m_below = 0;  // what papers take of the screen
    engine::Ref<AlpacaUIRendererBehavior> m_figure;

    BOOST_DESCRIBE_CLASS(Onlooker, (engine::Component), (), (), (m_who, m_right, m_below, m_figure))
};

}  // namespace tundrel
