#pragma once

#include <string>

#include "engine/scene/component.h"

namespace tundrel {

class Character;

/// Who is tapped answers: with a hop, a sound, and a happy face or a wave.
class Greeting : public engine::Component {
public:
    static void Of(const Character& character);
    static std::string VoiceOf(const Character& character);

private:
    engine::Routine Wave();

    engine::RoutineHandle m_wave;
};

}  // namespace tundrel
