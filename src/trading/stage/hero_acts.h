#pragma once

#include "engine/scene/object.h"

namespace tundrel {

class TradingElementContainer;

/// Heroes show their gifts: the pose, the sound that follows the speed of the match, and what appears on the stage.
class HeroActs : public engine::Component {
private:
    void Started() override;
    void Act(const TradingElementContainer& hero, int ability);
    engine::Routine Robot(const TradingElementContainer& hero);
    engine::Routine Angel(const TradingElementContainer& hero);
    engine::Routine Devil(const TradingElementContainer& hero);
    engine::Routine Vampire(const TradingElementContainer& hero);

    engine::Ref<engine::Object> m_shade;  // falls on the booth that the bats visit

    BOOST_DESCRIBE_CLASS(HeroActs, (engine::Component), (), (), (m_shade))
};

}  // namespace tundrel
