#include "items/item_table.h"

#include <unordered_map>

#include "core/file_based_prefs.h"
#include "engine/assets/bundles.h"
#include "engine/base/log.h"
#include "engine/base/strings.h"

namespace tundrel {

namespace {

struct Tables {
    bool init = false;
    std::unordered_map<int, std::string> Table;
    std::unordered_map<std::string, int> InvertTable;
};
Tables s_tables;

Tables& Ready() {
    if (!s_tables.init) ITEMTABLE::Init();
    return s_tables;
}

}  // namespace

void ITEMTABLE::Init() {
    s_tables = {.init = true};
    const auto text = engine::bundles::Text("AssetBundleKeys");
    if (!text) return engine::log::Error("the numbers of item types are missing");
    for (const auto line : engine::SplitWords(*text, '\n')) {
        const auto columns = engine::SplitWords(line, FileBasedPrefs::BundleSeperator[0]);
        if (columns.size() < 2) continue;
        const std::string name(columns[0]);
        const int id = engine::ToNumber<int>(columns[1]).value_or(0);
        if (id <= 0 || !s_tables.Table.try_emplace(id, name).second) {
            engine::log::Error("no good number for item type " + name);
            continue;
        }
        s_tables.InvertTable[name] = id;
    }
}

int ITEMTABLE::Get(const std::string& typeName) {
    const auto& numbers = Ready().InvertTable;
    const auto found = numbers.find(typeName);
    return found == numbers.end() ? 0 : found->second;
}

const std::string& ITEMTABLE::Get(int id) {
    static const std::string none;
    const auto& names = Ready().Table;
    const auto found = names.find(id);
    return found == names.end() ? none : found->second;
}

}  // namespace tundrel
