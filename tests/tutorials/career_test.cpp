#include <gtest/gtest.h>

#include <iostream>
#include <map>

#include "core/event_bus.h"
#include "economy/progress_manager.h"
#include "farm/rooms/types/shearing_room.h"
#include "tutorials/obedient_player.h"
#include "tutorials/target.h"
#include "tutorials/tutorial_manager.h"
#include "tutorials/tutorial_sequnce.h"

namespace tundrel {

namespace {

using Stop = std::pair<int, int>;  // land and market, from 0

/// A player's evenings, from the day after the opening: he looks after his farm, opens the map, and wins a market.
struct Career : testing::Test {
    ObedientPlayer player;
    std::map<Lesson, int> taught;
    std::string market;

    void ComeHome() {
        player.WinMatch();
        player.game->Run(3);
    }

    /// Whatever has begun is played to its end, and written down.
    void Learn(const char* where) {
        player.game->Run(2);
        while (IsTaught() && !HasFailure()) {
            const auto& lesson = TutorialManager::Instance->currentSequence->Plan();
            std::cout << "before market " << market << ", " << where << ": " << lesson.name << std::endl;
            ++taught[lesson.lesson];
            player.PlayToTheEnd([&] { return !IsLearning(lesson.lesson); });
            EXPECT_TRUE(HasLearned(lesson.lesson)) << lesson.name << " has given way to another one";
            player.game->Run(1);
        }
    }

    void Tap(const Target& target) {
        const auto tap = [&](const Target& thing) {
            const auto sight = thing->Look();
            if (!sight || !sight->isInReach) return false;
            player.game->Tap(sight->area.center().x, sight->area.center().y);
            return true;
        };
        for (int i = 0; i < 20; ++i) {
            if (tap(target)) return player.game->Run(1);
            for (auto way = target->Way(); way && !tap(*way);) way = (*way)->Way();
            player.game->Run(1);
        }
        FAIL() << "no way to market " << market;
    }
};

void Prepare(Lesson lesson) { Tutorial::Find(lesson)->prepare(); }

/// What comes about in so long a time. Several lessons may be due at once then.
void LiveOn(Stop next) {
    auto& record = TutorialManager::Instance->tutorialSave.completedTutorials;
    if (next == Stop{0, 8}) Prepare(Lesson::BetterShearingAlpaca);
    if (next == Stop{0, 9}) Prepare(Lesson::GrowUp);
    if (next == Stop{0, 12}) Prepare(Lesson::Training);  // the barbershop was finished while nobody looked
    if (next == Stop{1, 1}) Prepare(Lesson::BaseSkinning);
    if (HasLearned(Lesson::ReplayMission))
        ProgressManager::Instance->ChangeValue(FilterCategory::Amount, ShearingRoom::COLLECTWOOL, 5);
    if (HasLearned(Lesson::EndlessModeUI) && !HasLearned(Lesson::BusRush)) record.push_back(int(Lesson::BusRush));
}

}  // namespace

TEST_F(Career, TeachesEverythingOnce) {
    constexpr Stop Last{3, 5};
    player.isLedOn = true;
    player.OpenFarm();
    TutorialManager::Instance->SkipAllFixTutorial();
    for (Stop next{0, 4}; next <= Last && !HasFailure(); next = ProgressManager::Instance->GetNextLevel()) {
        market = std::to_string(next.first + 1) + "-" + std::to_string(next.second + 1);
        Learn("on the farm");
        if (next == Stop{0, 6}) BeginLesson(Lesson::RenameFarm);  // his tasks have led him there
        Learn("on the farm");
        Tap("MapButton");
        Learn("on the map");
        Tap(Market(next.first, next.second));
        Learn("at the market");
        ProgressManager::Instance->SetLastTriedLevel(next.first, next.second);
        LiveOn(next);
        ComeHome();
    }
    for (const auto* lesson : Tutorial::All())
        if (lesson->lesson > Lesson::Decoration && lesson->lesson <= Lesson::FarmersLeague)
            EXPECT_EQ(taught[lesson->lesson], 1) << lesson->name;
}

}  // namespace tundrel
