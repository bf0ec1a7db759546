#include "framework/panel_navigator.h"

#include <gtest/gtest.h>

#include "core/event_bus.h"
#include "engine/app/headless.h"
#include "engine/render/camera.h"
#include "engine/scene/template.h"
#include "engine/ui/canvas.h"
#include "ui/farm/in_game_ui.h"
#include "ui/ui_director.h"
#include "ui/ui_director_trading.h"

namespace tundrel {

using namespace engine;

namespace {

/// Hears what navigators tell the rest of the game.
struct Witness : Component {
    int locks = 0, slidesIn = 0, hints = 0;
    void Created() override {
        Bus::StartListening(EventName::LockSceneInteraction, this, &Witness::Lock);
        Bus::StartIDListening(EventName::AnimateIngameUI, this, &Witness::Slide);
        Bus::StartIDListening(EventName::NextHintStep, this, &Witness::Hint);
    }
    void Lock() { ++locks; }
    void Slide(int id) { slidesIn += id; }
    void Hint(int) { ++hints; }
};

/// Small layouts in place of the real ones: the navigator must not care what is in them.
std::string Layout(const std::string& name) {
    const auto panel = [](const std::string& flags) {
        return "<object name='Panel'><Rect margins='0'/><UIPanel " + flags + "/></object>";
    };
    if (name == "panels/InGame") return "<object name='InGame'><Rect margins='0'/><InGameUI/></object>";
    if (name == "panels/Settings") return panel("");
    if (name == "panels/Certificate") return panel("isStacking='true'");
    if (name == "panels/Hike") return panel("isFullscreen='true'");
    if (name == "panels/Trading") return panel("");
    if (name == "panels/SpinTheWheel")
        return "<object name='Wheel'><Rect margins='0'/><UIPanel/>"
               "<object name='Sky'><Rect margins='0'/><Image color='#FFFFFF'/></object></object>";
    if (name == "panels/Message")
        return "<object name='Message'><Rect margins='0'/><UIPanel isStacking='true'/><object name='Shade'>"
               "<Rect margins='0'/><Image color='#35202C80'/><UIPanel_BackgroundControl/></object></object>";
    if (name == "panels/Crafting")
        return "<object name='Crafting'><Rect margins='0'/><UIPanel/>"
               "<object name='Speaker'><Rect size='100,100' position='200,0'/></object></object>";
    return {};
}

}  // namespace

class Navigators : public testing::Test {
protected:
    template <class Navigator>
    Navigator& Make() {
        Object& panels = Object::Make("Panels");
        panels.Add<Rect>();
        panels.Add<Canvas>();
        return panels.Add<Navigator>();
    }
    void Raise(EventName name) { Bus::TriggerEvent(name); }
    void TearDown() override { SetTemplateSource(source); }

    Headless game;
    TemplateSource source = SetTemplateSource(Layout);
    Witness& witness = Object::Make("Witness").Add<Witness>();
};

TEST_F(Navigators, OpenOnePanelInAFrameAndCloseOne) {
    auto& ui = Make<UI_Director>();
    EXPECT_TRUE(ui.IsShown(ui.InGameUIPanel));
    EXPECT_FALSE(ui.Made("Settings")) << "panels are made when they are first asked for";

    const log::Capture log;
    ui.Open(ui.SettingsUIPanel);
    ui.Open(ui.CertificatePanel);
    EXPECT_TRUE(log.Has("Certificate"));
    EXPECT_TRUE(ui.IsOnTop(ui.SettingsUIPanel)) << "the second of two quick taps does nothing";
    EXPECT_FALSE(ui.IsShown(ui.InGameUIPanel));
    ui.setActiveMenuPanel(*ui.CertificatePanel, true);
    EXPECT_TRUE(ui.IsOnTop(ui.CertificatePanel)) << "messages come at any time";
    EXPECT_TRUE(ui.IsShown(ui.SettingsUIPanel)) << "what stacks leaves the panel below it visible";
    EXPECT_FALSE(ui.CheckBaseState());

    game.Frame();
    Raise(EventName::ScreenCancel);
    Raise(EventName::ScreenCancel);
    EXPECT_TRUE(ui.IsOnTop(ui.SettingsUIPanel));
    EXPECT_EQ(witness.locks, 1);
    EXPECT_EQ(witness.slidesIn, 0);
    EXPECT_EQ(witness.hints, 2);
    game.Frame();
    Raise(EventName::ScreenCancel);
    EXPECT_EQ(witness.locks, 2);
    EXPECT_EQ(witness.slidesIn, 1) << "the farm's own buttons come back";
    EXPECT_TRUE(ui.CheckBaseState());
    game.Frame();
    Raise(EventName::ScreenCancel);
    EXPECT_TRUE(ui.IsShown(ui.InGameUIPanel)) << "the farm's own interface never closes";
    EXPECT_EQ(witness.locks, 2);
}

TEST_F(Navigators, DrawNoFarmBehindAPanelThatCoversIt) {
    Object& eye = Object::Make("Eye");
    eye.Tag = "MainCamera";
    const auto& camera = eye.Add<Camera>();
    const unsigned all = camera.Layers;
    auto& ui = Make<UI_Director>();
    ui.Open(ui.HikePanel_V2);
    EXPECT_EQ(camera.Layers, all) << "the panel is still on its way";
    game.Run(0.35);
    EXPECT_NE(camera.Layers, all);
    ui.setActiveMenuPanel(*ui.CertificatePanel, true);
    ui.closeUIPanelInstant();
    EXPECT_NE(camera.Layers, all) << "it is still covered";
    ui.setActiveMenuPanel(*ui.CertificatePanel, true);
    Raise(EventName::CloseAllPanels);
    EXPECT_EQ(camera.Layers, all);
    EXPECT_TRUE(ui.CheckBaseState());
}

/// And whoever opens the next one at once finds it at home.
TEST_F(Navigators, LetAStageRiseInOnePiece) {
    auto& ui = Make<UI_Director>();
    UIPanel& panel = ui.Find("SpinTheWheel");
    const Object& wheel = panel.object();
    for (const bool waits : {true, false}) {
        ui.setActiveMenuPanel(panel, true);
        game.Frame();
        EXPECT_LT(wheel.Position().y, -700);
        if (waits) game.Run(0.4);
        ui.setActiveMenuPanel(*ui.CertificatePanel, true);
        EXPECT_EQ(wheel.Position().y, 0);
        ui.closeAllOpenPanels();
        game.Frame();
    }
}

/// It was meant for what the question covers now.
TEST_F(Navigators, StayWhenTheSecondOfTwoQuickTapsFallsBesideTheirPanel) {
    auto& ui = Make<UI_Director>();
    UIPanel& question = ui.Find("Message");
    ui.setActiveMenuPanel(question);
    game.Frame();
    game.Tap(50, 50);
    EXPECT_EQ(ui.currentActivePanel, &question);
    game.Run(0.5);
    game.Tap(50, 50);
    EXPECT_NE(ui.currentActivePanel, &question);
}

/// Who speaks stands at the left or at the right: that is only known when the panel is open.
TEST_F(Navigators, MoveWhatAPanelHoldsToWhereItWasPutAfterOpening) {
    auto& ui = Make<UI_Director>();
    UIPanel& panel = ui.Find("Crafting");
    ui.setActiveMenuPanel(panel);
    const auto speaker = panel.object().Find("Speaker");
    speaker->SetPosition({-200, 0, 0});
    for (int frame = 0; frame < 30; ++frame) {
        game.Frame();
        EXPECT_EQ(speaker->Position().x, -200);
        if (frame == 0) EXPECT_LT(speaker->Position().y, -300);
    }
    EXPECT_EQ(speaker->Position().y, 0);
}

TEST_F(Navigators, OfOtherScenesTellNobodyOfClosing) {
    auto& ui = Make<UI_DirectorTrading>();
    Bus::TriggerEventGeneric(EventName::OpenUIPanel, {EventArgSpec(&ui.Find("Settings"))});
    EXPECT_EQ(ui.currentActivePanel, ui.Made("Settings"));
    game.Frame();
    Raise(EventName::ScreenCancel_Instant);
    EXPECT_EQ(ui.currentActivePanel, ui.Made("Settings"));
    Raise(EventName::ScreenCancel);
    EXPECT_TRUE(ui.IsOnTop(ui.TradingUIPanel));
    EXPECT_EQ(witness.locks + witness.slidesIn + witness.hints, 0);
}

}  // namespace tundrel
