#include <gtest/gtest.h>

#include "core/event_bus.h"
#include "engine/app/headless.h"
#include "engine/scene/template.h"
#include "framework/cost_text.h"
#include "framework/ui_panel.h"

namespace tundrel {

using namespace engine;

struct Ears : Component {
    int cancels = 0, taps = 0;
    void Created() override {
        Bus::StartListening(EventName::ScreenCancel, this, &Ears::Cancel);
        Bus::StartListening(EventName::ForeGroundClick, this, &Ears::Tap);
    }
    void Cancel() { ++cancels; }
    void Tap() { ++taps; }
};

class Panels : public testing::Test {
protected:
    Headless game;
    Ears& ears = Object::Make("Ears").Add<Ears>();
    Object& panel = ReadTemplate(R"(<object name="Panel"><Rect/><Canvas/><UIPanel isStacking="true"/>
        <object name="Shade"><Rect margins="0"/><Image color="#35202C80"/><UIPanel_BackgroundControl/></object>
        <object name="Content"><Rect size="400,300"/><Image color="#FFF9EE"/><UIPanel_ForegroundControl/>
            <object name="Close"><Rect size="60,60"/><Image color="#17898B"/><Button/><UICloseButton/></object>
        </object></object>)",
                                 "panel.xml")
                        .Copy();
    void SetUp() override { game.Frame(); }
};

TEST_F(Panels, CloseByTheirButtonAndByATapBesideThem) {
    EXPECT_TRUE(panel.Get<UIPanel>()->IsStacking());
    game.Tap(640, 360);
    EXPECT_EQ(ears.cancels, 1);
    panel.SetActive(false);
    panel.SetActive(true);
    game.Press("Close");
    EXPECT_EQ(ears.cancels, 2) << "once, however often it was shown";

    game.Tap(640, 480);
    EXPECT_EQ(ears.taps, 1);
    EXPECT_EQ(ears.cancels, 2);

    int clicks = 0;
    auto shade = panel.GetInChildren<UIPanel_BackgroundControl>();
    shade->OnClick.Add([&] { ++clicks; });
    game.Tap(50, 50);
    EXPECT_EQ(ears.cancels, 3);
    shade->enableOnClickScreenCancel(false);
    game.Tap(50, 50);
    EXPECT_EQ(ears.cancels, 3);
    EXPECT_EQ(clicks, 2);
}

TEST_F(Panels, StayWhenTheirPaperIsTapped) {
    panel.SetActive(false);
    ReadTemplate(R"(<object name="Sheet"><Rect/><Canvas/><Image color="#FFFFFF00"/><UIPanel_BackgroundControl/>
        <object name="Paper"><Rect size="400,300"/><Image color="#FFF9EE"/></object></object>)",
                 "sheet.xml")
        .Copy();
    game.Frame();
    game.Tap(640, 360);
    EXPECT_EQ(ears.cancels, 0);
    game.Tap(50, 50);
    EXPECT_EQ(ears.cancels, 1);
}

/// Bundles come from outside.
TEST_F(Panels, WithNonsenseInThemEndNothing) {
    for (const char* text :
         {R"(<object name="Dark"><Rect/><SubjectLight near="Near" far="Far"/>
            <object name="Near"><Rect/><Image/></object><object name="Far"><Rect/><Image/></object></object>)",
          R"(<object name="Quilt"><Rect/><UI_Patches startUp="01;90" elementSprites="a;b" board="Board"
            cellObject="Patch"/><object name="Board"><Rect/></object><object name="Patch"><Rect/><Image/></object></object>)"}) {
        ReadTemplate(text, "nonsense.xml").Copy();
        game.Run(0.1);
    }
}

TEST(Costs, AreRedOnlyWhileThePlayerHasTooLittle) {
    auto& text = Object::Make("Cost").Add<Text>();
    ShowCost(text, "1.2k", false);
    EXPECT_EQ(text.GetText(), "<color=#C94B3B>1.2k</color>");
    ShowCost(text, "1.2k", true);
    EXPECT_EQ(text.GetText(), "1.2k");
}

TEST(Costs, AreReadInGroupsTillTheyAreShortened) {
    const std::pair<int, const char*> cases[] = {{0, "0"}, {1400, "1 400"}, {8999, "8 999"}, {12345, "12.3k"}};
    for (const auto& [amount, text] : cases) EXPECT_EQ(ShortAmount(amount), text);
}

}  // namespace tundrel
