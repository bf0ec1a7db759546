#include <gtest/gtest.h>

#include "core/event_bus.h"
#include "core/file_based_prefs.h"
#include "economy/base_ressources_manager.h"
#include "economy/gamedata_handler.h"
#include "economy/progress_manager.h"
#include "engine/base/log.h"
#include "engine/ui/on_screen.h"
#include "quests/achievement_manager.h"
#include "quests/achievement_measure.h"
#include "support/new_farm.h"

namespace tundrel {

namespace {

struct Achievements : NewFarm {
    AchievementManager& medals = *AchievementManager::Instance;

    static void Count(const char* counter, int amount) {
        ProgressManager::Instance->ChangeValue(FilterCategory::Amount, counter, amount);
    }
    const AchEle& Find(const char* category) {
        medals.CheckAchievements();
        for (const auto& element : medals.GetAchievementElements())
            if (element.AcID && element.AcID->Category == category) return element;
        throw std::runtime_error(std::string("no medal for ") + category);
    }
    static int Diamonds() { return BaseRessourcesManager::Instance->PlayerPurse().PremiumCoins; }
};

}  // namespace

TEST_F(Achievements, EachKnowsWhatItCounts) {
    for (const auto& [id, row] : GamedataHandler::GetAllAchievements())
        EXPECT_GE(MeasureAchievement(row.Category, false), 0) << row.Category;
}

TEST_F(Achievements, StepsArePaidOnceAndCountOn) {
    EXPECT_EQ(Find("Open Chests").CV, 0);
    Count("OPCH", 30);
    const auto chests = Find("Open Chests");
    EXPECT_EQ(chests.CV, chests.TV) << "no more than the step wants";
    const int before = Diamonds(), reward = chests.R;
    EXPECT_TRUE(medals.completeAchievement(chests));
    EXPECT_EQ(Diamonds(), before + reward);
    EXPECT_EQ(Find("Open Chests").CV, std::min(30, Find("Open Chests").TV)) << "the same chests count for the next one";
    while (medals.completeAchievement(Find("Open Chests"))) {
    }
    const int all = Diamonds();
    EXPECT_FALSE(medals.completeAchievement(chests));
    EXPECT_EQ(Diamonds(), all);
    medals.ReapplyAchievements();
    EXPECT_FALSE(medals.completeAchievement(Find("Open Chests"))) << "also not after the next start";
}

TEST_F(Achievements, OldAndBrokenRecordsCostNothingElse) {
    FileBasedPrefs::SetString("ACHS", R"({"AchEles":[{"C":"Open Chests","CS":2,"IV":0,"CV":9},{"ID":9999,"CS":1}]})",
                              false);
    medals.ReapplyAchievements();
    EXPECT_EQ(Find("Open Chests").CS, 2);
    EXPECT_EQ(medals.GetAchievementElements().size(), std::size_t(GamedataHandler::GetAllAchievements().Count()) + 1);
    FileBasedPrefs::SetString("ACHS", "{broken", false);
    medals.ReapplyAchievements();
    EXPECT_EQ(Find("Open Chests").CS, 0);
    EXPECT_EQ(FileBasedPrefs::GetString("ACHS.damaged"), "{broken");
}

/// Two wait; he takes one and is gone before the list has moved on to the other.
TEST_F(Achievements, WhoLeavesAtOnceLeavesNoError) {
    for (const char* counter : {"OPCH", "WCA", "CFIR"}) Count(counter, 800);
    medals.CheckAchievements();
    const engine::log::Capture lines;
    const auto open = [&] {
        Bus::TriggerEvent(EventName::OpenAchievementUI);
        game.Run(1.5);
    };
    for (open(); engine::ui::FindShown("QuestLog/ClaimRewardButton"); open()) {  // at a medal's last step it moves on
        game.Press("QuestLog/ClaimRewardButton");
        game.Run(0.2);
        game.Key("Escape");
        game.Run(1);
    }
    for (const auto& line : lines.lines()) EXPECT_NE(line.level, engine::log::Level::Error) << line.text;
}

}  // namespace tundrel
