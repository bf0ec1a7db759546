/*
 * Evaluates a cubic Hermite spline: Through picks a slope for each point from its neighbours, and
 * At blends the two keys around a time. Keys must be sorted by time.
 */
#include "engine/base/curve.h"

#include <algorithm>

namespace engine {

Curve Curve::Through(const std::vector<std::pair<float, float>>& points) {
    std::vector<Key> keys;
    for (std::size_t i = 0; i < points.size(); ++i) {
        auto [time, value] = points[i];
        auto [timeBefore, valueBefore] = points[i == 0 ? 0 : i - 1];
        auto [timeAfter, valueAfter] = points[std::min(i + 1, points.size() - 1)];
        float span = timeAfter - timeBefore;
        // For (0, 0), (1, 3), (2, 4) the middle slope is (4 - 0) / 2 = 2. An end point stands in
        // for its missing neighbour, so the first slope is 3.
        keys.push_back({time, value, span > 0 ? (valueAfter - valueBefore) / span : 0});
    }
    return Curve(std::move(keys));
}

float Curve::At(float time) const {
    if (m_keys.empty()) return 0;
    // Strictly later than time, so length can't be zero even where two keys share a time.
    auto next = std::ranges::upper_bound(m_keys, time, {}, &Key::time);
    if (next == m_keys.begin()) return next->value;
    const Key& from = *(next - 1);
    if (next == m_keys.end()) return from.value;

    float length = next->time - from.time;
    float t = (time - from.time) / length, t2 = t * t, t3 = t2 * t;
    return (2 * t3 - 3 * t2 + 1) * from.value + (t3 - 2 * t2 + t) * length * from.slope +
           (3 * t2 - 2 * t3) * next->value + (t3 - t2) * length * next->slope;
}

}  // namespace engine
