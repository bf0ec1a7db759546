#include <gtest/gtest.h>

#include "engine/app/headless.h"
#include "engine/base/log.h"
#include "engine/ui/image.h"

using namespace engine;

TEST(Gallery, EveryPageIsAlive) {
    Headless game;
    game.Open("gallery");
    const log::Capture log;
    for (const char* button : {"Build", "Map", "More", "Rain"}) game.Press(button);
    game.Press("Upgrade");
    game.Run(1);
    game.Expect("Level", "Kitchen - Level 3");
    game.Expect("Coins", "11 630");
    game.Press("ThingsTab");
    game.Press("Epic");
    EXPECT_TRUE(game.Find("Epic").Find("Ring")->IsActive());
    game.Press("ScreensTab");
    for (const auto& [kind, end] : std::vector<std::pair<const char*, const char*>>{{"Farm", "Menu"},
                                                                                    {"Sheet", "Main"},
                                                                                    {"Shelf", "Close"},
                                                                                    {"Both", "Close"},
                                                                                    {"Drawer", "Close"},
                                                                                    {"Card", "Main"},
                                                                                    {"Speech", "Next"},
                                                                                    {"Moment", "Main"}}) {
        game.Press(kind);
        game.Run(0.1);
        game.Press(end);
    }
    game.Press("ListsTab");
    game.Press("Last");
    game.Run(0.5);
    game.Expect("Number", "1000");
    game.Press("Stroke");
    game.Press("WordsTab");
    game.Press("Say");
    game.Type("<b>Moo</b>");
    game.Press("Speak");
    game.Run(1);
    game.Expect("Speech", "<b>Moo</b>");
    game.Press("Links");
    game.Run(0.5);
    game.Expect("Speech", "What hat? Oh. That was lunch.");
    game.Press("MotionTab");
    game.Press("Collect");
    game.Run(3);
    game.Expect("Coins", "12 480");
    game.Press("HerdTab");
    for (const char* state : {"Run", "IsSleeping", "Salto", "Dye"}) game.Press(state);
    game.Run(1);
    game.Press("WoolTab");
    game.Expect("Basket", "0 g of wool");
    game.Drag({300, 200}, {500, 200});
    EXPECT_NE(game.TextOf("Basket"), "0 g of wool");
    game.Press("ShowMe");
    game.Run(1);
    game.Tap(640, 360);
    game.Press("PaperTab");
    game.Run(0.2);
    for (const auto& line : log.lines()) EXPECT_EQ(line.level, log::Level::Info) << line.text;
}

TEST(Gallery, TheContactSheetShowsEverything) {
    Headless game;
    game.Open("contact-sheet");
    EXPECT_GT(game.Find("Items").ChildCount(), 200);
    EXPECT_GT(game.Find("Rooms").ChildCount(), 20);
    EXPECT_TRUE(game.Find("Live").GetInChildren<RawImage>()->GetTexture());
}
