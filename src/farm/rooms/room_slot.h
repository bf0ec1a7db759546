#pragma once

#include <cstdint>
#include <functional>
#include <string>

#include "engine/base/shared.h"
#include "engine/scene/object.h"

namespace tundrel {

class Character;

/// A place in a room for one alpaca, worker or pet. He stands where its object is.
class RoomSlot : public engine::Component {
public:
    bool IsEnterable = true;       // also for those who are dropped or walk there
    bool BabyIsAllowed = true;     // of alpacas
    unsigned LevelDependency = 0;  // open from this level of the room on

    const engine::Shared<Character>& assignedDynamic() const { return m_assignedDynamic; }
    void SetAssignedDynamic(engine::Shared<Character> character);
    std::function<void()> OnSlotChangeAction;

    engine::Shared<Character> InvisBlockassignedDynamic;  // one without a room has borrowed it
    bool IsFree() const { return !m_assignedDynamic && !InvisBlockassignedDynamic; }

    std::int64_t assignTimeStemp = 0;  // ticks; 0 while it is empty
    bool canAnimate = false;           // he has arrived

private:
    engine::Shared<Character> m_assignedDynamic;

    BOOST_DESCRIBE_CLASS(RoomSlot, (engine::Component), (IsEnterable, BabyIsAllowed, LevelDependency), (), ())
};

/// What somebody does who has come to this place.
class RoomAnimationEndpoint : public engine::Component {
public:
    bool Isleft = false;  // he looks to the left
    std::string EndAnimation;
    float OverrideAnimationTime = 0;

    BOOST_DESCRIBE_CLASS(RoomAnimationEndpoint, (engine::Component), (Isleft, EndAnimation, OverrideAnimationTime), (),
                         ())
};

}  // namespace tundrel
