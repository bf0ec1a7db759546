/*
 * Turns fractions of [0, 1] into numbers of a range. Scripted fractions go first, even while an
 * Aside lives; after them the draw comes from s_aside or s_source.
 */
#include "engine/base/random.h"

#include <algorithm>
#include <cmath>

#include "engine/base/random_source.h"

namespace engine {

// Keeps the upper 53 bits, as many as a double holds exactly; dividing by 2^53 - 1 makes 1
// reachable.
double RandomSource::Draw() { return double(m_source() >> 11) / double((1ull << 53) - 1); }

// Counts in 64 bits, so the widest range can't overflow. For 1 to 6 inclusive, count is 6;
// fraction 1 gives 6, cut to 5, and so 6.
int RandomSource::Whole(double fraction, int min, int max, int more) {
    if (max <= min) return min;
    const std::int64_t count = std::int64_t(max) - min + more;
    return int(min + std::min(std::int64_t(fraction * double(count)), count - 1));
}

}  // namespace engine

namespace engine::random {

namespace {
RandomSource s_source{std::random_device{}()}, s_aside{std::random_device{}()};
int s_asides = 0;
std::deque<double> s_script;

/// The next fraction of [0, 1].
double Draw() {
    if (s_script.empty()) return (s_asides ? s_aside : s_source).Draw();
    double next = s_script.front();
    s_script.pop_front();
    return std::clamp(next, 0.0, 1.0);
}
}  // namespace

void Seed(std::uint64_t seed) {
    s_source.Seed(seed);
    // The inverted seed gives the second source a sequence of its own that is just as repeatable.
    s_aside.Seed(~seed);
    s_script.clear();
}

Aside::Aside() { ++s_asides; }
Aside::~Aside() { --s_asides; }

void Script(std::vector<double> fractions) { s_script.assign(fractions.begin(), fractions.end()); }

// Drawn even for a single choice: every call takes exactly one.
int Range(int min, int max) { return RandomSource::Whole(Draw(), min, max, 0); }
int RangeInclusive(int min, int max) { return RandomSource::Whole(Draw(), min, max, 1); }
float Range(double min, double max) { return float(min + (max - min) * Draw()); }

}  // namespace engine::random
