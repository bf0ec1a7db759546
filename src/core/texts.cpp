#include "core/texts.h"

#include <algorithm>
#include <map>
#include <set>

#include "core/language_codes.h"
#include "engine/assets/bundles.h"
#include "engine/base/log.h"
#include "engine/scene/world.h"
#include "engine/ui/text.h"

namespace tundrel::texts {

namespace {

std::string s_language;
std::map<std::string, std::string, std::less<>> s_texts;
std::set<std::string, std::less<>> s_missing;  // told once

const engine::world::OnReset s_onReset([] {
    s_language.clear();
    s_texts.clear();
    s_missing.clear();
});

}  // namespace

void SetLanguage(const std::string& language) {
    if (language == s_language || std::ranges::find(LanguageCodes, language) == LanguageCodes.end()) return;
    const auto file = engine::bundles::Text("texts/" + language);
    if (!file) return engine::log::Error("no texts for the language " + language);
    engine::Guarded("the texts", [&] { Use(*file); });
    s_language = language;
}

const std::string& Language() { return s_language; }

const std::string* Find(std::string_view key) {
    const auto found = s_texts.find(key);
    return found == s_texts.end() ? nullptr : &found->second;
}

/// The same, where a player is to read it.
static const std::string* FindOrComplain(std::string_view key) {
    const std::string* text = Find(key);
    if (!text && !s_texts.empty() && s_missing.emplace(key).second)
        engine::log::Warning("no text in " + s_language + " for " + std::string(key));
    return text;
}

std::string Get(std::string_view key) {
    const std::string* text = FindOrComplain(key);
    return text ? *text : std::string();
}

std::vector<std::string> InAllLanguages(std::string_view key) {
    std::vector<std::string> texts;
    for (const char* language : LanguageCodes)
        if (const auto file = engine::bundles::Text(std::string("texts/") + language))
            for (const Line& line : Parse(*file))
                if (line.key == key) texts.push_back(line.text);
    return texts;
}

void Use(std::string_view file) {
    auto lines = Parse(file);
    s_texts.clear();
    for (auto& line : lines) s_texts.emplace(std::move(line.key), std::move(line.text));
    engine::ui::SetWords(FindOrComplain);
}

}  // namespace tundrel::texts
