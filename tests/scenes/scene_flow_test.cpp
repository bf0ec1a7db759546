#include <gtest/gtest.h>

#include "core/event_bus.h"
#include "engine/app/scenes.h"
#include "engine/base/clock.h"
#include "engine/base/log.h"
#include "flow/game_start.h"
#include "scenes/scene_graph.h"
#include "scenes/scene_management.h"
#include "scenes/transition_fader.h"
#include "support/frames.h"
#include "support/new_farm.h"

namespace tundrel {

using engine::Color;

TEST(SceneGraph, ReadsWhatStandsBeforeAMistake) {
    const auto graph = [](const std::string& settings, const std::string& rectangle) {
        return "<x><SceneWindows><ProjectSetting " + settings + "/>" +
               "<SceneWindow WindowID='A' GUID='1' assetBundlePath='Farm' includeInBuild='True' "
               "WindowRect='10X20X300X150'>"
               "<Outputs><OutputWindow WindowID='B'/><OutputWindow WindowID='Nowhere'/></Outputs></SceneWindow>"
               "<SceneWindow WindowID='B' GUID='2' assetBundlePath='B' includeInBuild='no' WindowRect='" +
               rectangle + "'/></SceneWindows></x>";
    };
    const auto scenes = SceneSerializer::Deserialize(graph("UseAssetBundle='True' LastBuildedVersion='7'", "1X2X3X4"));
    ASSERT_EQ(scenes.size(), 2u);
    EXPECT_EQ(scenes[0].m_rectangle.width, 300);
    EXPECT_EQ(scenes[0].m_outputs, std::vector{1});
    EXPECT_TRUE(SceneSerializer::UseAssetBundle);
    EXPECT_EQ(SceneSerializer::LastBuildedVersion, "7");
    EXPECT_EQ(SceneSerializer::Deserialize(graph("UseAssetBundle='no'", "10X20X300")).size(), 1u);
    EXPECT_FALSE(SceneSerializer::UseAssetBundle);
    EXPECT_TRUE(SceneSerializer::Deserialize("<x>").empty());
}

struct Fades : testing::Test {
    int covered = 0, done = 0;
    TransitionFader::Actions Count(int& counter) {
        return {[&counter] { ++counter; }};
    }
};

TEST_F(Fades, CoverInRealTimeAndStayUntilSomebodyRemovesThem) {
    engine::clock::SetScale(0);
    auto& fade = TransitionFader::FadeIn({0, 0, 0, 1}, 0.5f, Count(done), false, false);
    PlayFrames(29);
    EXPECT_EQ(done, 0);
    EXPECT_TRUE(TransitionFader::IsFading());
    PlayFrames(5);
    EXPECT_EQ(done, 1);
    EXPECT_FALSE(TransitionFader::IsFading());
    EXPECT_EQ(fade.Get<TransitionFader>()->BlendValue(), 1);
}

TEST_F(Fades, ThereAndBackRunsBothActionsInTurn) {
    for (const float seconds : {0.0f, 0.4f}) {
        covered = done = 0;
        TransitionFader::FadeToAction({1, 1, 1, 1}, seconds, Count(covered), Count(done), true, true);
        while (covered == 0) PlayFrame();
        EXPECT_EQ(done, 0);
        PlayFrames(60);
        EXPECT_EQ(covered, 1);
        EXPECT_EQ(done, 1);
        EXPECT_FALSE(engine::world::FindByName("BlendingCanvas"));
    }
}

struct Listener : engine::Component {
    int heard = 0;
    void Created() override { Bus::StartListening(EventName::Loading_Complete, this, &Listener::Hear); }
    void Hear() { ++heard; }
};

struct SceneSwitch : testing::Test {
    SceneManagement& scenes = MakeManager();

    static SceneManagement& MakeManager() {
        StartServices();
        return *SceneManagement::Instance;
    }
};

TEST_F(SceneSwitch, CoversLoadsUncoversAndSaysSo) {
    EXPECT_FALSE(scenes.LoadReachableScene("Moon", SceneManagement::SceneBlending::Darken));

    int covered = 0;
    ASSERT_TRUE(scenes.LoadReachableScene("MainMenu", SceneManagement::SceneBlending::Darken, [&] { ++covered; }));
    for (int frame = 0; frame < 600 && engine::world::SceneName() != "MainMenu"; ++frame) PlayFrame();
    ASSERT_EQ(engine::world::SceneName(), "MainMenu");
    auto& listener = engine::Object::Make("Listener").Add<Listener>();
    PlayFrames(60);
    EXPECT_EQ(covered, 1);
    EXPECT_EQ(listener.heard, 1);
    EXPECT_TRUE(scenes.SceneIsLoaded());
    EXPECT_EQ(scenes.SceneName(), "MainMenu");
}

TEST_F(SceneSwitch, TheFarmIsAlsoReachedByTheNameThatComesBackFromAMatch) {
    ASSERT_TRUE(scenes.LoadReachableScene("Base", SceneManagement::SceneBlending::Instant));
    for (int frame = 0; frame < 600 && !IsOnFarm(); ++frame) PlayFrame();
    EXPECT_TRUE(IsOnFarm());
    EXPECT_EQ(scenes.SceneName(), "Base");
}

// The bundles of two pets stand for those of scenes.
const engine::scenes::Known s_fair("items/Cat", [] { engine::Object::Make("Fair"); });
const engine::scenes::Known s_trip("items/Dog", [] { engine::Object::Make("Trip"); });

struct OtherScenes : SceneSwitch {
    OtherScenes() {
        scenes.m_allScenes = {{.m_windowName = "Fair", .assetBundlePath = "kvritem_cat"},
                              {.m_windowName = "Trip", .assetBundlePath = "kvritem_dog"},
                              {.m_windowName = "Moon", .assetBundlePath = "nowhere"}};
    }
    void Ask(const std::string& scene, SceneManagement::SceneBlending how = SceneManagement::SceneBlending::Instant) {
        EXPECT_TRUE(scenes.LoadReachableScene(scene, how));
    }
    /// The scene on the screen, which must be the one that the manager names.
    std::string Shown() {
        PlayFrames(60);
        EXPECT_TRUE(scenes.SceneIsLoaded());
        EXPECT_TRUE(engine::world::FindByName(scenes.SceneName())) << scenes.SceneName();
        return scenes.SceneName();
    }
};

TEST_F(OtherScenes, TheLastWishCountsWhileAnotherOneLoads) {
    Ask("Trip");
    EXPECT_EQ(Shown(), "Trip");
    for (const int framesBetween : {0, 1, 2, 3, 4}) {
        Ask("Fair");
        PlayFrames(framesBetween);
        Ask("Trip");
        EXPECT_EQ(Shown(), "Trip") << framesBetween;
        Ask("Fair");
        PlayFrames(framesBetween);
        Ask("Fair");
        EXPECT_EQ(Shown(), "Fair") << framesBetween;
        EXPECT_FALSE(engine::bundles::IsOpen("kvritem_dog"));
    }
}

TEST_F(OtherScenes, OneThatIsDamagedLeavesThePlayerWhereHeIs) {
    engine::log::Capture log;
    Ask("Fair");
    EXPECT_EQ(Shown(), "Fair");
    Ask("Moon", SceneManagement::SceneBlending::Darken);
    EXPECT_EQ(Shown(), "Fair");
    EXPECT_FALSE(engine::world::FindByName("TransitionFader")) << "he sees nothing";
    Ask("Trip");
    EXPECT_EQ(Shown(), "Trip");
}

}  // namespace tundrel
