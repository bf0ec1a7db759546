/*
 * Checks how touches travel from the screen to buttons and pointer listeners: which object gets a
 * press, when it becomes a click or a drag, and what happens when objects are hidden, covered or
 * destroyed on the way. The tests build a Stage from layout text, send fingers through it and
 * compare counters or a diary string with the expected calls. Several share the Buttons layout,
 * where A and B stand in the lower corners of a 600 by 400 panel in the middle of the screen.
 * Waiting is counted in frames, of which 60 make a second.
 */
#include "engine/ui/events.h"

#include <gtest/gtest.h>

#include "engine/audio/channel.h"
#include "engine/base/log.h"
#include "engine/scene/type.h"
#include "engine/ui/button.h"
#include "engine/ui/deliberate.h"
#include "stage.h"
#include "support/frames.h"

using namespace engine;
using Kind = PointerEvent::Kind;

namespace {

/// Two buttons side by side in a panel, the second half covered by a shade that takes presses.
constexpr auto Buttons = R"(
<object name='Panel'><Rect size='600,400'/><Image/>
  <object name='A'><Rect anchor='0,0' pivot='0,0' size='100,100'/><Image/><Button/>
    <object name='Label'><Rect margins='0'/><Text text='Build'/></object></object>
  <object name='B'><Rect anchor='1,0' pivot='1,0' size='100,100'/><Image/><Button/></object>
</object>)";

// The handler that throws stands between two others, and the one after it must still run. Add
// gives back an id for Remove. RemoveAll takes away what was added, while the wired call stays, so
// the third tap gives "wired" alone.
TEST(Button, CallsItsHandlersInOrder) {
    Stage stage(Buttons);
    auto& button = stage.Get<Button>("A");
    std::string calls;
    button.OnClick.Wire([&] { calls += "wired "; });
    button.OnClick.Add([&] { calls += "first "; });
    button.OnClick.Add([&]() -> void { throw std::runtime_error("lost"); });
    const CallId second = button.OnClick.Add([&] { calls += "second "; });
    stage.Tap("A");
    EXPECT_EQ(calls, "wired first second ");
    button.OnClick.Remove(second);
    stage.Tap("A");
    button.OnClick.RemoveAll();
    stage.Tap("A");
    EXPECT_EQ(calls, "wired first second wired first wired ");
    button.SetInteractable(false);
    stage.Tap("A");
    stage.Tap("B");
    EXPECT_EQ(calls, "wired first second wired first wired ");
}

class Shop : public Component {
public:
    void Sell() { ++sold; }
    int sold = 0;
};
// Registers the type and its method under names before any test runs, so that the layout below can
// use TestShop as an element and Sell as the target of a click.
const auto s_shop = KnownType<Shop>("TestShop").Call<&Shop::Sell>();

TEST(Button, WhatTheLayoutWiredStays) {
    Stage stage(R"(<object name='Shop'><Rect/><TestShop/>
        <object name='Sell'><Rect/><Image/><Button click='Sell'/></object></object>)");
    stage.Get<Button>("Sell").OnClick.RemoveAll();
    stage.Tap("Sell");
    // The copy must find its shop anew among its own objects. If it kept the target of the first,
    // that one would count 2 and the copy 0. It is moved by 300 so that the two don't lie on each
    // other.
    Object& other = stage.Find("Shop").Copy(&stage.canvas);
    other.Get<Rect>()->SetPosition({300, 0});
    stage.Frame();
    stage.Tap(other.Get<Rect>()->ScreenCenter());
    EXPECT_EQ(stage.Get<Shop>("Shop").sold, 1);
    EXPECT_EQ(other.Get<Shop>()->sold, 1) << "a copy calls its own shop";
}

// A click goes through the handlers that stood there when it began, even if the button and its
// memory go meanwhile; the second tap then finds no button. Removed handlers are the exception and
// are skipped at once. One added during a click waits for the next: the first tap adds "new", the
// second calls it and adds another that isn't called any more.
TEST(Button, HandlersMayTakeApartWhatTheyStandOn) {
    const struct {
        const char* what;
        std::function<void(Button&, std::string&)> first;
        const char* calls;  // of two taps
    } cases[] = {
        {"the button is destroyed in its own click", [](Button& b, std::string&) { b.object().Destroy(); },
         "first later "},
        {"at once, with its memory", [](Button& b, std::string&) { b.object().DestroyNow(); }, "first later "},
        {"all handlers are removed", [](Button& b, std::string&) { b.OnClick.RemoveAll(); }, "first "},
        {"another one is added", [](Button& b, std::string& s) { b.OnClick.Add([&s] { s += "new "; }); },
         "first later first later new "},
        {"the panel is hidden", [](Button& b, std::string&) { b.object().Parent()->SetActive(false); }, "first later "},
    };
    for (const auto& c : cases) {
        Stage stage(Buttons);
        auto& button = stage.Get<Button>("A");
        // Taken beforehand, because after the first tap the button may not exist.
        const Vec2 at = stage.Get<Rect>("A").ScreenCenter();
        std::string calls;
        button.OnClick.Add([&] {
            calls += "first ";
            c.first(button, calls);
        });
        button.OnClick.Add([&] { calls += "later "; });
        stage.Tap(at);
        stage.Tap(at);
        EXPECT_EQ(calls, c.calls) << c.what;
    }
}

/// The second half of a double tap lands on what the first one has opened.
TEST(Button, WhatCostsSomethingTakesNoHastyTap) {
    // A tap on Buy is refused when it follows another on the same button without a pause. It
    // counts at once when the last tap was on Open, 500 pixels away, and also while Cost, the
    // object named in while, is hidden. Open has no Deliberate and takes both of its quick taps.
    Stage stage(R"(
<object name='Panel'><Rect size='600,400'/><Image/>
  <object name='Buy'><Rect anchor='0,0' pivot='0,0' size='100,100'/><Image/><Button/><Deliberate while='Cost'/>
    <object name='Cost'><Rect/></object></object>
  <object name='Open'><Rect anchor='1,0' pivot='1,0' size='100,100'/><Image/><Button/></object>
</object>)");
    int bought = 0, opened = 0;
    stage.Get<Button>("Buy").OnClick.Add([&] { ++bought; });
    stage.Get<Button>("Open").OnClick.Add([&] { ++opened; });
    const auto wait = [&] {
        for (int i = 0; i < 60; ++i) stage.Frame();
    };
    wait();
    stage.Tap("Buy");
    stage.Tap("Buy");
    EXPECT_EQ(bought, 1);
    stage.Tap("Open");
    stage.Tap("Open");
    EXPECT_EQ(opened, 2) << "all else answers at once";
    stage.Tap("Buy");
    EXPECT_EQ(bought, 2) << "the finger comes from elsewhere";
    wait();
    stage.Tap("Buy");
    EXPECT_EQ(bought, 3) << "it has had time to read";
    stage.Find("Cost").SetActive(false);
    stage.Tap("Buy");
    EXPECT_EQ(bought, 4) << "it is free";
}

/// Whoever taps "Go" a second time hasn't seen yet that diamonds are asked for there now.
TEST(Button, APriceThatATapHasOpenedIsReadFirst) {
    Stage stage(R"(
<object name='Panel'><Rect size='600,400'/><Image/>
  <object name='Go'><Rect size='100,100'/><Image/><Button/></object>
  <object name='Buy' active='false'><Rect size='100,100'/><Image/><Button/><Deliberate/></object>
</object>)");
    int bought = 0;
    stage.Get<Button>("Go").OnClick.Add([&] { stage.Find("Buy").SetActive(true); });
    stage.Get<Button>("Buy").OnClick.Add([&] { ++bought; });
    // Go and Buy lie on the same spot with Buy on top, so a tap in the middle of the panel meets
    // Go until Buy is shown, and Buy from then on.
    const auto tapAfter = [&](int frames) {
        for (int i = 0; i < frames; ++i) stage.Frame();
        stage.Tap("Panel");
    };
    tapAfter(60);
    tapAfter(40);
    EXPECT_EQ(bought, 0) << "two thirds of a second after it has opened";
    tapAfter(60);
    // Thirty frames are enough here although forty were too few before: after one accepted
    // purchase the button asks for a shorter pause.
    tapAfter(30);
    EXPECT_EQ(bought, 2) << "he knows it now";
}

// The first tap on Feed follows at once on the tap that took Open away from above it, and is
// refused. After a second's pause three quick taps all count, because again='true' drops the wait
// between purchases. Without it the second would be refused.
TEST(Button, WhatIsBoughtInARowTakesOnlyTheFirstTapWithCare) {
    Stage stage(R"(
<object name='Panel'><Rect size='600,400'/><Image/>
  <object name='Feed'><Rect size='100,100'/><Image/><Button/><Deliberate again='true'/></object>
  <object name='Open'><Rect size='100,100'/><Image/><Button/></object>
</object>)");
    int fed = 0;
    stage.Get<Button>("Feed").OnClick.Add([&] { ++fed; });
    stage.Get<Button>("Open").OnClick.Add([&] { stage.Find("Open").SetActive(false); });
    stage.Tap("Open");
    stage.Tap("Feed");
    EXPECT_EQ(fed, 0) << "it lay below";
    for (int i = 0; i < 60; ++i) stage.Frame();
    for (int i = 0; i < 3; ++i) stage.Tap("Feed");
    EXPECT_EQ(fed, 3);
}

TEST(Button, WhatHasChangedByItselfIsReadFirst) {
    Stage stage(R"(
<object name='Panel'><Rect size='600,400'/><Image/>
  <object name='Buy'><Rect size='100,100'/><Image/><Button/><Deliberate/></object>
</object>)");
    int bought = 0;
    stage.Get<Button>("Buy").OnClick.Add([&] { ++bought; });
    const Vec2 at = stage.Get<Rect>("Buy").ScreenCenter();
    const auto wait = [&](int frames) {
        for (int i = 0; i < frames; ++i) stage.Frame();
    };
    stage.Down(at);
    // Rest is given the panel and reaches the button inside it. It comes between press and
    // release, so even a press that began in time no longer buys.
    Deliberate::Rest(stage.Find("Panel"));
    stage.Up(at);
    EXPECT_EQ(bought, 0) << "the finger was on its way";
    wait(50);
    stage.Tap("Buy");
    EXPECT_EQ(bought, 0);
    wait(40);
    stage.Tap("Buy");
    EXPECT_EQ(bought, 1);
}

/// Two thumbs at once, or one right after the other.
TEST(Button, TwoFingersBuyOnce) {
    // The taps are 300 pixels apart but on one button, so neither counts as coming from elsewhere.
    // Overlapping fingers buy once, and so do two quick taps in a row, which makes 2 in all.
    Stage stage(R"(
<object name='Buy'><Rect size='400,100'/><Image/><Button/><Deliberate/></object>)");
    int bought = 0;
    stage.Get<Button>("Buy").OnClick.Add([&] { ++bought; });
    const Vec2 middle = stage.Get<Rect>("Buy").ScreenCenter(), left = middle - Vec2(150, 0),
               right = middle + Vec2(150, 0);
    stage.Down(left);
    stage.Down(right, 1);
    stage.Up(left);
    stage.Up(right, 1);
    EXPECT_EQ(bought, 1);
    for (int i = 0; i < 60; ++i) stage.Frame();
    stage.Tap(left);
    stage.Tap(right);
    EXPECT_EQ(bought, 2);
}

// The handler hangs on A but belongs to B. Destroying B ends it, while A itself stays and can
// still be tapped.
TEST(Button, AHandlerEndsWithItsOwner) {
    Stage stage(Buttons);
    int calls = 0;
    stage.Get<Button>("A").OnClick.Add(stage.Get<Button>("B"), [&] { ++calls; });
    stage.Tap("A");
    stage.Find("B").Destroy();
    stage.Tap("A");
    EXPECT_EQ(calls, 1);
}

// Each case plays its touches on a fresh stage, given the middles of A and B. What counts is where
// the finger went down and where it came up, not the way between. However the press ends, A must
// not be left looking pressed.
TEST(Pressing, AClickIsPressAndReleaseOnOneElement) {
    const struct {
        const char* what;
        std::function<void(Stage&, Vec2 a, Vec2 b)> play;
        int clicks;
    } cases[] = {
        {"tap", [](Stage& s, Vec2 a, Vec2) { s.Tap(a); }, 1},
        {"slides off",
         [](Stage& s, Vec2 a, Vec2 b) {
             s.Down(a);
             s.Move(b);
             s.Up(b);
         },
         0},
        {"slides off and comes back",
         [](Stage& s, Vec2 a, Vec2 b) {
             s.Down(a);
             s.Move(b);
             s.Move(a);
             s.Up(a);
         },
         1},
        {"comes from elsewhere",
         [](Stage& s, Vec2 a, Vec2 b) {
             s.Down(b);
             s.Move(a);
             s.Up(a);
         },
         0},
        {"the system takes the finger away",
         [](Stage& s, Vec2 a, Vec2) {
             s.Down(a);
             input::TouchCancel(0);
             s.Frame();
         },
         0},
        {"switched off while pressed",
         [](Stage& s, Vec2 a, Vec2) {
             s.Down(a);
             s.Get<Button>("A").SetInteractable(false);
             s.Up(a);
         },
         0},
        {"covered while pressed",
         [](Stage& s, Vec2 a, Vec2) {
             s.Down(a);
             // B keeps its pivot at its right edge, which moves to 0.2 * 600 = 120. It then spans
             // 20 to 120 and, as the later sibling, covers the middle of A at 50.
             s.Get<Rect>("B").SetAnchor({0.2f, 0});
             s.Up(a);
         },
         0},
        {"a second finger taps another one",
         [](Stage& s, Vec2 a, Vec2 b) {
             s.Down(a);
             s.Down(b, 1);
             s.Up(b, 1);
             s.Up(a);
         },
         1},
    };
    for (const auto& c : cases) {
        Stage stage(Buttons);
        int clicks = 0;
        stage.Get<Button>("A").OnClick.Add([&] { ++clicks; });
        c.play(stage, stage.Get<Rect>("A").ScreenCenter(), stage.Get<Rect>("B").ScreenCenter());
        EXPECT_EQ(clicks, c.clicks) << c.what;
        EXPECT_FALSE(stage.Get<Button>("A").IsPressed()) << c.what;
    }
}

/// A switch on paper, a small mark on a row that can be pressed itself, and a list beside a button.
TEST(Pressing, AFingerThatMissesByLittleMeansTheClosestControl) {
    // Distances count from the edge of a control. The Switch reaches up to 168, so 189 is 21
    // pixels off and still hits, while 194 is 26 off and ends on the paper. At -258 the Switch is
    // 12 away and Near 8. The Mark wins 10 pixels beside it, although the Row lies right under the
    // finger. The list keeps its own touches, so at 205 the button 15 pixels away gets nothing.
    constexpr auto Small = R"(
<object name='Shade'><Rect margins='0'/><Image/><Button/></object>
<object name='Paper'><Rect size='900,500'/><Image/>
  <object name='Switch'><Rect size='60,36' position='-300,150'/><Image/><Button/></object>
  <object name='Near'><Rect size='60,36' position='-220,150'/><Image/><Button/></object>
  <object name='Row'><Rect size='400,94'/><Image/><Button/>
    <object name='Mark'><Rect size='30,30' position='150,0'/><Image/><Button/></object></object>
  <object name='List'><Rect size='200,100' position='300,-150'/><Image/><ScrollView/><object name='Content'><Rect/></object></object>
  <object name='Beside'><Rect size='40,40' position='170,-150'/><Image/><Button/></object>
</object>)";
    const struct {
        const char* what;
        Vec2 at;  // from the middle of the screen
        const char* pressed;
    } cases[] = {
        {"on it", {-300, 150}, "Switch"},
        {"just above", {-300, 189}, "Switch"},
        {"too far above", {-300, 194}, ""},
        {"between two, nearer to the right one", {-258, 150}, "Near"},
        {"beside the mark on a row", {125, 0}, "Mark"},
        {"on the row", {0, 0}, "Row"},
        {"on the row, near its edge", {0, 46}, "Row"},
        {"on a list beside a button", {205, -150}, ""},
        {"beside that button", {145, -150}, "Beside"},
        {"the shade around the paper", {-600, 300}, "Shade"},
    };
    for (const auto& c : cases) {
        Stage stage(Small);
        std::string pressed;
        // Every handler adds its own name, so a tap that reached two controls would show up as
        // well.
        for (const char* name : {"Shade", "Switch", "Near", "Row", "Mark", "Beside"})
            stage.Get<Button>(name).OnClick.Add([&pressed, name] { pressed += name; });
        stage.Tap(Vec2(640, 360) + c.at);
        EXPECT_EQ(pressed, c.pressed) << c.what;
    }
}

// Pressing shrinks the button for a moment, and here that happens while a tween of 0.4 seconds,
// about 24 frames, is still changing its scale. The button must not take a scale from halfway as
// its resting size, so after both taps it has to stand at exactly 1. The last press shows that it
// still gives way afterwards.
TEST(Button, TouchedWhileItGrowsOrTurnsItComesToItsFullSize) {
    const struct {
        const char* what;
        Vec3 from;
    } cases[] = {{"lands", {2, 2, 1}}, {"grows", {0.2f, 0.2f, 1}}, {"turns", {0.1f, 1, 1}}};
    for (const auto& [what, from] : cases) {
        Stage stage(Buttons);
        Object& button = stage.Find("A");
        const Vec2 at = stage.Get<Rect>("A").ScreenCenter();
        button.SetScale(from);
        Tween::Scale(button, 1, 0.4f);
        stage.Frames(10);
        stage.Tap(at);
        stage.Frames(10);
        stage.Tap(at);  // what it does may take its time, so one tries again
        stage.Frames(60);
        EXPECT_EQ(button.Scale(), Vec3(1)) << what;
        stage.Down(at);
        stage.Frames(10);
        EXPECT_LT(button.Scale().x, 1) << what << ", and gives again";
    }
}

// SetNotYet leaves the clicks coming, whereas SetInteractable(false) stops them.
TEST(Button, NotYetLooksOffButAnswers) {
    Stage stage(Buttons);
    auto& button = stage.Get<Button>("A");
    int answers = 0;
    button.OnClick.Add([&] { ++answers; });
    button.SetNotYet(true);
    stage.Tap("A");
    EXPECT_EQ(answers, 1);
    button.SetInteractable(false);
    stage.Tap("A");
    EXPECT_EQ(answers, 1);
}

TEST(Button, ItsTouchIsHeardWhereSoundsAreOn) {
    Stage stage(R"(<object name='Ears'><AudioChannel/><TouchSounds/></object>
        <object name='A'><Rect/><Image/><Button sound='close'/></object>)");
    stage.Tap("A");
    EXPECT_EQ(audio::Heard(), std::vector<std::string>{"sounds/close"});
    stage.Get<Button>("A").SetNotYet(true);
    stage.Tap("A");
    // A button that is not yet ready sounds "nope" in place of its own sound.
    EXPECT_EQ(audio::Heard().back(), "sounds/nope");
    stage.Find("Ears").SetActive(false);
    stage.Tap("A");
    EXPECT_TRUE(audio::Heard().empty());
}

// The handler plays "open" during the click. The plain "tap" of A gives way to it, but "close" on
// B was chosen for that button and is heard after "open".
TEST(Button, WhatATouchLeadsToTakesThePlaceOfItsTap) {
    Stage stage(R"(<object name='Ears'><AudioChannel/><TouchSounds/></object>
        <object name='A'><Rect/><Image/><Button sound='tap'/></object>
        <object name='B'><Rect position='200,0'/><Image/><Button sound='close'/></object>)");
    for (const char* name : {"A", "B"}) stage.Get<Button>(name).OnClick.Add([] { TouchSounds::Play("open"); });
    stage.Get<Button>("A").Click();
    EXPECT_EQ(audio::Heard(), std::vector<std::string>{"sounds/open"});
    PlayFrame();
    stage.Get<Button>("B").Click();
    EXPECT_EQ(audio::Heard(), (std::vector<std::string>{"sounds/open", "sounds/close"}));
}

/// Writes down what reaches an element.
struct Diary {
    // Hangs listeners on the object that append "name.kind" to text. They live in the added
    // component, not in the Diary, and keep a reference to text but a copy of the name.
    Diary(Object& object, std::initializer_list<Kind> kinds, std::string& text) {
        auto& events = object.Add<PointerEvents>();
        for (Kind kind : kinds)
            events.On(kind, [&text, name = object.Name()](const PointerEvent& event) {
                // Indexed by the number of the kind, so the order has to follow
                // PointerEvent::Kind.
                static const char* names[] = {"enter", "exit", "down", "up",     "click",  "ready", "begin",
                                              "drag",  "end",  "drop", "scroll", "submit", "cancel"};
                text += name + "." + names[int(event.kind)] + (event.wasCancelled ? "(cancelled) " : " ");
            });
    }
};

// A press goes to the first object on the way up that takes it, so the panel hears nothing of a
// tap on A. Entering is told to the parents as well, which is why the panel is entered even then.
TEST(Pressing, GoesUpToTheNearestThatTakesIt) {
    Stage stage(Buttons);
    std::string diary;
    Diary panel(stage.Find("Panel"), {Kind::Down, Kind::Click, Kind::Enter, Kind::Exit, Kind::Drop}, diary);
    const Vec2 a = stage.Get<Rect>("A").ScreenCenter();
    stage.Tap(a);
    EXPECT_EQ(diary, "Panel.enter ") << "the button took the press";
    stage.Frame();
    EXPECT_EQ(diary, "Panel.enter Panel.exit ") << "one frame after the release";
    diary.clear();
    // 50 pixels beyond the right edge of A, too far to be taken for a near miss, so the press is
    // the panel's own.
    stage.Tap(a + Vec2(100, 0));
    EXPECT_EQ(diary, "Panel.enter Panel.down Panel.click ");
}

// The Button and the listener sit on the same object, and neither keeps the event from the other.
// The Button came first and is called first.
TEST(Pressing, AllThatListenOnOneObjectHearIt) {
    Stage stage(Buttons);
    std::string diary;
    Diary a(stage.Find("A"), {Kind::Down, Kind::Click}, diary);
    stage.Get<Button>("A").OnClick.Add([&] { diary += "clicked "; });
    stage.Tap("A");
    EXPECT_EQ(diary, "A.down clicked A.click ");
}

TEST(Pressing, ADragTellsWhereItWasDropped) {
    const auto play = [](bool cancelled) {
        Stage stage(Buttons);
        std::string diary;
        // Up is listened for to show that it doesn't arrive: the press belongs to the button above
        // the label, while the drag is the label's.
        Diary a(stage.Find("Label"), {Kind::Up, Kind::DragReady, Kind::DragBegin, Kind::Drag, Kind::DragEnd}, diary);
        // Lets the text be hit itself. Otherwise the finger would go through it to the image of A,
        // and the drag would not start at the label.
        stage.Get<Graphic>("Label").TakesPresses = true;
        Diary b(stage.Find("Panel"), {Kind::Drop}, diary);
        // 150 pixels to the right lies the bare panel, between A and B, so the panel gets the
        // drop. It comes before the end of the drag, and a cancelled drag has no drop at all.
        const Vec2 from = stage.Get<Rect>("A").ScreenCenter(), to = from + Vec2(150, 0);
        stage.Down(from);
        stage.Move(from + Vec2(3, 0));  // within the tolerance of a tap
        stage.Move(to);
        if (cancelled)
            input::TouchCancel(0);
        else
            input::TouchUp(0, to);
        stage.Frame();
        return diary;
    };
    EXPECT_EQ(play(false), "Label.ready Label.begin Label.drag Panel.drop Label.end ");
    EXPECT_EQ(play(true), "Label.ready Label.begin Label.drag Label.end(cancelled) ");
}

// A finger that slides off a plain button and returns still clicks. Here A listens for drags, so
// the way out and back is a drag, and the release over A gives up and end without a click.
TEST(Pressing, WhatIsPulledOutAndPutBackWasNotClicked) {
    Stage stage(Buttons);
    std::string diary;
    Diary a(stage.Find("A"), {Kind::DragBegin, Kind::DragEnd, Kind::Up, Kind::Click}, diary);
    stage.Find("A").Add<PointerEvents>().On(Kind::Drag, [](auto&) {});
    const Vec2 at = stage.Get<Rect>("A").ScreenCenter();
    stage.Down(at);
    stage.Move(at + Vec2(0, 200));
    stage.Move(at);
    stage.Up(at);
    EXPECT_EQ(diary, "A.begin A.up A.end ");
}

// The finger begins outside the panel. It is told of entering and leaving, but the release over
// the panel gives neither up nor click, since the press didn't begin there.
TEST(Pressing, AFingerThatWentDownOnNothingStillEnters) {
    Stage stage(Buttons);
    std::string diary;
    Diary panel(stage.Find("Panel"), {Kind::Enter, Kind::Exit, Kind::Up, Kind::Click}, diary);
    stage.Down({10, 10});
    stage.Move({640, 360});
    EXPECT_EQ(diary, "Panel.enter ");
    stage.Move({10, 10});
    stage.Up({640, 360});
    EXPECT_EQ(diary, "Panel.enter Panel.exit ");
}

TEST(Pressing, WhoeverIsHiddenMeanwhileIsOnlyLetGo) {
    Stage stage(Buttons);
    std::string diary;
    Diary panel(stage.Find("Panel"), {Kind::Down, Kind::DragReady, Kind::Drag, Kind::DragEnd, Kind::Up, Kind::Click},
                diary);
    const Vec2 at = stage.Get<Rect>("Panel").ScreenCenter();
    stage.Down(at);
    stage.Move(at + Vec2(60, 0));
    // From here on the finger's movement is no longer passed on. The release still brings up and
    // end, so that a listener can put down what it holds, but no click.
    stage.Find("Panel").SetActive(false);
    stage.Move(at + Vec2(90, 0));
    stage.Up(at);
    EXPECT_EQ(diary, "Panel.down Panel.ready Panel.drag Panel.up Panel.end ");
}

TEST(Pressing, CountsClicksWithinAThirdOfASecond) {
    Stage stage(Buttons);
    std::vector<int> clicks;
    stage.Find("Panel").Add<PointerEvents>().On(Kind::Click,
                                                [&](const PointerEvent& event) { clicks.push_back(event.clicks); });
    const Vec2 at = stage.Get<Rect>("Panel").ScreenCenter();
    stage.Tap(at);
    stage.Tap(at);
    // Half a second, longer than the third allowed, so the count starts again at 1.
    stage.Frames(30);
    stage.Tap(at);
    EXPECT_EQ(clicks, (std::vector{1, 2, 1}));
}

// The gate is asked when a finger goes down. The one on B was down before the gate was set, so its
// release still clicks, and the next tap on B is refused.
TEST(PressGate, RefusesPressesButNeverReleases) {
    Stage stage(Buttons);
    int a = 0, b = 0;
    stage.Get<Button>("A").OnClick.Add([&] { ++a; });
    stage.Get<Button>("B").OnClick.Add([&] { ++b; });
    stage.Down(stage.Get<Rect>("B").ScreenCenter());
    ui::SetPressGate([&](Object& topmost) { return topmost.Name() == "A"; });  // a tutorial begins meanwhile
    stage.Up(stage.Get<Rect>("B").ScreenCenter());
    EXPECT_EQ(b, 1);
    stage.Tap("B");
    stage.Tap("A");
    EXPECT_EQ(a, 1);
    EXPECT_EQ(b, 1);
    EXPECT_TRUE(input::GetPointer().beganOverUi);
    EXPECT_EQ(ui::WhyNotPressable(stage.Find("B")), "may not be pressed now");

    // A gate that throws counts as one that allows the press.
    ui::SetPressGate([](Object&) -> bool { throw std::runtime_error("lost"); });
    stage.Tap("B");
    EXPECT_EQ(b, 2) << "a broken gate locks nobody out";
    ui::SetPressGate(nullptr);
    // The drag gate is separate from the press gate: the panel still hears the press, but no drag
    // begins.
    ui::SetDragGate([](Object&) { return false; });
    std::string diary;
    Diary panel(stage.Find("Panel"), {Kind::Down, Kind::Drag, Kind::DragBegin}, diary);
    const Vec2 at = stage.Get<Rect>("Panel").ScreenCenter();
    stage.Down(at);
    stage.Move(at + Vec2(60, 0));
    EXPECT_EQ(diary, "Panel.down ");
}

// ElementsAt lists from the topmost down, within the given root or everywhere for nullptr. The
// Label on A is missing because its text takes no presses, and Dialogue because it has a canvas
// but no image. The canvas with order 5 lies above the rest, until SetTakesPointer(false) removes
// all under it from the hit test.
TEST(HitTest, FindsAllElementsUnderAPoint) {
    Stage stage(std::string(Buttons) + R"(<object name='Dialogue' active='false'><Rect margins='0'/><Canvas order='5'/>
        <object name='Shade'><Rect margins='0'/><Image color='#00000080'/></object></object>)");
    const Vec2 at = stage.Get<Rect>("A").ScreenCenter();
    const auto names = [&](const Object* root) {
        std::string names;
        for (const auto& object : ui::ElementsAt(at, root)) names += object->Name() + " ";
        return names;
    };
    EXPECT_EQ(names(nullptr), "A Panel ");
    EXPECT_EQ(names(&stage.Find("Dialogue")), "");
    stage.Find("Dialogue").SetActive(true);
    EXPECT_EQ(names(&stage.Find("Dialogue")), "Shade ");
    EXPECT_EQ(names(nullptr), "Shade A Panel ");
    EXPECT_EQ(ui::WhyNotPressable(stage.Find("A")), "lies below Dialogue/Shade");
    stage.Get<Canvas>("Dialogue").SetTakesPointer(false);
    EXPECT_EQ(names(nullptr), "A Panel ");
    stage.Find("A").Destroy();  // gone for hit tests from this call on
    EXPECT_EQ(names(nullptr), "Panel ");
}

}  // namespace
