/*
 * Drives toggles, sliders, dropdowns and text fields as a finger and a keyboard would, and checks
 * the values and the order of calls that come out. A test builds a Stage from layout text, fetches
 * components by object name and usually hooks handlers that write into a local string, counter or
 * vector. Touches go through the stage, keys and letters through input::PressKey and
 * input::TypeText, followed by a frame before the field is checked. Positions are pixels on a 1280
 * by 720 screen with y growing upwards, and many expected numbers follow from the sizes in the
 * layouts.
 */
#include "engine/ui/controls.h"

#include <gtest/gtest.h>

#include "engine/scene/type.h"
#include "engine/ui/scroll_view.h"
#include "engine/ui/text_input.h"
#include "stage.h"

using namespace engine;

namespace {

// Both handlers write into one string, so the order of the calls is checked as well: the toggle
// that was on reports off before the other reports on. This holds for a tap and for SetOn alike.
TEST(Toggle, OneOfAGroupIsOn) {
    Stage stage(R"(<object name='Tabs'><Rect/><Row/>
        <object name='Herd'><Rect size='90,40'/><Image/><Toggle grouped='true' on='true'/></object>
        <object name='Wool'><Rect size='90,40'/><Image/><Toggle grouped='true' onMark='Mark'/>
            <object name='Mark'><Rect/></object></object></object>)");
    auto &herd = stage.Get<Toggle>("Herd"), &wool = stage.Get<Toggle>("Wool");
    std::string changes;
    herd.OnChange.Add([&](bool on) { changes += on ? "herd on " : "herd off "; });
    wool.OnChange.Add([&](bool on) { changes += on ? "wool on " : "wool off "; });
    EXPECT_FALSE(stage.Find("Mark").IsActive());
    stage.Tap("Herd");  // it is on already
    EXPECT_EQ(changes, "");
    stage.Tap("Wool");
    EXPECT_EQ(changes, "herd off wool on ");
    EXPECT_TRUE(stage.Find("Mark").IsActive());
    wool.SetOn(true);
    EXPECT_EQ(changes, "herd off wool on ") << "no change, no call";
    herd.SetOn(true);
    EXPECT_EQ(changes, "herd off wool on wool off herd on ");
}

// The bar is 220 wide and the handle 20, which leaves 200 pixels of travel for the values 0 to 10,
// so one step is 20 pixels.
TEST(Slider, FollowsTheFingerAndNotifiesOfChangesOnly) {
    Stage stage(R"(<object name='Volume'><Rect size='220,20'/><Image/><Slider min='0' max='10' whole='true'/>
        <object name='Handle'><Rect size='20,20'/></object></object>)");
    auto& slider = stage.Get<Slider>("Volume");
    std::vector<float> values;
    slider.OnChange.Add([&](float value) { values.push_back(value); });
    const Vec2 middle = stage.Get<Rect>("Volume").ScreenCenter();
    stage.Down(middle);
    // 61 / 20 = 3.05 steps right of the 5 in the middle is 8.05, rounded to 8 because the slider
    // is whole.
    stage.Move(middle + Vec2(61, 0));
    stage.Move(middle + Vec2(900, 0));
    // The release counts as a position too and brings the value back to 5. The two SetValue(5)
    // calls therefore add nothing to the list, while -3 is clamped to 0 and adds the last entry.
    stage.Up(middle);
    slider.SetValue(5);
    slider.SetValue(5);
    slider.SetValue(-3);
    EXPECT_EQ(values, (std::vector<float>{5, 8, 10, 5, 0}));
    // At 0 the handle's middle is half the travel, 100 pixels, left of the bar's middle, so the
    // handle ends flush with the bar.
    EXPECT_EQ(stage.Get<Rect>("Handle").ScreenCenter().x, middle.x - 100);
}

// Option is an inactive template that stays the first child of List. Opening puts one row per
// option after it, and the rows are gone again a frame after closing, which leaves a child count
// of 1.
TEST(Dropdown, ItsValueIsThePositionInTheList) {
    Stage stage(R"(<object name='Language'><Rect size='200,40'/><Image/><Dropdown options='English;German;Polish'/>
        <object name='Label'><Rect/><Text/></object>
        <object name='List' active='false'><Rect anchor='0.5,0' pivot='0.5,1' size='200,0'/><Column fit='true'/>
            <object name='Option' active='false'><Rect size='200,30'/><Image/><Button/>
                <object name='Words'><Rect/><Text/></object><object name='Mark'><Rect/></object></object></object></object>)");
    auto& dropdown = stage.Get<Dropdown>("Language");
    std::vector<int> values;
    dropdown.OnChange.Add([&](int value) { values.push_back(value); });
    EXPECT_EQ(stage.Get<Text>("Label").GetText(), "English");
    stage.Tap("Language");
    ASSERT_TRUE(dropdown.IsOpen());
    std::string marks;
    for (const Object* row : stage.Find("List").Children()) marks += row->Find("Mark")->IsActive() ? "x" : ".";
    EXPECT_EQ(marks, ".x..") << "the template, and the chosen one of three";
    // From the middle of the button it is 20 down to its lower edge, where the list begins, then
    // two rows of 30 and half a row of 15. That hits the third row, position 2.
    stage.Tap(stage.Get<Rect>("Language").ScreenCenter() - Vec2(0, 20 + 2 * 30 + 15));
    EXPECT_FALSE(dropdown.IsOpen());
    EXPECT_EQ(stage.Get<Text>("Label").GetText(), "Polish");
    dropdown.SetValue(2);
    EXPECT_EQ(values, std::vector{2});
    stage.Tap("Language");
    stage.Tap(Vec2(5, 5));  // a press elsewhere
    EXPECT_FALSE(dropdown.IsOpen());
    stage.Frame();
    EXPECT_EQ(stage.Find("List").ChildCount(), 1);
}

// The button is 40 high and the list keeps 4 pixels away from it. At y 100 its lower edge is at
// 440, so a list of 90 spans 346 to 436. At y -300 just 36 pixels are left below, so the list
// starts above at 80 + 4 = 84. Forty rows need 1200 pixels: the side above is the larger one, and
// from 284 the list gets 432, ending 4 short of the screen's top.
TEST(Dropdown, ALongListStaysOnTheScreenAndScrolls) {
    const struct {
        const char* place;
        int options;
        Box list;  // in pixels
    } cases[] = {
        {"0,100", 3, {{540, 346}, {200, 90}}},     // below
        {"0,-300", 3, {{540, 84}, {200, 90}}},     // too little room below
        {"0,-100", 40, {{540, 284}, {200, 432}}},  // neither is enough
    };
    for (const auto& c : cases) {
        Stage stage("<object name='Ability'><Rect size='200,40' position='" + std::string(c.place) +
                    R"('/><Image/><Dropdown/>
            <object name='List' active='false'><Rect anchor='0,0,1,0' pivot='0.5,1' size='0,9' position='0,-4'/>
            <Canvas order='5'/><Image/><object name='Window'><Rect margins='0'/><Mask/><ScrollView/>
            <object name='Content'><Rect anchor='0,1,1,1' pivot='0.5,1' size='0,9'/><Column fit='true' stretch='true'/>
            <object name='Option' active='false'><Rect size='9,30'/><Image/><Button/></object></object></object></object></object>)");
        auto& dropdown = stage.Get<Dropdown>("Ability");
        dropdown.SetOptions(std::vector<std::string>(std::size_t(c.options), "Calm"));
        dropdown.SetValue(c.options - 1);
        stage.Tap("Ability");
        const Rect& list = stage.Get<Rect>("List");
        EXPECT_EQ(list.ToScreen(list.Local().min), c.list.min) << c.place;
        EXPECT_EQ(list.Local().size, c.list.size) << c.place;
        dropdown.Close();
        dropdown.SetValue(0);
        dropdown.Open();
        // With value 0 the list opens at its top, so this tap meets the lowest visible row. For
        // 432 pixels that is 14.4 - 0.01, cut to 14. For 90 it is 3 - 0.01, cut to 2, where a
        // plain division would give 3, one past the last row.
        stage.Tap(c.list.min + Vec2(100, 2));
        EXPECT_EQ(dropdown.Value(), int(c.list.size.y / 30 - 0.01f)) << "the lowest one in sight";
        dropdown.Open();
        dropdown.SetValue(c.options - 1);
        dropdown.Close();
        dropdown.Open();
        // Place().y is 0 at the lower end of the content. Three rows fit without scrolling, and
        // the place then reads 1.
        EXPECT_EQ(stage.Get<ScrollView>("Window").Place().y, c.options > 3 ? 0 : 1) << "the chosen one is in sight";
    }
}

constexpr auto NameField = R"(<object name='Panel'><Rect size='600,400'/>
    <object name='Name'><Rect size='300,40'/><Image/><TextInput maxLetters='6'/>
        <object name='Label'><Rect size='280,40'/><Text wrap='false' alignX='Left'/></object></object></object>)";

// The limit of six and the erasing keys work on whole letters, whatever their length in UTF-8: one
// Backspace removes all four bytes of the llama. A lead byte without its continuation, a newline,
// a DEL and a stray 0xFF are dropped, and the letters around them stay. In "añb" Left and
// Backspace take the ñ, the first Delete takes the b, and the second finds nothing.
TEST(TextInput, CountsLettersNotBytes) {
    const struct {
        const char* what;
        std::vector<std::string> keys;  // one frame each; names of keys stand in <>
        const char* text;
    } cases[] = {
        {"plain", {"Red", "Barn"}, "RedBar"},
        {"letters of two and four bytes", {"Ёж", "🦙", "<Backspace>", "ü"}, "Ёжü"},
        {"longer than allowed in one go", {"Пластилин"}, "Пласти"},
        {"half a letter and control characters", {std::string("a\xD0") + "b\n\x7F\xFF", "c"}, "abc"},
        {"erases in the middle", {"añb", "<Left>", "<Backspace>", "<Delete>", "<Delete>", "x"}, "ax"},
        {"nothing left to erase", {"<Backspace>", "<Left>", "<Right>", "a"}, "a"},
        {"markup stays as it was typed", {"<b>"}, "<b>"},
    };
    for (const auto& c : cases) {
        Stage stage(NameField);
        stage.Tap("Name");
        for (const auto& key : c.keys) {
            // The length test lets "<b>", three characters long, through as typed text, while the
            // names of keys in the table are longer.
            if (key.size() > 3 && key.front() == '<')
                input::PressKey(key.substr(1, key.size() - 2));
            else
                input::TypeText(key);
            stage.Frame();
        }
        EXPECT_EQ(stage.Get<TextInput>("Name").GetText(), c.text) << c.what;
    }
}

// OnEnd shows a panel over the whole screen in the middle of the tap that ends the writing. That
// tap must reach neither the new panel nor the shade below, and both count into the same number.
// The next tap meets the panel as usual.
TEST(TextInput, AWordAboutWhatWasWrittenIsNotPressedAwayByTheTapThatEndsIt) {
    Stage stage(R"(<object name='Shade'><Rect margins='0'/><Image/></object>
        <object name='Name'><Rect size='300,40'/><Image/><TextInput/></object>
        <object name='TooShort' active='false'><Rect margins='0'/><Image/></object>)");
    int pressed = 0;
    for (const char* name : {"Shade", "TooShort"})
        stage.Find(name).Add<PointerEvents>().On(PointerEvent::Kind::Down, [&](auto&) { ++pressed; });
    stage.Get<TextInput>("Name").OnEnd.Add([&](const std::string& name) {
        if (name.size() < 3) stage.Find("TooShort").SetActive(true);
    });
    stage.Tap("Name");
    stage.Tap(Vec2(50, 50));
    EXPECT_EQ(pressed, 0);
    stage.Tap(Vec2(50, 50));
    EXPECT_EQ(pressed, 1);

    stage.Find("TooShort").SetActive(false);
    stage.Tap("Name");
    input::TypeText("Red Barn");
    stage.Frame();
    stage.Tap(Vec2(50, 50));
    EXPECT_EQ(pressed, 2) << "with nothing to say the tap is one as any other";
}

TEST(TextInput, ALongTextMovesSoThatTheCaretIsSeen) {
    Stage stage(R"(<object name='Name'><Rect size='300,40'/><Image/><TextInput/>
        <object name='Line'><Rect margins='10'/><Mask/>
            <object name='Label'><Rect margins='0'/><Text wrap='false' alignX='Left'/></object>
            <object name='Caret'><Rect size='2,20'/><Image takesPresses='false'/></object></object></object>)");
    auto& field = stage.Get<TextInput>("Name");
    const Rect &line = stage.Get<Rect>("Line"), &caret = stage.Get<Rect>("Caret");
    const float left = line.ScreenCenter().x - 140, right = left + 280, y = line.ScreenCenter().y;
    // The first tap on a resting field marks the whole text, and typing then would replace it. The
    // second tap places the caret at x.
    const auto typeAt = [&](float x, const char* text) {
        if (!field.IsWriting()) stage.Tap(Vec2(x, y));  // which marks it all
        stage.Tap(Vec2(x, y));
        input::TypeText(text);
        stage.Frame();
    };
    field.SetText("The farm behind the seven hills, where the wool grows on its own");
    typeAt(left + 1, "1 ");
    EXPECT_TRUE(field.GetText().starts_with("1 The")) << "the beginning was seen, and the finger met it";
    input::PressKey("End");
    stage.Frames(2);
    EXPECT_NEAR(caret.ScreenCenter().x, right, 1);
    typeAt(right - 1, "!");
    EXPECT_TRUE(field.GetText().ends_with("own!"));
    EXPECT_NEAR(caret.ScreenCenter().x, right, 1);

    stage.Down(Vec2(right - 40, y));  // back to the beginning with a finger
    // The finger stays just left of the line, and x changes by one pixel each time, so every step
    // is a real movement. The text has to scroll back to its beginning under it.
    for (int i = 0; i < 200; ++i) stage.Move(Vec2(left - 5 - float(i % 2), y));
    stage.Up(Vec2(left - 5, y));
    EXPECT_NEAR(caret.ScreenCenter().x, left, 1);
    // The "1" is still there after this, so the drag has moved the caret and marked nothing that
    // typing would replace.
    input::TypeText("No. ");
    stage.Frame();
    EXPECT_TRUE(field.GetText().starts_with("No. 1"));

    input::PressKey("End");
    stage.Frame();
    // Return ends the writing while the end of the text is in view. The next typeAt touches the
    // left edge and has to find the first letter there, not one from the middle.
    input::PressKey("Return");
    stage.Frame();
    typeAt(left + 1, "~");
    EXPECT_TRUE(field.GetText().starts_with("~No. 1")) << "it shows its beginning again";
    for (int i = 0; i < 5; ++i) {
        input::TypeText("~");
        stage.Frame(0.25);
        EXPECT_TRUE(caret.object().IsActive()) << "it blinks only while the hand rests";
    }
}

// The name is too wide for the 280 pixels of the line at size 30. At rest the label is shrunk
// until it fits. While somebody writes it has its full size again and runs over the edge.
TEST(TextInput, ShowsALongNameInSmallerLettersUntilSomebodyWrites) {
    Stage stage(R"(<object name='Name'><Rect size='300,60'/><Image/><TextInput/>
        <object name='Line'><Rect margins='10'/><Mask/>
            <object name='Label'><Rect margins='0'/><Text fontSize='30' wrap='false'/></object></object></object>)");
    auto& field = stage.Get<TextInput>("Name");
    auto& label = stage.Get<Text>("Label");
    field.SetText("Pufferina the Magnificent");
    EXPECT_TRUE(label.Fits());
    field.Begin();
    EXPECT_FALSE(label.Fits());
    field.End();
    EXPECT_TRUE(label.Fits());
}

// The handler sets the text again from within OnChange, and the caret must stay behind what was
// just typed. From "7" with the caret in front: "1" gives "17", "a2" gives "1a27" and is corrected
// to "127", "3b" gives "1237". A caret that jumped to the end would put the later digits after the
// 7.
TEST(TextInput, WhoCorrectsItLeavesTheCaretWhereItIsWritten) {
    Stage stage(NameField);
    auto& field = stage.Get<TextInput>("Name");
    field.SetText("7");
    field.OnChange.Add([&field](std::string text) {
        std::erase_if(text, [](char c) { return c < '0' || c > '9'; });
        field.SetText(text);
    });
    stage.Tap("Name");
    input::PressKey("Home");
    stage.Frame();
    for (const char* typed : {"1", "a2", "3b"}) {
        input::TypeText(typed);
        stage.Frame();
    }
    EXPECT_EQ(field.GetText(), "1237");
}

TEST(TextInput, TheFirstTapMarksAProposedName) {
    const struct {
        const char* what;
        int taps;
        std::vector<std::string> keys;  // all in one frame
        const char* text;
    } cases[] = {
        {"it is typed over", 1, {"Momo"}, "Momo"},
        {"a second tap places the caret", 2, {"!"}, "Bun!ny"},
        {"erased at once", 1, {"<Backspace>"}, ""},
        {"an arrow keeps it", 1, {"<End>", "s"}, "Bunnys"},
        {"a slow frame counts every key", 1, {"<End>", "<Backspace>", "<Backspace>", "<Backspace>", "s", "h"}, "Bush"},
        {"letters before the last key", 1, {"Mo", "mo", "<Return>"}, "Momo"},
        {"no blanks round it", 1, {" Momo  ", "<Return>"}, "Momo"},
        {"Escape keeps the old one", 1, {"Momo", "<Escape>"}, "Bunny"},
    };
    for (const auto& c : cases) {
        // Declared before the stage, so it outlives the handler that writes to it.
        std::string last = "not ended";
        Stage stage(NameField);
        auto& field = stage.Get<TextInput>("Name");
        field.OnEnd.Add([&](const std::string& text) { last = text; });
        field.SetText("Bunny");
        const Rect& label = stage.Get<Rect>("Label");
        // The gap after the third letter, between the two n of "Bunny". With one tap the position
        // doesn't matter, since the whole name is marked.
        const Vec2 gap = label.ToScreen(stage.Get<Text>("Label").Caret(3));
        for (int i = 0; i < c.taps; ++i) stage.Tap(gap + Vec2(0, 5));
        for (const auto& key : c.keys)
            key.front() == '<' ? input::PressKey(key.substr(1, key.size() - 2)) : input::TypeText(key);
        stage.Frame();
        EXPECT_EQ(field.GetText(), c.text) << c.what;
        // Return and Escape end the writing and call OnEnd with the text that stands then, which
        // after Escape is the old one.
        const bool ends = c.keys.back() == "<Return>" || c.keys.back() == "<Escape>";
        EXPECT_EQ(last, ends ? c.text : "not ended") << c.what;
    }
}

// Copy takes the marked "12". Tab skips Fixed, which is switched off, and two pastes make "1212"
// in Health. Cut with nothing marked takes the whole text and leaves the field empty. Tab goes
// round to Level, where End and Paste give "12" + "1212". Level has ended once, at the first Tab,
// and is being written in at the end.
TEST(TextInput, MakersUseTheKeyboard) {
    int ends = 0;
    Stage stage(R"(<object name='Form'><Rect size='600,400'/>
        <object name='Level'><Rect size='300,40' position='0,90'/><Image/><TextInput/></object>
        <object name='Fixed'><Rect size='300,40'/><Image/><TextInput interactable='false'/></object>
        <object name='Health'><Rect size='300,40' position='0,-90'/><Image/><TextInput/></object></object>)");
    auto &level = stage.Get<TextInput>("Level"), &health = stage.Get<TextInput>("Health");
    level.OnEnd.Add([&](const std::string&) { ++ends; });
    level.SetText("12");
    stage.Tap("Level");
    for (const char* key : {"Copy", "Tab", "Paste", "Paste", "Cut", "Tab", "End", "Paste"}) {
        input::PressKey(key);
        stage.Frame();
        if (key == std::string("Tab")) EXPECT_NE(level.IsWriting(), health.IsWriting());
    }
    EXPECT_EQ(level.GetText(), "121212");
    EXPECT_EQ(health.GetText(), "");
    EXPECT_EQ(ends, 1);
    EXPECT_TRUE(input::WantsText());
}

/// Writes down when it is hidden, and what the field says then.
class NamePanel : public Component {
public:
    // Has to be set before the object is hidden, because Hidden writes through it.
    std::string* diary = nullptr;

private:
    void Hidden() override { *diary += "hidden "; }
};

// Hiding the panel ends the writing first, so whoever listens to OnEnd still finds the panel as it
// was. SetText calls neither OnBegin nor OnEnd, and OldText keeps what stood there before the
// writing began.
TEST(TextInput, EndsBeforeItsPanelIsHidden) {
    std::string diary;
    Stage stage(NameField);
    stage.Find("Panel").Add<NamePanel>().diary = &diary;
    auto& field = stage.Get<TextInput>("Name");
    field.OnBegin.Add([&] { diary += "begin "; });
    field.OnEnd.Add([&](const std::string& text) { diary += "end:" + text + " "; });
    field.SetText("Old");
    EXPECT_EQ(diary, "");
    stage.Tap("Name");
    EXPECT_TRUE(input::WantsText());
    input::PressKey("End");
    input::TypeText("er");
    stage.Frame();
    stage.Find("Panel").SetActive(false);
    EXPECT_EQ(diary, "begin end:Older hidden ");
    EXPECT_EQ(field.OldText(), "Old");
    EXPECT_FALSE(input::WantsText());

    stage.Find("Panel").SetActive(true);
    diary.clear();
    stage.Tap("Name");
    // OnEnd comes even when nothing was changed, whether Return or a tap elsewhere ends it.
    input::PressKey("Return");
    stage.Frame();
    stage.Tap("Name");
    stage.Tap(Vec2(5, 5));
    EXPECT_EQ(diary, "begin end:Older begin end:Older ");

    diary.clear();
    stage.Tap("Name");
    field.SetInteractable(false);
    EXPECT_EQ(diary, "begin end:Older ") << "nobody writes in a field that is switched off";
}

}  // namespace
