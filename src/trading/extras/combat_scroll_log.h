#pragma once

#include <string>

#include "engine/ui/text.h"
#include "trading/match/customer_behaviour.h"

namespace tundrel {

/// Words that rise from somebody at the market in the colour of his side, and go by themselves.
class CombatScrollLog : public engine::Component {
public:
    /// Clamped, it stays over the target wherever that goes.
    void InitLog(const std::string& text, engine::Ref<engine::Object> target, bool clamp,
                 CustomerBehaviour::DecidedSide decidedSide);

private:
    engine::Routine MoveText();

    float ScrollSpeed = 1, LiveTime = 5;  // units a second; seconds
    engine::Vec3 PlayerOffset{0}, EnemyOffset{0};
    bool ClampOnTarget = false;
    engine::Vec3 m_offset{0};
    engine::Ref<engine::Object> Target;

    engine::Ref<engine::Text> ScrollingText;
    BOOST_DESCRIBE_CLASS(CombatScrollLog, (engine::Component), (), (),
                         (ScrollSpeed, LiveTime, PlayerOffset, EnemyOffset, ScrollingText))
};

}  // namespace tundrel
