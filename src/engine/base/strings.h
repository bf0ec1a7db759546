#pragma once

#include <charconv>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace engine {

std::string Lower(std::string_view text);  ///< of the letters a to z only

std::vector<std::string_view> Split(std::string_view text, char separator);       ///< empty pieces stay
std::vector<std::string_view> SplitWords(std::string_view text, char separator);  ///< without the empty ones

/// None unless the whole text is a number.
template <class Number>
std::optional<Number> ToNumber(std::string_view text) {
    Number number{};
    const char* end = text.data() + text.size();
    const auto read = std::from_chars(text.data(), end, number);
    return read.ec == std::errc() && read.ptr == end ? std::optional(number) : std::nullopt;
}

}  // namespace engine
