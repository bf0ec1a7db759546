#include "framework/ui_progress_bar.h"

#include <gtest/gtest.h>

#include "engine/app/headless.h"
#include "engine/scene/template.h"
#include "engine/ui/canvas.h"

namespace tundrel {

using namespace engine;

TEST(CountingBars, ShowCountsAndGlideToThem) {
    Headless game;
    Object& sheet = Object::Make("Sheet");
    sheet.Add<Rect>();
    sheet.Add<Canvas>();
    Object& object = Template("kit/bar").Copy(&sheet);
    auto& bar = object.Add<UI_ProgressBar>();
    const auto value = [&] { return object.Get<ProgressBar>()->Value(); };

    bar.initBar(38, 40, false);
    game.Expect("Label", "38");
    EXPECT_FLOAT_EQ(value(), 0.95f);
    bar.SetFillAmountIncremental(5, true);
    game.Expect("Label", "40 / 40");
    bar.updateFillAmount(12000, 20000, true);
    game.Expect("Label", "12k / 20k");

    bar.initBar(0, 100, true);
    game.Frame();
    EXPECT_EQ(value(), 0);
    bar.SetFillAmountAbsolut(60, true);
    game.Run(0.1);
    EXPECT_GT(value(), 0.2f);
    EXPECT_LT(value(), 0.4f);
    game.Run(0.3);
    EXPECT_FLOAT_EQ(value(), 0.6f);
}

}  // namespace tundrel
