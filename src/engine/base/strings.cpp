/*
 * Small helpers for UTF-8 text that work byte by byte and don't ask the locale. Trim, CutBytes,
 * Split and SplitWords return views into the text they were given, so that text must outlive the
 * result.
 */
#include "engine/base/strings.h"

namespace engine {

std::string Lower(std::string_view text) {
    std::string lower(text);
    for (char& letter : lower)
        if (letter >= 'A' && letter <= 'Z') letter = char(letter - 'A' + 'a');
    return lower;
}

std::string Upper(std::string_view text) {
    std::string upper(text);
    for (char& letter : upper)
        if (letter >= 'a' && letter <= 'z') letter = char(letter - 'a' + 'A');
    return upper;
}

std::string_view Trim(std::string_view text) {
    constexpr std::string_view Blanks = " \t\n\r";
    const auto first = text.find_first_not_of(Blanks);
    // A text of blanks alone has no first letter and gives an empty view.
    return first == text.npos ? std::string_view() : text.substr(first, text.find_last_not_of(Blanks) + 1 - first);
}

std::string_view CutBytes(std::string_view text, std::size_t most) {
    if (text.size() <= most) return text;
    while (most > 0 && (text[most] & 0xC0) == 0x80) --most;
    return text.substr(0, most);
}

std::string AsTyped(std::string_view typed) {
    std::string text;
    for (const char letter : typed) text.append(letter == '<' ? 2 : 1, letter);
    return text;
}

int Utf16Length(std::string_view text) {
    int length = 0;
    for (const unsigned char byte : text) {
        // Bytes inside a letter count nothing. A letter of four bytes starts at 0xF0 or above and
        // takes two UTF-16 units, others take one.
        const bool isInside = (byte & 0xC0) == 0x80, isLong = byte >= 0xF0;
        length += isInside ? 0 : isLong ? 2 : 1;
    }
    return length;
}

std::optional<bool> ToBool(std::string_view text) {
    const std::string word = Lower(text);
    return word == "true" || word == "false" ? std::optional(word == "true") : std::nullopt;
}

std::vector<std::string_view> Split(std::string_view text, char separator) {
    std::vector<std::string_view> pieces;
    for (std::size_t end; (end = text.find(separator)) != text.npos; text.remove_prefix(end + 1))
        pieces.push_back(text.substr(0, end));
    // The rest after the last separator is a piece too, so an empty text gives one empty piece.
    pieces.push_back(text);
    return pieces;
}

std::vector<std::string_view> SplitWords(std::string_view text, char separator) {
    auto pieces = Split(text, separator);
    std::erase(pieces, std::string_view());
    return pieces;
}

}  // namespace engine
