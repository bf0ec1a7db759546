#include "engine/base/strings.h"

namespace engine {

std::string Lower(std::string_view text) {
    std::string lower(text);
    for (char& letter : lower)
        if (letter >= 'A' && letter <= 'Z') letter = char(letter - 'A' + 'a');
    return lower;
}

std::vector<std::string_view> Split(std::string_view text, char separator) {
    std::vector<std::string_view> pieces;
    for (std::size_t end; (end = text.find(separator)) != text.npos; text.remove_prefix(end + 1))
        pieces.push_back(text.substr(0, end));
    pieces.push_back(text);
    return pieces;
}

std::vector<std::string_view> SplitWords(std::string_view text, char separator) {
    auto pieces = Split(text, separator);
    std::erase(pieces, std::string_view());
    return pieces;
}

}  // namespace engine
