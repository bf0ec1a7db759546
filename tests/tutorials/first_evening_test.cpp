#include <gtest/gtest.h>

#include "farm/scene/farm_scene.h"
#include "tutorials/obedient_player.h"
#include "tutorials/tutorial_manager.h"

namespace tundrel {

namespace {

/// Each lesson of the opening, on the farm that those before it leave. The markets between them are won elsewhere.
struct FirstEvening : testing::TestWithParam<Lesson> {
    ObedientPlayer player;

    void LeaveBehind(Lesson lesson) {
        const auto& before = *Tutorial::Find(lesson);
        if (before.repair) before.repair();
        TutorialManager::Instance->tutorialSave.completedTutorials.push_back(int(lesson));
        player.game->Run(1);
    }
};

}  // namespace

TEST_P(FirstEvening, IsLedByTheHand) {
    player.isLedOn = true;
    player.OpenFarm();
    const int index = int(GetParam());
    for (int before = 0; before < index; ++before) LeaveBehind(Lesson(before));
    BeginLesson(GetParam());
    ASSERT_TRUE(IsLearning(GetParam()));
    int last = 0;
    const auto isAtMarket = [&] {
        last = std::max(last, ObedientPlayer::Row());
        return !FarmScene::Instance;
    };
    player.PlayToTheEnd(isAtMarket);
    if (GetParam() == Lesson::TradePower) {  // Aunt Odette has won, as always
        player.KillAndOpen();
        player.PlayToTheEnd(isAtMarket);
    }
    EXPECT_GE(last, Tutorial::Find(GetParam())->RowCount() - 2) << "no row was left out";
    if (FarmScene::Instance) {
        EXPECT_TRUE(HasLearned(GetParam()));
        return;
    }
    player.WinMatch();
    player.game->Run(2);
    EXPECT_TRUE(HasLearned(GetParam()));
    EXPECT_TRUE(IsLearning(Lesson(index + 1))) << "the next one follows";
}

INSTANTIATE_TEST_SUITE_P(Opening, FirstEvening,
                         testing::Values(Lesson::Crafting, Lesson::Building, Lesson::Breeding, Lesson::TradePower,
                                         Lesson::Decoration),
                         [](const auto& info) { return Tutorial::Find(info.param)->name; });

}  // namespace tundrel
