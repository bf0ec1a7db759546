#include "online/word_filter.h"

#include <algorithm>

#include "engine/base/strings.h"

namespace tundrel {

namespace {

/// A letter, and the bytes that it takes in the text. Broken bytes count as letters of their own.
struct Letter {
    char32_t code;
    std::string_view bytes;
};

std::vector<Letter> Letters(std::string_view text) {
    std::vector<Letter> letters;
    while (!text.empty()) {
        const auto lead = static_cast<unsigned char>(text[0]);
        std::size_t length = lead < 0xC0 ? 1 : lead < 0xE0 ? 2 : lead < 0xF0 ? 3 : 4;
        char32_t code = length == 1 ? lead : lead & (0x7Fu >> length);
        for (std::size_t i = 1; i < length; ++i) {
            if (i >= text.size() || (text[i] & 0xC0) != 0x80) {
                length = 1;
                code = lead;
                break;
            }
            code = code << 6 | (static_cast<unsigned char>(text[i]) & 0x3F);
        }
        letters.push_back({code, text.substr(0, length)});
        text.remove_prefix(length);
    }
    return letters;
}

/// The small letter of the alphabets that the game speaks.
char32_t Small(char32_t letter) {
    const auto isIn = [letter](char32_t first, char32_t last) { return letter >= first && letter <= last; };
    if (isIn('A', 'Z') || (isIn(0xC0, 0xDE) && letter != 0xD7) || isIn(0x410, 0x42F)) return letter + 32;
    if (isIn(0x400, 0x40F)) return letter + 80;
    if (isIn(0x100, 0x137) || isIn(0x14A, 0x177)) return letter | 1;
    return letter == 0x1E9E ? 0xDF : letter;
}

bool IsPartOfWord(char32_t letter) {
    if (letter < 0x80) return std::isalnum(int(letter)) || letter == '_';
    return letter >= 0xC0 && letter != 0xD7 && letter != 0xF7 && !(letter >= 0x2000 && letter <= 0x2BFF) &&
           !(letter >= 0x3000 && letter <= 0x3020) && letter < 0x1F000;
}

}  // namespace

WordFilter::WordFilter(std::string_view lines) {
    for (const auto line : engine::SplitWords(lines, '\n')) {
        const auto word = engine::Trim(line);
        if (word.empty() || word.front() == '#') continue;
        auto& letters = m_words.emplace_back();
        for (const auto& letter : Letters(word)) letters += Small(letter.code);
    }
}

std::string WordFilter::Filter(std::string_view text) const {
    const auto letters = Letters(text);
    std::u32string small;
    for (const auto& letter : letters) small += Small(letter.code);
    const auto isPart = [&](std::size_t at) { return at < small.size() && IsPartOfWord(small[at]); };
    const auto isEdge = [&](std::size_t at) { return (at > 0 && isPart(at - 1)) != isPart(at); };

    std::string kind;
    for (std::size_t at = 0; at < letters.size();) {
        const auto hit = !isEdge(at) ? m_words.end() : std::ranges::find_if(m_words, [&](const auto& word) {
            return small.compare(at, word.size(), word) == 0 && isEdge(at + word.size());
        });
        if (hit == m_words.end()) {
            kind += letters[at++].bytes;
            continue;
        }
        for (const auto end = at + hit->size(); at < end; ++at) kind += letters[at].code > 0xFFFF ? "**" : "*";
    }
    return kind;
}

}  // namespace tundrel
