#pragma once

#include "engine/app/system.h"

namespace tundrel {

/// Is there room for what would be downloaded?
struct MemoryManager {
    static constexpr int MinMegabyte = 100;
    static bool GetLowDiskSpace() { return engine::app::FreeMegabytes() < MinMegabyte; }
};

}  // namespace tundrel
