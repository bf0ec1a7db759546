#include <gtest/gtest.h>

#include <map>
#include <set>

#include "core/file_based_prefs.h"
#include "items/inventory.h"
#include "items/kinds/alpaca_accessory.h"
#include "items/kinds/decoration.h"
#include "tutorials/obedient_player.h"
#include "ui/characters/widgets/counter_item.h"

namespace tundrel {

namespace {

struct EveryTutorial : testing::TestWithParam<const Tutorial*> {
    const Tutorial& lesson = *GetParam();
    ObedientPlayer player;

    void SetUp() override {
        player.skipsMatches = true;
        player.OpenFarm();
    }

    /// While a lesson pauses saving, many rows lead back to the same moment: the first and the last of them are tried.
    bool IsWorthLeaving(int row) const {
        if (!lesson.pausesSaving || row == 0 || row + 1 == lesson.RowCount()) return true;
        const int back = lesson.afterKill(row);
        return lesson.afterKill(row - 1) != back || lesson.afterKill(row + 1) != back;
    }
};

}  // namespace

/// Whoever adds a lesson is tested here.
TEST_P(EveryTutorial, IsLearntByDoingWhatIsShown) {
    player.Begin(lesson);
    std::set<int> tried;
    while (IsTaught() && !HasFailure()) {
        player.PlayToTheEnd([&] { return player.IsPointedAt() && !tried.contains(player.Row()); });
        tried.insert(player.Row());
        player.PressWhatHeMayNot();
    }
    EXPECT_TRUE(HasLearned(lesson.lesson));
    EXPECT_FALSE(IsTaught());
}

/// Once in each row the game is left, as by an empty battery. What the lesson gives, it gives once.
TEST_P(EveryTutorial, GoesOnAfterTheGameWasLeft) {
    player.Begin(lesson);
    std::set<int> left;
    while (!HasLearned(lesson.lesson) && !HasFailure()) {
        if (!IsTaught()) player.Begin(lesson);  // it was dropped, and is offered again
        player.PlayToTheEnd([&] {
            const int row = player.Row();
            return row >= 0 && row < lesson.RowCount() && IsWorthLeaving(row) && !left.contains(row);
        });
        if (!IsTaught()) continue;
        left.insert(player.Row());
        player.game->Run(1.5);  // the record has been written
        player.KillAndOpen();
    }
    EXPECT_FALSE(IsTaught());
    std::map<std::string, int> owned;
    for (const auto& piece : Inventory::Instance().GetDecoration(InventoryOwner::Me, true))
        EXPECT_EQ(++owned[piece->ItemTypeName()], 1) << piece->ItemTypeName() << " was given twice";
}

/// Of what lessons hand out: what lies there when they are over.
static std::map<std::string, int> LeftFrom(Lesson lesson, bool isLeftInEachRow) {
    ObedientPlayer player;
    player.OpenFarm();
    player.Begin(*Tutorial::Find(lesson));
    for (int row = 0; isLeftInEachRow && IsTaught() && !testing::Test::HasFailure(); ++row) {
        player.PlayToTheEnd([&] { return ObedientPlayer::Row() >= row; });
        if (!IsTaught()) break;
        row = ObedientPlayer::Row();
        player.game->Run(row == Tutorial::Find(lesson)->RowCount() ? 0.1 : 1.5);
        FileBasedPrefs::ManualySave();
        player.KillAndOpen();
    }
    player.PlayToTheEnd();
    EXPECT_TRUE(HasLearned(lesson));
    std::map<std::string, int> left;
    for (const char* type : {"AlpacaSlotUnlock", "Magic Fabric"}) left[type] = CounterAmount(type);
    left["wool"] = Inventory::Instance().GetCountByType("Wool");
    for (const auto& item : Inventory::Instance().GetItemsByOwner(InventoryOwner::Me))
        left["hats"] += bool(engine::Cast<AlpacaAccessoirieItem>(item));
    return left;
}

TEST(LeftLessons, GiveNothingTwice) {
    for (const auto lesson : {Lesson::AlpacaAccessory, Lesson::AlpacaAccessoryUpgrade, Lesson::QuestLog})
        EXPECT_EQ(LeftFrom(lesson, true), LeftFrom(lesson, false)) << Tutorial::Find(lesson)->name;
}

INSTANTIATE_TEST_SUITE_P(Lessons, EveryTutorial, testing::ValuesIn(LessonsOfTheFarm()),
                         [](const auto& info) { return info.param->name; });

}  // namespace tundrel
