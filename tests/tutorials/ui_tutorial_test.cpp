#include "tutorials/ui_tutorial.h"

#include <gtest/gtest.h>

#include "core/event_bus.h"
#include "engine/input/picking.h"
#include "engine/ui/button.h"
#include "engine/ui/on_screen.h"
#include "framework/panel_navigator.h"
#include "support/new_farm.h"
#include "trading/outcome/match_outcome.h"
#include "ui/messages/ui_dialog_panel.h"

namespace tundrel {

using namespace engine;
using pointing::Light;

namespace {

Light LightOn(Vec2 middle, Vec2 size) {
    return {{middle - size * 0.5f - 10.f, size + 20.f}, {middle - size * 0.5f, size}};
}

/// A button over a new farm.
struct Overlay : NewFarm {
    Rect* button = nullptr;

    void SetUp() override {
        button = &Object::Make("Button", &PanelNavigator::Instance->object()).Add<Rect>();
        button->SetSize({200, 90});
    }
    void Show(const CutoutHintOption& hint, double seconds = 0.5) {
        Bus::TriggerEventGeneric(EventName::SetTutorialUIHint, {EventArgSpec(hint, {.valueBool = true})});
        game.Run(seconds);
    }
    static void Hand(bool on) {
        Bus::TriggerEventGeneric(EventName::SetTutorialHand,
                                 {EventArgSpec(std::vector{Vec3(-4, 3, 0), Vec3(0, 3, 0)}, {.valueBool = on})});
    }
    void Talk() {
        Bus::TriggerEventGeneric(EventName::OpenDialogUI, {EventArgSpec(Dialog{.LocaKey = "Look!"})});
        game.Run(0.5);
    }
    static bool IsSeen(const char* part) { return bool(ui::FindShown(std::string("Guide/") + part)); }
    static Vec4 Hole() {
        const auto image = ui::FindShown("Guide/Dark")->Get<Image>();
        return image->GetMaterial()->Vector("_PosSize");
    }
};

}  // namespace

/// Wherever a thing lies, on phones and tablets: the arrow stands on the screen and beside the light.
TEST(Pointing, ArrowsHaveRoomAndCoverNothing) {
    constexpr float Scale = 0.8f;
    for (const Vec2 sheet : {Vec2(1280, 960), Vec2(1280, 720), Vec2(1600, 720)})
        for (const Vec2 place :
             {Vec2(60, 60), Vec2(60, 360), Vec2(640, 680), Vec2(640, 360), Vec2(640, 60), sheet - 60.f})
            for (const auto wanted : {HintArrowDirection::Top, HintArrowDirection::left}) {
                const Light light = LightOn(place, {100, 90});
                const auto arrow = pointing::PlaceArrow(light, wanted, Scale, {light}, sheet);
                const Vec2 ways[] = {{0, 1}, {0, -1}, {-1, 0}, {1, 0}};
                const Vec2 end = arrow.tip + ways[int(arrow.side)] * 115.f * Scale;
                SCOPED_TRACE(testing::Message()
                             << sheet.x << ": " << place.x << "," << place.y << " from " << int(arrow.side));
                EXPECT_TRUE(Box({Vec2(0), sheet}).Contains(end));
                EXPECT_FALSE(light.area.Contains(arrow.tip));
                EXPECT_FALSE(light.area.Contains(end));
            }
}

/// The way to the markets has the bag beside it and chests above it.
TEST(Pointing, AnArrowInACornerComesFromBetweenTheButtons) {
    constexpr float Scale = 0.8f, Half = 40;
    Light light = LightOn({66, 76}, {104, 104});
    light.isRound = true;
    const auto arrow = pointing::PlaceArrow(light, HintArrowDirection::Top, Scale, {light}, {1280, 720});
    const Vec2 away = glm::normalize(arrow.tip - light.area.center());
    for (const Vec2 other : {Vec2(56, 186), Vec2(174, 66)})
        for (const float along : {0.f, 60.f, 115.f})
            EXPECT_GT(glm::distance(arrow.tip + away * along * Scale, other), 42 + Half * 0.7f) << other.x;
}

TEST(Pointing, AFingerTouchesTheEdgeAndComesFromWhereThereIsRoom) {
    const Vec2 sheet(1280, 720);
    for (const Vec2 place : {Vec2(60, 60), Vec2(640, 360), Vec2(1200, 60), Vec2(1200, 660)}) {
        const Light light = LightOn(place, {84, 84});
        const auto finger = pointing::PlaceFinger(light, sheet);
        SCOPED_TRACE(testing::Message() << place.x << "," << place.y);
        EXPECT_TRUE(light.target.Contains(finger.tip));
        EXPECT_GT(glm::distance(finger.tip, place), 25) << "what is on the button stays free";
        EXPECT_TRUE(Box({Vec2(0), sheet}).Contains(finger.tip + finger.Back() * 200.f));
    }
}

TEST_F(Overlay, TheLightFollowsWhatItFallsOn) {
    EXPECT_TRUE(UI_Tutorial::Instance->CheckActiveUIState());
    Show({.RectTransform = button});
    EXPECT_NEAR(Hole().x, 0.5, 0.001);
    EXPECT_NEAR(Hole().z, 220 / 1280.0, 0.001) << "a little more than the button";
    EXPECT_TRUE(IsSeen("Arrow0"));
    button->SetPosition({320, 0});
    game.Frame();
    EXPECT_NEAR(Hole().x, 0.75, 0.001);
    button->object().SetActive(false);
    game.Run(0.5);
    EXPECT_FALSE(IsSeen("Dark")) << "there is nothing to point at";
    button->object().SetActive(true);
    game.Run(0.5);
    EXPECT_TRUE(IsSeen("Dark"));
    Bus::TriggerEventGeneric(EventName::SetTutorialUIHint, {EventArg{}});
    game.Run(0.5);
    EXPECT_FALSE(IsSeen("Dark"));
    EXPECT_FALSE(IsSeen("Arrow0"));
}

TEST_F(Overlay, TheButtonOfALitRowHasTheOnlyArrow) {
    auto& inner = Object::Make("Inner", &button->object()).Add<Rect>();
    inner.SetSize({40, 40});
    Show({.RectTransform = button, .Rect2Transform = &inner, .PresettedSetting = PresettedSetting::QuestElement});
    EXPECT_FALSE(IsSeen("Arrow0"));
    EXPECT_TRUE(IsSeen("Arrow1"));
}

TEST_F(Overlay, ARoundButtonIsLitWithItsName) {
    const auto markets = game.Find("InGame/MapButton").Get<Rect>();
    Show({.RectTransform = markets});
    game.Run(1);
    const float unit = 1280, below = 20;
    EXPECT_NEAR(Hole().x * unit, markets->ScreenCenter().x, 1);
    EXPECT_LT((Hole().y - Hole().w / 2) * unit, markets->ScreenCenter().y - markets->Height() / 2 - below);
    const auto hammer = game.Find("InGame/BuildingButton").Get<Rect>();
    Show({.RectTransform = hammer});
    EXPECT_NEAR(Hole().z * unit, hammer->Width() + 32, 1) << "one without a name keeps its circle";
}

TEST_F(Overlay, FollowsAThingOfTheWorld) {
    Object& alpaca = Object::Make("Alpaca");
    alpaca.SetPosition({-3, 3, 0});
    alpaca.Add<BoxCollider>();
    Show({.RectTransform = UI_Tutorial::Instance->Over(alpaca)});
    const float before = Hole().x;
    alpaca.SetPosition({-1, 3, 0});
    game.Frame();
    EXPECT_GT(Hole().x, before + 0.05);
    alpaca.DestroyNow();
    game.Run(0.5);
    EXPECT_FALSE(IsSeen("Dark"));
}

/// A hide and a show in one frame, as from one step of a lesson to the next: the last request wins.
TEST_F(Overlay, TheLastWordAboutTheHandHolds) {
    Hand(false);
    Hand(true);
    game.Run(0.1);
    EXPECT_TRUE(IsSeen("Hand"));
    Hand(true);
    Hand(false);
    game.Run(0.1);
    EXPECT_FALSE(IsSeen("Hand"));
}

/// Buttons stand in a row, and above each are words: whoever taps the arrow must not build something else.
TEST_F(Overlay, AnArrowLiesOnNoOtherButton) {
    for (int market = 0; market < 4; ++market) CompleteMission(0, market);
    game.Run(1);
    Bus::TriggerEvent(EventName::CloseAllPanels);
    game.Press("BuildingButton");
    game.Run(1);
    const auto shop = PanelNavigator::Instance->Made("Shop");
    ASSERT_TRUE(shop);
    std::vector<Ref<Button>> prices;
    for (const auto& price : shop->object().GetAllInChildren<Button>())
        if (price->object().Name() == "Build") prices.push_back(price);
    ASSERT_GE(prices.size(), 2u);
    for (const auto& meant : prices) {
        Show({.RectTransform = meant->object().Get<Rect>(), .DisableUIHintCutout = true});
        const auto arrow = ui::FindShown("Guide/Arrow0");
        if (!arrow) continue;
        const Vec2 middle = arrow->Get<Rect>()->ToScreen({0, 60});
        for (const auto& other : prices)
            EXPECT_TRUE(other == meant || !other->object().Get<Rect>()->ContainsScreenPoint(middle))
                << meant->object().Parent()->Name() << " is meant, not " << other->object().Parent()->Name();
    }
}

/// Who explains something has the light on it, and everything else waits until he has finished.
TEST_F(Overlay, ArrowsAndHandWaitForTheEndOfTheTalk) {
    Hand(true);
    Show({.RectTransform = button});
    Talk();
    for (const char* part : {"Dark", "Arrow0", "Hand"}) EXPECT_FALSE(IsSeen(part)) << part;
    EXPECT_TRUE(UI_Tutorial::Instance->CheckActiveUIState());
    Show({.RectTransform = button, .DisableUIHintArrow = true});
    EXPECT_TRUE(IsSeen("Dark"));
    EXPECT_FALSE(UI_Tutorial::Instance->CheckActiveUIState());
    Bus::TriggerEvent(EventName::ScreenCancel);
    game.Run(0.5);
    EXPECT_TRUE(IsSeen("Hand"));
}

/// Wherever the light falls, whoever explains it stands on the other side, and his paper ends beside it.
TEST_F(Overlay, WhoSpeaksLeavesTheLightFree) {
    const auto speaker = [&] { return *ui::AreaOf(*ui::FindShown("Dialog/Speaker")); };
    const auto isFree = [&](const char* part) {
        const Box lit = *ui::AreaOf(button->object()), area = *ui::AreaOf(*ui::FindShown(part));
        return area.min.x >= lit.max().x || area.max().x <= lit.min.x || area.min.y >= lit.max().y;
    };
    button->SetSize({84, 84});
    for (const float x : {-560.f, 560.f}) {
        button->SetPosition({x, -290});
        Show({.RectTransform = button, .DisableUIHintArrow = true});
        for (const char* name : {"Characters/Sam", "Characters/Odette"}) {
            Bus::TriggerEventGeneric(EventName::OpenDialogUI,
                                     {EventArgSpec(Dialog{.CharacterName = name, .LocaKey = "Look!"})});
            game.Run(0.5);
            Picture("speaks-" + std::string(x < 0 ? "left" : "right"));
            SCOPED_TRACE(testing::Message() << name << ", light at " << x);
            EXPECT_EQ(speaker().center().x < 640, x > 0);
            EXPECT_TRUE(isFree("Dialog/Ground"));
            EXPECT_TRUE(isFree("Dialog/Next"));
            EXPECT_FALSE(ui::FindShown("Dialog/Dark")) << "the lesson has darkened the farm";
        }
    }
    Bus::TriggerEventGeneric(EventName::SetTutorialUIHint, {EventArg{}});
    game.Run(0.5);
    EXPECT_TRUE(ui::FindShown("Dialog/Dark"));
    EXPECT_GT(speaker().center().x, 640) << "Sam stands left, all others right";

    Bus::TriggerEvent(EventName::ScreenCancel);
    game.Run(0.5);
    button->SetPosition({-560, -290});
    Bus::TriggerEventGeneric(EventName::OpenDialogUI,
                             {EventArgSpec(Dialog{.CharacterName = "Characters/Sam", .LocaKey = "Look!"})});
    game.Frame();
    Show({.RectTransform = button, .DisableUIHintArrow = true}, 0.15);
    EXPECT_GT(speaker().center().x, 640) << "the light falls while he comes up: he does so where he will stand";
}

}  // namespace tundrel
