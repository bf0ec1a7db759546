#pragma once

#include <charconv>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace engine {

// Only the letters a to z change, whatever the device speaks.
std::string Lower(std::string_view text);
std::string Upper(std::string_view text);

std::string_view Trim(std::string_view text);  ///< without the blanks and line ends round it

/// The beginning of a text, no longer than so many bytes, and cut between two letters.
std::string_view CutBytes(std::string_view text, std::size_t most);

/// What a player typed, ready to stand in a text with tags: his own are shown, not obeyed. There, "<<" is a "<".
std::string AsTyped(std::string_view typed);

/// How the game's rules count what players write.
int Utf16Length(std::string_view text);

std::vector<std::string_view> Split(std::string_view text, char separator);       ///< empty pieces stay
std::vector<std::string_view> SplitWords(std::string_view text, char separator);  ///< without the empty ones

/// "True" or "False", in capitals or not; else none.
std::optional<bool> ToBool(std::string_view text);

/// None unless the whole text is a number.
template <class Number>
std::optional<Number> ToNumber(std::string_view text) {
    Number number{};
    const char* end = text.data() + text.size();
    const auto read = std::from_chars(text.data(), end, number);
    return read.ec == std::errc() && read.ptr == end ? std::optional(number) : std::nullopt;
}

}  // namespace engine
