#pragma once

#include <cmath>
#include <cstdint>
#include <limits>

namespace engine {

/// The one way from a fraction to a whole number: truncates toward zero, clamps to the range, NaN is 0.
template <class Int = int>
constexpr Int ToInt(double value) {
    if (value != value) return 0;
    if (value <= double(std::numeric_limits<Int>::min())) return std::numeric_limits<Int>::min();
    if (value >= double(std::numeric_limits<Int>::max())) return std::numeric_limits<Int>::max();
    return Int(value);
}

/// Rounds halves to the even neighbour.
inline double RoundEven(double value) { return std::nearbyint(value); }

}  // namespace engine
