#pragma once

#include <chrono>
#include <thread>

#include "engine/scene/request.h"
#include "support/frames.h"

/// Plays until the answer is there. A server takes its time, whatever the game's clock says.
template <class T>
T AnswerTo(const engine::Request<T>& request) {
    const auto end = std::chrono::steady_clock::now() + std::chrono::seconds(60);
    while (!request.IsDone() && std::chrono::steady_clock::now() < end) {
        PlayFrame();
        std::this_thread::sleep_for(std::chrono::microseconds(200));
    }
    return request.Get();
}
