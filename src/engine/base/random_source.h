#pragma once

#include <cstdint>
#include <random>

namespace engine {

/// Chance that can be repeated: the same seed gives the same draws on every machine, whoever else draws meanwhile.
class RandomSource {
public:
    explicit RandomSource(std::uint64_t seed) : m_source(seed) {}

    void Seed(std::uint64_t seed) { m_source.seed(seed); }

    double Draw();                                                      ///< a fraction of [0, 1], both ends included
    int Range(int min, int max) { return Whole(Draw(), min, max, 0); }  ///< of [min, max); max <= min gives min
    int RangeInclusive(int min, int max) { return Whole(Draw(), min, max, 1); }  ///< of [min, max]
    float Range(double min, double max) { return float(min + (max - min) * Draw()); }

    /// The whole number at a fraction of [min, max + more).
    static int Whole(double fraction, int min, int max, int more);

private:
    std::mt19937_64 m_source;
};

}  // namespace engine
