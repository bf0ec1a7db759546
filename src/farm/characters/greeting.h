#pragma once

#include "engine/scene/component.h"
#include "engine/scene/tween.h"

namespace tundrel {

class Character;

/// Who is tapped answers: with a hop, a sound, and a happy face or a wave.
class Greeting : public engine::Component {
public:
    static void Of(const Character& character);

private:
    engine::Routine Wave();

    engine::Tween m_hop;
    engine::RoutineHandle m_wave;
};

}  // namespace tundrel
