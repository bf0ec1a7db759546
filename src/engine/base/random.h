#pragma once

#include <cstdint>
#include <deque>
#include <random>
#include <vector>

/// The one source of chance in the game. Seedable, and a test can put the next draws in its hand.
namespace engine::random {

void Seed(std::uint64_t seed);

/// A whole number of [min, max); max <= min gives min.
int Range(int min, int max);
/// A whole number of [min, max].
int RangeInclusive(int min, int max);
/// A fraction of [min, max], both ends included.
float Range(double min, double max);

/// While one lives, draws come from a source of their own: how somebody strolls must not change what the player wins.
class Aside {
public:
    Aside();
    ~Aside();
    Aside(const Aside&) = delete;
};

/// The next draws give these fractions of their span (0 = lowest, 1 = highest) instead of chance.
void Script(std::vector<double> fractions);

/// One of the list with equal chance, or nullptr of an empty list.
template <class List>
auto Pick(List& list) -> decltype(&list[0]) {
    return list.empty() ? nullptr : &list[Range(0, int(list.size()))];
}

}  // namespace engine::random
