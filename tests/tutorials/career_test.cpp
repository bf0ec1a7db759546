#include <gtest/gtest.h>

#include <iostream>
#include <map>

#include "core/event_bus.h"
#include "economy/progress_manager.h"
#include "engine/ui/on_screen.h"
#include "farm/rooms/types/shearing_room.h"
#include "items/inventory.h"
#include "trading/outcome/match_outcome.h"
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

    /// Whatever has begun is played to its end, and written down.
    void Learn() {
        while (IsTaught() && !HasFailure()) {
            const auto& lesson = TutorialManager::Instance->currentSequence->Plan();
            std::cout << "before market " << market << ": " << lesson.name << std::endl;
            ++taught[lesson.lesson];
            player.PlayToTheEnd([&] { return !IsLearning(lesson.lesson); });
            EXPECT_TRUE(HasLearned(lesson.lesson)) << lesson.name << " has given way to another one";
            player.game->Run(1);
            Bus::TriggerEvent(EventName::CloseAllPanels);
        }
    }
    void LookAround(double seconds) {
        for (double passed = 0; passed < seconds; passed += 0.25) {
            player.game->Run(0.25);
            Learn();
            if (engine::ui::FindShown("Dialog")) player.game->Tap(640, 100);  // a hint, or a story
        }
    }

    void GoTo(const Target& target) {
        for (int i = 0; i < 20 && !HasFailure(); ++i) {
            LookAround(1);
            if (player.Tap(target)) return LookAround(1);
            Bus::TriggerEvent(EventName::CloseAllPanels);  // such as the present of the day
            auto way = target->Way();
            while (way && !player.Tap(*way)) way = (*way)->Way();
            if (!way) player.Tap("MapButton");  // home, from wherever he is
        }
        FAIL() << "no way to market " << market;
    }
};

void Prepare(Lesson lesson) { Tutorial::Find(lesson)->prepare(); }

/// What comes about by and by. Several lessons may be due at once then.
void LiveOn(Stop next) {
    if (next == Stop{0, 6}) Prepare(Lesson::BetterShearingAlpaca);
    if (next == Stop{0, 8}) Prepare(Lesson::GrowUp);
    if (next == Stop{0, 10}) Prepare(Lesson::Training);  // the barbershop was finished while nobody looked
    if (next == Stop{1, 3}) Prepare(Lesson::BaseSkinning);
    if (HasLearned(Lesson::ReplayMission))
        ProgressManager::Instance->ChangeValue(FilterCategory::Amount, ShearingRoom::COLLECTWOOL, 5);
    if (HasLearned(Lesson::EndlessModeUI) && !HasLearned(Lesson::BusRush))  // he has taken the bus
        TutorialManager::Instance->tutorialSave.completedTutorials.push_back(int(Lesson::BusRush));
    TutorialManager::Instance->SetSaveGame();
    Inventory::Instance().SaveInventory(true);
}

void WinUpTo(Stop market) {
    auto& story = *ProgressManager::Instance;
    for (auto next = story.GetNextLevel(); next < market; next = story.GetNextLevel())
        CompleteMission(next.first, next.second);
}

}  // namespace

TEST_F(Career, TeachesEverythingOnce) {
    constexpr Stop Evenings[] = {{0, 4}, {0, 6}, {0, 8}, {0, 9}, {0, 10}, {0, 13}, {1, 3},
                                 {1, 5}, {1, 9}, {2, 0}, {2, 9}, {3, 2},  {3, 3},  {3, 4}};
    player.isLedOn = true;
    player.OpenFarm();
    for (int opening = 0; opening <= int(Lesson::Decoration); ++opening)
        if (const auto& repair = Tutorial::Find(Lesson(opening))->repair) repair();
    for (const Stop& next : Evenings) {
        if (HasFailure()) break;
        WinUpTo(next);
        market = std::to_string(next.first + 1) + "-" + std::to_string(next.second + 1);
        LookAround(3);
        if (next == Stop{0, 6}) BeginLesson(Lesson::RenameFarm);  // his tasks have led him there
        GoTo(Market(next.first, next.second));
        ProgressManager::Instance->SetLastTriedLevel(next.first, next.second);
        LiveOn(next);
        player.WinMatch();
    }
    for (const auto* lesson : Tutorial::All()) {
        const bool isOpening = lesson->lesson <= Lesson::Decoration, isOfMatch = lesson->lesson >= Lesson::FirstMatch;
        const bool isForMakers = lesson->lesson >= Lesson::Producing && lesson->lesson <= Lesson::ReplaceBetterAlpaca;
        if (!isOpening && !isOfMatch && !isForMakers)
            EXPECT_EQ(taught[lesson->lesson], 1) << lesson->name << ": who begins it?";
    }
}

}  // namespace tundrel
