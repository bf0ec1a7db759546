#include "core/texts.h"

#include <algorithm>
#include <array>
#include <map>
#include <set>
#include <stdexcept>

#include "engine/assets/bundles.h"
#include "engine/base/log.h"
#include "engine/scene/world.h"

namespace tundrel::texts {

namespace {

constexpr std::array Languages{"en", "de", "fr", "es", "it", "pt", "ru"};

std::string s_language;
std::map<std::string, std::string, std::less<>> s_texts;
std::vector<std::function<void()>> s_onChange;

const struct ResetWithWorld {
    ResetWithWorld() {
        engine::world::OnReset([] {
            s_language.clear();
            s_texts.clear();
            s_onChange.clear();
        });
    }
} s_resetWithWorld;

std::string_view Trimmed(std::string_view text) {
    const auto first = text.find_first_not_of(" \t\r");
    return first == text.npos ? std::string_view() : text.substr(first, text.find_last_not_of(" \t\r") + 1 - first);
}

void ReplaceAll(std::string& text, std::string_view place, std::string_view value) {
    for (auto at = text.find(place); at != text.npos; at = text.find(place, at + value.size()))
        text.replace(at, place.size(), value);
}

/// "Items/Names/OddFleece" is "Odd Fleece"
std::string ReadableWords(std::string_view key) {
    const auto isCapital = [](char c) { return c >= 'A' && c <= 'Z'; };
    const auto name = key.substr(key.rfind('/') + 1);
    std::string words;
    for (std::size_t i = 0; i < name.size(); ++i) {
        if (i > 0 && isCapital(name[i]) && !isCapital(name[i - 1]) && words.back() != ' ') words += ' ';
        words += name[i] == '_' ? ' ' : name[i];
    }
    return words;
}

}  // namespace

void SetLanguage(const std::string& language) {
    if (language == s_language || std::ranges::find(Languages, language) == Languages.end()) return;
    const auto file = engine::bundles::Text("texts/" + language);
    if (!file) return engine::log::Error("no texts for the language " + language);
    engine::Guarded("the texts", [&] { Use(*file); });
    s_language = language;
    for (const auto& call : std::vector(s_onChange)) engine::Guarded("a change of language", call);
}

const std::string& Language() { return s_language; }
void OnChange(std::function<void()> call) { s_onChange.push_back(std::move(call)); }

const std::string* Find(std::string_view key) {
    const auto found = s_texts.find(key);
    return found == s_texts.end() ? nullptr : &found->second;
}

std::string Get(std::string_view key) {
    const std::string* text = Find(key);
    return text ? *text : ReadableWords(key);
}

std::string Insert(std::string text, const std::vector<std::string>& values) {
    for (std::size_t i = 0; i < values.size(); ++i) ReplaceAll(text, "{" + std::to_string(i) + "}", values[i]);
    return text;
}

std::vector<Line> Parse(std::string_view file) {
    std::vector<Line> lines;
    std::set<std::string_view> keys;
    for (int number = 1; !file.empty(); ++number) {
        const auto end = std::min(file.find('\n'), file.size());
        const auto line = Trimmed(file.substr(0, end));
        file.remove_prefix(std::min(end + 1, file.size()));
        if (line.empty() || line[0] == '#') continue;

        const auto fail = [&](const char* what) {
            throw std::runtime_error("line " + std::to_string(number) + ": " + what + ": " + std::string(line));
        };
        const auto equals = line.find('=');
        if (equals == line.npos) fail("a text needs \"key = text\"");
        const auto key = Trimmed(line.substr(0, equals));
        if (key.empty() || !keys.insert(key).second) fail("this key is missing or was there before");
        std::string text(Trimmed(line.substr(equals + 1)));
        ReplaceAll(text, "\\n", "\n");
        lines.push_back({std::string(key), std::move(text), number});
    }
    return lines;
}

void Use(std::string_view file) {
    auto lines = Parse(file);
    s_texts.clear();
    for (auto& line : lines) s_texts.emplace(std::move(line.key), std::move(line.text));
}

}  // namespace tundrel::texts
