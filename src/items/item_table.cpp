#include "items/item_table.h"

#include <charconv>
#include <string_view>
#include <unordered_map>

#include "core/file_based_prefs.h"
#include "engine/assets/bundles.h"
#include "engine/base/log.h"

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
    for (std::string_view rest = *text; !rest.empty();) {
        const std::string_view line = rest.substr(0, rest.find('\n'));
        rest.remove_prefix(std::min(rest.size(), line.size() + 1));
        const std::size_t bar = line.find(FileBasedPrefs::BundleSeperator);
        if (bar == std::string_view::npos) continue;
        int id = 0;
        std::from_chars(line.data() + bar + 1, line.data() + line.size(), id);
        const std::string name(line.substr(0, bar));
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
