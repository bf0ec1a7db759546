#pragma once

#include <algorithm>
#include <string>
#include <string_view>

namespace tundrel {

/// The picture of a booth's piece where it stands; a stand has its counter in another one, of the same name with
/// "-front" behind it.
inline std::string BuiltPicture(std::string typeName) {
    std::ranges::replace(typeName, ' ', '-');
    return "built-" + typeName;
}

/// What is seen behind the counter. Golden stands share it with the plain ones.
inline std::string BuiltBack(std::string built) {
    constexpr std::string_view Golden = "-Premium";
    if (built.ends_with(Golden)) built.erase(built.size() - Golden.size());
    return built;
}

}  // namespace tundrel
