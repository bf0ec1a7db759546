#pragma once

#include <optional>
#include <string>
#include <string_view>

namespace tundrel {

/// The few things that outlive a new game, such as the day of the first start. They lie in a small file beside the
/// save.
struct StoredSettings {
    static constexpr const char* FileName = "settings.json";

    static std::optional<std::string> GetString(std::string_view key);
    static void SetString(const std::string& key, std::string value);
};

}  // namespace tundrel
