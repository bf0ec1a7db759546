#include <gtest/gtest.h>

#include <filesystem>
#include <fstream>
#include <map>
#include <regex>

namespace {

/// What still looks down, and why. It may only become less.
const std::map<std::string, std::string> Known{
    {"farm/bubbles/taps.cpp -> ui/farm/in_game_ui.h", "what is collected flies to its button"},
    {"farm/bubbles/taps.cpp -> ui/farm/purse_bar.h", "and coins to the purse"},
    {"farm/edit/states.cpp -> visitors/special_event_manager.h", "guests step aside while the farm is rearranged"},
    {"items/combat_stats.cpp -> trading/trading.h", "nobody calls GetSpecificTypeDamage: it can go"},
    {"online/google_mobile_ads_manager.cpp -> scenes/audio_manager.h", "a film silences the game"},
    {"scenes/item_factory.cpp -> trading/trading.h", "a match ends when its figures can't be loaded"},
    {"ui/characters/alpaca/example_alpaca.cpp -> tutorials/tutorial_manager.h", "the example interrupts a lesson"},
    {"ui/farm/in_game_ui.cpp -> quests/achievement_manager.h", "the farm's buttons say how much waits behind them"},
    {"ui/farm/in_game_ui.cpp -> quests/quest_manager.h", "likewise"},
    {"ui/farm/in_game_ui.cpp -> shop/special_offer_manager.h", "likewise"},
    {"ui/farm/in_game_ui.cpp -> world/map/over_world_manager.h", "they change behind the clouds"},
    {"ui/messages/ui_dialog_panel.cpp -> visitors/special_event_manager.h", "a talk names who waits at the gate"},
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
