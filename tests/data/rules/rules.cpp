#include "data/rules/rules.h"

namespace tundrel::rules {

bool IsType(const DataBook& book, const std::string& name, const std::string& category) {
    const auto* type = book.types.Find(name);
    return type && (category.empty() || type->PackageName == "kvrinfotype" + category);
}

std::vector<std::string> TypesOf(const DataBook& book, const std::string& category) {
    std::vector<std::string> names;
    for (const auto& type : book.types)
        if (type.Value.PackageName == "kvrinfotype" + category) names.push_back(type.Key);
    return names;
}

void HasText(const Place& at, const DataBook& book, const std::string& key) {
    const auto english = book.texts.find("en");
    if (english == book.texts.end() || !english->second.contains(key)) at.Wrong("players have no words for ", key);
}

void IsBoxOr(const std::string& nothing, const Place& at, const DataBook& book, const std::string& box) {
    if (box != nothing) TypeExists(at, book, box, "lootbox");
}

int LastPlayerLevel(const DataBook& book) {
    return int(book.tables->playerLevelTable.playerLevelInfos.size()) - 1;  // the last entry only ends the level before
}

int HighestLevel(const DataBook& book, const std::string& room) {
    const auto* levels = book.tables->buildingInfoTable.BuildingInfos.Find(room);
    return levels ? int(levels->MaxLevel) : 0;
}

}  // namespace tundrel::rules
