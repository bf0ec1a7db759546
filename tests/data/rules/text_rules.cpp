#include <regex>
#include <set>

#include "data/rules/rules.h"

namespace tundrel::rules {

namespace {

/// The places for values in a text: {0} and {X}, #1# and #1.
std::multiset<std::string> PlacesIn(const std::string& text) {
    static const std::regex places("\\{[^}]*\\}|#[0-9]#?");
    std::multiset<std::string> found;
    for (std::sregex_iterator place(text.begin(), text.end(), places), end; place != end; ++place)
        found.insert(place->str());
    return found;
}

/// French marks stand apart from their word, but go with it to the next line.
bool KeepsMarksWithWords(const std::string& text) {
    static const std::string Gap = "\u00A0", Marks[] = {":", ";", "!", "?", "%", "»"};
    for (const auto& mark : Marks)
        for (auto at = text.find(mark); at != text.npos; at = text.find(mark, at + mark.size())) {
            const std::string before = text.substr(0, at);
            const auto endsWith = [&](const std::string& end) { return before.ends_with(end); };
            if (!endsWith(Gap) && std::ranges::none_of(Marks, endsWith)) return false;
        }
    for (auto at = text.find("«"); at != text.npos; at = text.find("«", at + 1))
        if (text.compare(at + 2, Gap.size(), Gap) != 0) return false;
    return true;
}

}  // namespace

void CheckTexts(const DataBook& book, Findings& findings) {
    const auto& english = book.texts.at("en");
    for (const auto& [language, texts] : book.texts) {
        const Place at(findings, "texts/" + language + ".txt");
        for (const auto& [key, text] : english) {
            const auto translated = texts.find(key);
            if (translated == texts.end())
                (at / key).Wrong("is missing");
            else if (translated->second.empty())
                (at / key).Wrong("is empty");
            else if (PlacesIn(translated->second) != PlacesIn(text))
                (at / key).Wrong("does not hold the same values as in English: ", text);
        }
        for (const auto& [key, text] : texts)
            if (!english.contains(key)) (at / key).Wrong("is not there in English");
    }

    for (const auto& [key, text] : book.texts.at("fr"))
        if (!KeepsMarksWithWords(text))
            (Place(findings, "texts/fr.txt") / key).Wrong("wants spaces that can't break beside : ; ! ? % « »");

    const Place at(findings, "texts/en.txt");
    for (const char* word : {"days", "hours", "minutes", "seconds"})
        HasText(at, book, "SingleWords/Abbreviation_" + std::string(word));
    for (int rarity = 0; rarity <= int(Rarity::unique); ++rarity)
        HasText(at, book, "SingleWords/" + NameOf(Rarity(rarity)));
    for (int stat = 0; stat <= int(StatType::Coolness); ++stat)
        HasText(at, book, "Stats/StatKeys/" + NameOf(StatType(stat)));
    for (const char* phrase : {"CraftAProductInMinLevel", "TrainAnAlpacaInTradeStatToLevel", "OwnXAlpacas", "BuildXOfY",
                               "UpgradeXToLevel", "UpgradeMultipleXToLevel", "CompleteNextMission", "CompleteMission",
                               "BaseEditing", "SalvagingItem", "BaseSkinning", "NewAlpacaSlot", "NewHumanSlot"})
        HasText(at, book, "Phrases/" + std::string(phrase));
    for (int hero = 1; hero <= 9; ++hero) HasText(at, book, "Heroes/Names/" + std::to_string(hero));
}

}  // namespace tundrel::rules
