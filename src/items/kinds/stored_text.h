#pragma once

#include <charconv>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

/// Pieces of saved texts that several kinds share.
namespace tundrel::stored {

/// A name that a player typed, without the letters that divide saved texts.
std::string Name(std::string name);

std::vector<std::string_view> Split(std::string_view text, char separator);  ///< empty pieces stay
std::string Join(const std::vector<int>& numbers, char separator);
std::vector<int> Numbers(std::string_view text, char separator);  ///< what is no number is left out

/// None unless the whole text is a number.
template <class Int>
std::optional<Int> Number(std::string_view text) {
    Int number{};
    const auto read = std::from_chars(text.data(), text.data() + text.size(), number);
    if (read.ec != std::errc() || read.ptr != text.data() + text.size()) return std::nullopt;
    return number;
}

}  // namespace tundrel::stored
