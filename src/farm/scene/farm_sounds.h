#pragma once

#include "engine/ui/button.h"

namespace tundrel {

/// The small sounds of the farm's things, by the name of their clip.
struct FarmSounds {
    static void Play(const std::string& sound) { engine::TouchSounds::Play(sound); }
};

}  // namespace tundrel
