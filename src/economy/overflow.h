#pragma once

#include <map>
#include <string>

#include "data/enums.h"

namespace tundrel {

/// What a reward brings and the storage can't hold is lost. The player hears of it once, all in one line.
struct Overflow {
    static void Note(const std::string& resource, int amount);  ///< told a moment later
    static void Note(ResourceType resource, int amount);
    static void Wait();  ///< until somebody calls Tell
    static void Tell();  ///< nothing when nothing was lost

    static int Lost(const std::string& resource);                   ///< and not told yet
    static int WouldLose(const std::string& resource, int amount);  ///< if it came now
    static void Say(const std::string& resource, int amount);       ///< that there is no room for so much
    static std::string Words(const std::map<std::string, int>& lost);
};

}  // namespace tundrel
