#include <gmock/gmock.h>

#include <filesystem>
#include <fstream>
#include <regex>
#include <set>
#include <sstream>

#include "economy/gamedata_handler.h"
#include "game.h"
#include "quests/quest_measure.h"

using namespace tundrel;

namespace {

struct Code {
    std::string counting, headers;

    Code() {
        for (const auto& file : std::filesystem::recursive_directory_iterator(SOURCES)) {
            if (!file.is_regular_file() || file.path().filename() == "quest_measure.cpp") continue;  // that one reads
            std::ostringstream text;
            text << std::ifstream(file.path()).rdbuf();
            if (file.path().extension() == ".h") headers += text.str();
            if (text.str().find("ChangeValue(") != std::string::npos) counting += text.str();
        }
    }
    /// By its name, or by that of a constant.
    bool Counts(const std::string& counter) const {
        std::smatch constant;
        const std::regex named("(\\w+) = \"" + counter + "\"");
        return counting.find('"' + counter + '"') != std::string::npos ||
               (std::regex_search(headers, constant, named) && counting.find(constant[1]) != std::string::npos);
    }
};

}  // namespace

/// A task whose counter nobody writes could never be done.
TEST(QuestCounters, AreWrittenBySomebody) {
    Game game;
    std::set<std::string> counters, missing;
    for (uint chapter = 1; chapter <= 10; ++chapter)
        for (const auto& quest : GamedataHandler::GetStoryQuests(chapter))
            counters.insert(CounterOf({.StoryQuest = quest}));
    for (const auto& quest : GamedataHandler::GetDailyQuests()) counters.insert(CounterOf({.DailyQuest = quest}));
    counters.erase("");
    ASSERT_GE(counters.size(), 12u);

    const Code code;
    for (const auto& counter : counters)
        if (!code.Counts(counter)) missing.insert(counter);
    const std::set<std::string> later{"BKAC",    // lessons
                                      "CFRES",   // the shop's free gift
                                      "PTBRM"};  // talent shows
    for (const auto& counter : missing) EXPECT_TRUE(later.contains(counter)) << "nobody counts " << counter;
}
