#pragma once

#include <cstdint>
#include <map>
#include <string>
#include <vector>

namespace tundrel {

using Amounts = std::map<std::string, long>;

/// All that a player owns.
struct Books {
    Amounts owned;    ///< by type; "herd", "helpers", "skill" and the like sum up what has many types
    Amounts waiting;  ///< what rooms and alpacas have ready for him; it grows while he plays
    Amounts perHour;  ///< so fast do rooms fill
    std::int64_t date = 0;

    static Books Read();
};

/// What no farm may show, whatever was done on it: hats that two wear, somebody in two rooms, work without a timer.
std::vector<std::string> Impossible();

}  // namespace tundrel
