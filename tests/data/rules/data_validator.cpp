#include "data/rules/data_validator.h"

#include "data/rules/rules.h"
#include "data/rules/unread_fields.h"
#include "engine/assets/bundles.h"
#include "engine/data/json.h"

namespace tundrel {

namespace {

using Findings = std::vector<std::string>;

void Append(Findings& findings, Findings more) {
    findings.insert(findings.end(), std::make_move_iterator(more.begin()), std::make_move_iterator(more.end()));
}

template <class Record>
Record Read(Findings& findings, const std::string& name) {
    const std::string file = name + ".json";
    const auto text = engine::bundles::Text(name);
    if (!text) return findings.push_back(file + ": is missing"), Record{};
    std::string problem;
    auto record = engine::json::Read<Record>(*text, &problem);
    if (!record) return findings.push_back(file + ": " + problem), Record{};
    Append(findings, UnreadFields(file, *text, engine::json::Write(*record)));
    return std::move(*record);
}

/// The tables are read as the game does it; then each is looked through for fields that it does not know.
std::shared_ptr<GameData> ReadTables(Findings& findings) {
    auto tables = LoadGameData(&findings);
    const auto known = WriteGameData(*tables);
    for (const auto& [file, writtenAgain] : known)
        if (const auto text = engine::bundles::Text(file))
            Append(findings, UnreadFields(file + ".json", *text, writtenAgain));
    for (const auto& file : engine::bundles::Names(engine::archive::Kind::Text))
        if (file.starts_with("balance/") && !known.contains(file))
            findings.push_back(file + ".json: there is no such table");
    return tables;
}

std::map<std::string, std::string> ReadTexts(Findings& findings, const std::string& language) {
    std::map<std::string, std::string> texts;
    const std::string name = "texts/" + language;
    const auto file = engine::bundles::Text(name);
    if (!file) return findings.push_back(name + ".txt: is missing"), texts;
    try {
        for (auto& line : texts::Parse(*file)) texts.emplace(std::move(line.key), std::move(line.text));
    } catch (const std::runtime_error& problem) {
        findings.push_back(name + ".txt, " + problem.what());
    }
    return texts;
}

}  // namespace

DataBook DataBook::Load(Findings& findings) {
    DataBook book;
    book.tables = ReadTables(findings);
    for (const auto& package : ItemTypes::itemBundleCategories)
        for (auto& type : Read<ItemTypeInfoSave>(findings, "types/" + package).items) {
            type.PackageName = package;
            if (book.types.ContainsKey(type.Name))
                findings.push_back("types/" + package + ".json, " + type.Name +
                                   ": there is a type of this name already");
            book.types.Set(type.Name, type);
        }
    for (const auto& package : ItemTypes::styleBundleCategories)
        book.styles[package.substr(std::string_view("kvrcategorystyle").size())] =
            Read<StyleTypeInfoSave>(findings, "types/" + package).items;
    for (const char* language : {"en", "de", "fr", "es", "it", "pt", "ru"})
        book.texts[language] = ReadTexts(findings, language);
    book.looks = Read<FactoryData>(findings, "types/factory");
    book.start = Read<InitBaseSpawn>(findings, "newgame/InitBaseSpawn");
    book.grids = Read<NewGrids>(findings, "newgame/Grids");
    return book;
}

std::vector<std::string> ValidateData(const DataBook& book) {
    Findings findings;
    for (const auto check :
         {rules::CheckRooms, rules::CheckRoomSlots, rules::CheckResources, rules::CheckAlpacas, rules::CheckCrafting,
          rules::CheckItems, rules::CheckProgress, rules::CheckMissions, rules::CheckAreas, rules::CheckQuests,
          rules::CheckEvents, rules::CheckTypes, rules::CheckNewFarm, rules::CheckTexts})
        check(book, findings);
    return findings;
}

std::vector<std::string> ValidateShippedData() {
    Findings findings;
    const auto book = DataBook::Load(findings);
    Append(findings, ValidateData(book));
    return findings;
}

}  // namespace tundrel
