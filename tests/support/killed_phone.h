#pragma once

#include <filesystem>

namespace tundrel {

/// All that a killed app has left in its home. Somebody else may be writing there at this very moment: a file that
/// isn't finished is left out.
inline void CopyKilledHome(const std::filesystem::path& home, const std::filesystem::path& copy) {
    std::error_code isGone;
    std::filesystem::create_directories(copy);
    for (const auto& entry : std::filesystem::recursive_directory_iterator(home)) {
        const auto there = copy / entry.path().lexically_relative(home);
        if (entry.is_directory(isGone))
            std::filesystem::create_directories(there);
        else if (entry.path().extension() != ".new")
            std::filesystem::copy_file(entry.path(), there, isGone);
    }
}

}  // namespace tundrel
