#include "core/texts.h"

#include <algorithm>
#include <array>
#include <map>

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

void Use(std::string_view file) {
    auto lines = Parse(file);
    s_texts.clear();
    for (auto& line : lines) s_texts.emplace(std::move(line.key), std::move(line.text));
}

}  // namespace tundrel::texts
