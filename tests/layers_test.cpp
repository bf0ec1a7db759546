#include <gtest/gtest.h>

#include <algorithm>
#include <cctype>
#include <filesystem>
#include <fstream>
#include <map>
#include <regex>
#include <sstream>
#include <string>
#include <utility>
#include <vector>

namespace {

/// What still looks down, and why. It may only become less.
const std::map<std::string, std::string> Known{
    {"farm/bubbles/taps.cpp -> ui/farm/in_game_ui.h", "what is collected flies to its button"},
    {"farm/bubbles/taps.cpp -> ui/farm/purse_bar.h", "and coins to the purse"},
    {"farm/edit/states.cpp -> visitors/special_event_manager.h", "guests step aside while the farm is rearranged"},
    {"items/combat_stats.cpp -> trading/trading.h", "in the bus rush what is in fashion counts, too"},
    {"online/google_mobile_ads_manager.cpp -> scenes/audio_manager.h", "a film silences the game"},
    {"scenes/item_factory.cpp -> trading/trading.h", "a match ends when its figures can't be loaded"},
    {"ui/characters/alpaca/example_alpaca.cpp -> tutorials/tutorial_manager.h", "the example interrupts a lesson"},
    {"ui/farm/in_game_ui.cpp -> quests/achievement_manager.h", "the farm's buttons say how much waits behind them"},
    {"ui/farm/in_game_ui.cpp -> quests/quest_manager.h", "likewise"},
    {"ui/farm/in_game_ui.cpp -> shop/special_offer_manager.h", "likewise"},
    {"ui/farm/in_game_ui.cpp -> world/map/over_world_manager.h", "they change behind the clouds"},
    {"ui/messages/ui_dialog_panel.cpp -> visitors/special_event_manager.h", "a talk names who waits at the gate"},
};

/// Whose body stands in a folder below that of its header, by header: everybody asks them, and the answer has to know
/// more. It may only become less.
const std::map<std::string, std::vector<std::string>> KnownBodies{
    {"core/calls.h",
     {"GoToFarm", "GoToWorldMap", "LookAt", "SelectNoRoom", "SelectRoom", "SetFarmState", "ShowReward"}},
    {"core/hints.h",
     {"CanShowWay", "IsHintRunning", "SetRoomWithoutPlace", "ShowWay", "ShowWayTo", "ShowWayAtOnce", "ShowWayToBuild"}},
    {"core/lessons.h", {"HasLearned", "HasReached", "IsLearning", "IsTaught", "SetLearned"}},
    {"core/report.h", {"Report"}},
    {"core/tutorial_save.h", {"AreLessonsGiven", "HasReached", "IsNewHere"}},
    {"items/inventory.h", {"ApplySaveGame", "ResetInventory", "ResetSaveGame"}},
    {"items/kinds/alpaca.h", {"IsBusy", "changeItemType"}},
    {"items/kinds/booth.h", {"GetMaxAlpacaSlots", "GetMaxWorkerSlots"}},
    {"items/kinds/building.h",
     {"BuildingAlpacaSequence", "CheckCombine", "GetRoomGridCenterPosition", "GetSameTypeID", "HasUpgradeRunning",
      "IsCombinable", "IsConnected", "SetControllerRoom"}},
    {"items/kinds/worker.h", {"IsBusy"}},
    {"economy/base_ressources_manager.h", {"GetOverallResourceProductionPerHour"}},
    {"online/online_manager.h", {"TriggerBackToBaseEffect"}},
    {"scenes/item_factory.h",
     {"SpawnAlpacaView", "SpawnBuildingView", "SpawnItemView", "SpawnPetView", "SpawnWorkerView"}},
    {"framework/pointers.h", {"IsNothingLit", "LitInTalk", "PointsInto"}},
    {"farm/base_grid_system.h", {"CheckBaseState"}},
    {"farm/dynamic_manager.h", {"TriggerAfterLoadingScreenComplete"}},
    {"ui/ui_director.h", {"TriggerDelayedStartupFeatures"}},
};

/// The row of README.md in which each folder of src/ stands; those of one row know each other.
std::map<std::string, int> Rows() {
    std::map<std::string, int> rows;
    std::ifstream readme(SOURCES "/../README.md");
    int row = 0;
    for (std::string line; std::getline(readme, line); ++row) {
        if (!line.starts_with("| `src/")) continue;
        const std::string folders = line.substr(0, line.find('|', 1));
        const std::regex name("src/(\\w+)/");
        for (std::sregex_iterator at(folders.begin(), folders.end(), name), end; at != end; ++at) rows[(*at)[1]] = row;
    }
    return rows;
}

std::vector<std::string> LinesOf(const std::filesystem::path& file) {
    std::vector<std::string> lines;
    std::ifstream code(file);
    for (std::string line; std::getline(code, line);) lines.push_back(line);
    return lines;
}

/// The function that such a line declares or defines: "Building::IsBuilt", "LookAt"; "" if it is none, or nobody
/// else's.
std::string FunctionIn(const std::string& line) {
    if (line.empty() || !std::isalpha(static_cast<unsigned char>(line[0])) || line.starts_with("static ")) return "";
    const auto isName = [](char c) { return std::isalnum(static_cast<unsigned char>(c)) || c == '_' || c == ':'; };
    int depth = 0;
    for (std::size_t i = 0; i < line.size() && line[i] != '='; ++i) {
        if (line[i] == '<') ++depth;
        if (line[i] == '>') --depth;
        if (line[i] != '(' || depth != 0) continue;
        std::size_t begin = i;
        while (begin > 0 && isName(line[begin - 1])) --begin;
        const std::string name = line.substr(begin, i - begin);
        return begin > 0 || name.find("::") != name.npos ? name : "";  // a macro has no type before it
    }
    return "";
}

}  // namespace

TEST(Layers, FoldersIncludeOnlyThoseAboveThem) {
    const auto rows = Rows();
    auto known = Known;
    for (const auto& file : std::filesystem::recursive_directory_iterator(SOURCES)) {
        if (!file.is_regular_file()) continue;
        const std::string path = file.path().lexically_relative(SOURCES), own = path.substr(0, path.find('/'));
        ASSERT_TRUE(rows.contains(own)) << "README.md doesn't say what src/" << own << "/ is for";
        std::ifstream code(file.path());
        int number = 1;
        for (std::string line; std::getline(code, line); ++number) {
            if (!line.starts_with("#include \"")) continue;
            const std::string header = line.substr(10, line.rfind('"') - 10);
            const auto other = rows.find(header.substr(0, header.find('/')));
            if (other == rows.end() || other->second <= rows.at(own) || known.erase(path + " -> " + header)) continue;
            ADD_FAILURE() << "src/" << path << ":" << number << " includes " << header << ", but " << own
                          << "/ stands above " << other->first << "/ in README.md: what needs both belongs to "
                          << other->first << "/, or is asked through core/";
        }
    }
    for (const auto& [include, reason] : known) ADD_FAILURE() << include << " is gone: strike it from the list";
}

TEST(Layers, FunctionsStandBesideTheirHeader) {
    const auto rows = Rows();
    const auto rowOf = [&](const std::string& path) { return rows.at(path.substr(0, path.find('/'))); };
    std::map<std::string, std::vector<std::string>> headers;  // of classes, namespaces and functions
    std::vector<std::pair<std::string, std::vector<std::string>>> bodies;
    for (const auto& file : std::filesystem::recursive_directory_iterator(SOURCES)) {
        const std::string path = file.path().lexically_relative(SOURCES);
        if (file.path().extension() == ".cpp") bodies.emplace_back(path, LinesOf(file.path()));
        if (file.path().extension() != ".h") continue;
        for (const auto& line : LinesOf(file.path())) {
            std::istringstream words(line);
            std::string kind, name;
            words >> kind >> name;
            const bool isType = (kind == "class" || kind == "struct") && !line.ends_with(";");
            if (isType || (kind == "namespace" && name != "tundrel" && name != "engine")) headers[name].push_back(path);
            if (const auto function = FunctionIn(line); !function.empty()) headers[function + "()"].push_back(path);
        }
    }

    auto known = KnownBodies;
    for (const auto& [path, lines] : bodies) {
        bool isOwn = false;  // nobody else can call what stands there
        for (std::size_t i = 0; i < lines.size(); ++i) {
            if (lines[i] == "namespace {") isOwn = true;
            if (lines[i] == "}  // namespace") isOwn = false;
            const auto function = isOwn ? "" : FunctionIn(lines[i]);
            if (function.empty()) continue;
            const auto declared = headers.find(
                function.find("::") == function.npos ? function + "()" : function.substr(0, function.find("::")));
            if (declared == headers.end()) continue;
            const auto& header = *std::ranges::min_element(declared->second, {}, rowOf);
            if (std::ranges::any_of(declared->second, [&](auto& other) { return rowOf(other) >= rowOf(path); }))
                continue;
            const std::string name = function.substr(function.rfind(':') + 1);
            if (KnownBodies.contains(header) && std::ranges::count(KnownBodies.at(header), name)) {
                std::erase(known[header], name);
                continue;
            }
            const std::string own = path.substr(0, path.find('/'));
            ADD_FAILURE() << "src/" << path << ":" << i + 1 << ": who reads " << header << " doesn't find what "
                          << function << " does. If it needs nothing of " << own
                          << "/, it belongs beside its header; else make it a function of " << own
                          << "/ that asks what " << header << " offers";
        }
    }
    for (const auto& [header, functions] : known)
        for (const auto& name : functions)
            ADD_FAILURE() << name << " of " << header << " stands beside its header now: strike it from the list";
}
