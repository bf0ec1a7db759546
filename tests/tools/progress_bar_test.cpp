#include "tools/tools.h"
#include "tools/ui_progress_bar_behavior.h"

namespace tundrel {

struct TestScripts : Tools {
    UI_ProgressBarBehavior* bar = nullptr;
    TestScripts() {
        Open();
        game.Press("ScriptsTab");
        bar = game.Find("Experience").Get<UI_ProgressBarBehavior>().Get();
    }
};

TEST_F(TestScripts, BarEmptiesEachTimeItIsFull) {
    const struct {
        float target, most;
        int full;
        float value, fill;
    } cases[] = {{10, 300, 0, 10, 10 / 300.0f}, {350, 300, 1, 50, 1 / 6.0f}, {960, 300, 3, 60, 0.2f},
                 {300, 300, 1, 0, 0},           {600, 300, 2, 0, 0},         {960, 0, 0, 960, 0}};
    for (const auto& [target, most, full, value, fill] : cases) {
        bar->SetBarValue(0, 300, false);
        int count = 0;
        bar->SetBarValue(target, most, true, [&] { ++count; });
        game.Run(6);
        EXPECT_EQ(count, full) << target << " of " << most;
        EXPECT_EQ(bar->Value(), value) << target << " of " << most;
        EXPECT_NEAR(bar->Filled(), fill, 1e-5) << target << " of " << most;
    }
}

TEST_F(TestScripts, NumberKeysMoveTheBar) {
    for (const char* key : {"3", "4", "2", "8"}) {
        game.Key(key);
        game.Run(5);
    }
    game.Expect("Count", "2");
    game.Expect("Experience", "10");
}

}  // namespace tundrel
