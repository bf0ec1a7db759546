#pragma once

#include <string>
#include <string_view>
#include <vector>

namespace tundrel {

/// Reading is forgiving: a misspelt field keeps its default without a word. So a file is compared with what the game
/// made of it, written again: all that the file says must be there.
std::vector<std::string> UnreadFields(const std::string& file, std::string_view text, std::string_view writtenAgain);

}  // namespace tundrel
