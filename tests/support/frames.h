#pragma once

#include "engine/base/clock.h"
#include "engine/scene/world.h"

/// Plays whole frames of the scene on the test's own clock.
inline void PlayFrame(double seconds = 1.0 / 60) {
    engine::world::ReadInbox();
    engine::clock::BeginFrame(seconds);
    engine::world::Update();
    engine::world::DrawInterface();
    engine::world::CleanUp();
}

inline void PlayFrames(int count, double seconds = 1.0 / 60) {
    for (int i = 0; i < count; ++i) PlayFrame(seconds);
}
