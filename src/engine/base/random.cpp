#include "engine/base/random.h"

#include <algorithm>
#include <cmath>

namespace engine::random {

namespace {
std::mt19937_64 s_source{std::random_device{}()};
std::deque<double> s_script;

/// The next fraction of [0, 1].
double Draw() {
    if (s_script.empty()) return double(s_source() >> 11) / double((1ull << 53) - 1);
    double next = s_script.front();
    s_script.pop_front();
    return std::clamp(next, 0.0, 1.0);
}
}  // namespace

void Seed(std::uint64_t seed) {
    s_source.seed(seed);
    s_script.clear();
}

void Script(std::vector<double> fractions) { s_script.assign(fractions.begin(), fractions.end()); }

int Range(int min, int max) {
    double fraction = Draw();  // drawn even for a single choice: every call takes exactly one
    if (max <= min) return min;
    std::int64_t count = std::int64_t(max) - min;
    return int(min + std::min(std::int64_t(fraction * double(count)), count - 1));
}

int RangeInclusive(int min, int max) {
    double fraction = Draw();
    if (max <= min) return min;
    std::int64_t count = std::int64_t(max) - min + 1;
    return int(min + std::min(std::int64_t(fraction * double(count)), count - 1));
}

float Range(double min, double max) { return float(min + (max - min) * Draw()); }

}  // namespace engine::random
