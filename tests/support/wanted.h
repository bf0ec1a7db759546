#pragma once

#include <cstdio>
#include <cstdlib>
#include <vector>

/// What whoever starts the tests can ask for.
namespace tundrel {

inline int Wanted(const char* name, int usual) {  ///< HOURS=8
    const char* value = std::getenv(name);
    return value ? std::atoi(value) : usual;
}

/// Each is the luck of one life. SEEDS=100-199 plays a hundred others.
inline std::vector<int> WantedSeeds(int first, int last) {
    if (const char* value = std::getenv("SEEDS"))
        if (std::sscanf(value, "%d-%d", &first, &last) == 1) last = first;
    std::vector<int> seeds;
    for (int seed = first; seed <= last; ++seed) seeds.push_back(seed);
    return seeds;
}

}  // namespace tundrel
