#include "scenes/glide.h"

#include <algorithm>
#include <cmath>

#include "engine/base/clock.h"

namespace tundrel {

using engine::Vec2;

void Glide::Stop() {
    m_last.clear();
    m_speed = Vec2(0);
}

Vec2 Glide::Give(Vec2 beyond) {
    constexpr float Most = 0.6f;
    const float way = glm::length(beyond);
    return way > 0 ? beyond * (Most * (1 - std::exp(-way / Most)) / way) : Vec2(0);
}

/// Only the last moment counts: a finger that has stopped before it was lifted moves nothing.
Vec2 Glide::Note(Vec2 from, Vec2 to) {
    constexpr float Moment = 0.04f;
    m_speed = Vec2(0);
    m_last.push_back({to - from, engine::clock::Delta()});
    float later = 0;
    auto first = m_last.end();
    while (first != m_last.begin() && later < Moment) later += (--first)->seconds;
    m_last.erase(m_last.begin(), first);
    return to;
}

Vec2 Glide::Run() {
    constexpr float Still = 0.25f, Fastest = 40, Dies = 0.22f;
    const float passed = engine::clock::Delta();
    if (!m_last.empty()) {
        Vec2 way(0);
        float seconds = 0;
        for (const Move& move : m_last) way += move.way, seconds += move.seconds;
        m_last.clear();
        m_speed = seconds > 0 ? way / seconds : Vec2(0);
    }
    const float speed = glm::length(m_speed);
    if (speed < Still) return m_speed = Vec2(0);
    m_speed *= std::min(1.0f, Fastest / speed) * std::exp(-passed / Dies);
    return m_speed * passed;
}

Vec2 Glide::ComeBack(Vec2 beyond) {
    constexpr float Nothing = 0.002f, Returns = 0.06f, Dies = 0.035f;
    if (glm::length(beyond) < Nothing) return Vec2(0);
    m_speed *= std::exp(-engine::clock::Delta() / Dies);
    return beyond * std::exp(-engine::clock::Delta() / Returns);
}

}  // namespace tundrel
