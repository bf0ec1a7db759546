#include <gtest/gtest.h>

#include <set>

#include "engine/ui/button.h"
#include "engine/ui/controls.h"
#include "engine/ui/list.h"
#include "engine/ui/text.h"
#include "stage.h"

using namespace engine;

namespace {

constexpr auto Scroll = R"(
<object name='View'><Rect size='300,200'/><Image/><Mask/><ScrollView/>
  <object name='Content'><Rect anchor='0,1,1,1' pivot='0.5,1' size='0,10'/><Column fit='true' stretch='true'/>
    <object name='A'><Rect size='300,150'/><Image/><Button/></object>
    <object name='B'><Rect size='300,150'/><Image/><Button/></object>
    <object name='C'><Rect size='300,150'/><Image/><Button/></object></object></object>)";

TEST(ScrollView, PlaceIsRightAfterRefillingInOneCall) {
    Stage stage(Scroll);
    auto& view = stage.Get<ScrollView>("View");
    EXPECT_EQ(view.Place(), Vec2(0, 1));
    view.SetPlace({0, 0});
    EXPECT_EQ(stage.Get<Rect>("C").ScreenCenter().y, 360 - 100 + 75);
    stage.Find("A").Copy(&stage.Find("Content")).SetName("D");
    view.SetPlace({0, 0});
    EXPECT_EQ(stage.Get<Rect>("D").ScreenCenter().y, 360 - 100 + 75);
    view.Reveal(stage.Get<Rect>("B"));
    EXPECT_EQ(stage.Get<Rect>("B").ScreenCenter().y, 360 + 100 - 75);
    view.SetPlace({0, std::nanf("")});  // the third of one row, say
    EXPECT_EQ(stage.Get<Rect>("B").ScreenCenter().y, 360 + 100 - 75);
    for (const char* name : {"A", "B", "C"}) stage.Find(name).Destroy();
    view.SetPlace({0, 0});  // all fits in: it hangs from the upper end
    EXPECT_EQ(stage.Get<Rect>("D").ScreenCenter().y, 360 + 100 - 75);
    EXPECT_EQ(view.Place(), Vec2(0, 1));
}

TEST(ScrollView, AShorterListIsSeenAtOnce) {
    Stage stage(Scroll);
    auto& view = stage.Get<ScrollView>("View");
    view.SetPlace({0, 0});
    stage.Frame();
    for (const char* name : {"A", "B"}) stage.Find(name).SetActive(false);
    stage.Frame();
    EXPECT_EQ(stage.Get<Rect>("C").ScreenCenter().y, 360 + 100 - 75);
}

/// The wheel also counts as a pinch: there it belongs to whoever lies under the pointer.
TEST(ScrollView, TheWheelOverItBringsNothingNearerBehindIt) {
    Stage stage(Scroll);
    const auto turn = [&](Vec2 at) {
        input::MouseHover(at);
        input::TurnWheel(-1);
        stage.Frame();
        return input::Pinch();
    };
    EXPECT_EQ(turn({640, 360}), 0);
    EXPECT_NE(stage.Get<ScrollView>("View").Place(), Vec2(0, 1));
    EXPECT_LT(turn({100, 100}), 0);
}

TEST(ScrollView, ADragTakesThePressFromItsRow) {
    Stage stage(Scroll);
    auto& view = stage.Get<ScrollView>("View");
    int clicks = 0;
    stage.Get<Button>("A").OnClick.Add([&] { ++clicks; });
    const Vec2 at(640, 400);
    stage.Down(at);
    EXPECT_TRUE(stage.Get<Button>("A").IsPressed());
    for (int i = 1; i <= 5; ++i) stage.Move(at + Vec2(0, 20 * i));
    EXPECT_FALSE(stage.Get<Button>("A").IsPressed());
    const float dragged = view.Place().y;
    EXPECT_NEAR(dragged, 1 - 100.0f / 250, 1e-4);
    stage.Up(at + Vec2(0, 100));
    EXPECT_EQ(clicks, 0);
    stage.Frames(10);
    EXPECT_LT(view.Place().y, dragged) << "it glides on";
    stage.Frames(300);
    EXPECT_NEAR(view.Place().y, 0, 1e-5) << "and stands at its end";
    view.SetAxes(false, false);
    stage.Down(at);
    stage.Move(at - Vec2(0, 90));
    EXPECT_NEAR(view.Place().y, 0, 1e-5) << "locked";
}

TEST(ScrollView, AShelfInAListLeavesItTheOtherDirection) {
    Stage stage(R"(<object name='List'><Rect size='300,200'/><Image/><ScrollView/>
        <object name='Content'><Rect anchor='0,1,1,1' pivot='0.5,1' size='0,600'/>
            <object name='Shelf'><Rect anchor='0.5,1' pivot='0.5,1' size='300,200'/><Image/><ScrollView horizontal='true' vertical='false'/>
                <object name='Content'><Rect anchor='0,0,0,1' pivot='0,0.5' size='900,0'/></object></object></object></object>)");
    const auto drag = [&](Vec2 way) {
        stage.Down({640, 360});
        stage.Move(Vec2(640, 360) + way);
        stage.Up(Vec2(640, 360) + way);
        stage.Get<ScrollView>("List").StopGliding();
        stage.Get<ScrollView>("Shelf").StopGliding();
    };
    drag({-60, 10});
    EXPECT_EQ(stage.Get<ScrollView>("List").Place().y, 1);
    const float along = stage.Get<ScrollView>("Shelf").Place().x;
    EXPECT_GT(along, 0.09f);
    drag({10, 40});
    EXPECT_LT(stage.Get<ScrollView>("List").Place().y, 0.91f);
    EXPECT_EQ(stage.Get<ScrollView>("Shelf").Place().x, along);
}

TEST(ScrollView, AFingerStopsWhatGlidesAndPressesNothing) {
    Stage stage(R"(<object name='List'><Rect size='300,200'/><Image/><ScrollView/>
        <object name='Content'><Rect anchor='0,1,1,1' pivot='0.5,1' size='0,9000'/>
            <object name='Shelf'><Rect margins='0'/><Image/><ScrollView horizontal='true' vertical='false'/>
                <object name='Content'><Rect anchor='0,0,0,1' pivot='0,0.5' size='900,0'/>
                    <object name='Buy'><Rect margins='0'/><Image/><Button/></object>
                    <object name='Info'><Rect anchor='0,1' position='30,-350' size='40,60'/><Image/><Button/></object>
                </object></object></object></object>)");
    int bought = 0;
    stage.Get<Button>("Buy").OnClick.Add([&] { ++bought; });
    auto& list = stage.Get<ScrollView>("List");
    stage.Down({640, 300});
    for (int i = 1; i <= 4; ++i) stage.Move({640, 300 + 30 * i});
    stage.Up({640, 420});
    stage.Frames(5);
    const float gliding = list.Place().y;
    EXPECT_EQ(ui::WhyNotPressable(stage.Find("Info")), "still glides along with its list");
    stage.Down({640, 360});
    EXPECT_EQ(list.Place().y, gliding) << "the shelf under the finger is no reason to run on";
    stage.Frames(5);
    stage.Up({640, 360});
    EXPECT_EQ(list.Place().y, gliding);
    EXPECT_EQ(bought, 0);
    stage.Tap(Vec2(640, 360));
    EXPECT_EQ(bought, 1);
}

TEST(ScrollView, ASliderInAListLeavesItTheOtherDirection) {
    Stage stage(R"(<object name='List'><Rect size='300,200'/><Image/><ScrollView/>
        <object name='Content'><Rect anchor='0,1,1,1' pivot='0.5,1' size='0,600'/>
            <object name='Music'><Rect anchor='0.5,1' pivot='0.5,1' size='300,200'/><Image/><Slider/></object></object></object>)");
    stage.Down({640, 360});
    stage.Move({645, 420});
    stage.Up({645, 420});
    EXPECT_LT(stage.Get<ScrollView>("List").Place().y, 1);
    EXPECT_EQ(stage.Get<Slider>("Music").Value(), 0.5f);
}

TEST(ScrollView, SpringsBackWhenTheSystemTakesTheFinger) {
    Stage stage(Scroll);
    auto& view = stage.Get<ScrollView>("View");
    stage.Down({640, 400});
    stage.Move({640, 200});
    EXPECT_GT(view.Place().y, 1);
    input::TouchCancel(0);
    stage.Frames(120);
    EXPECT_FALSE(view.IsDragged());
    EXPECT_EQ(view.Place().y, 1);
}

TEST(Mask, WhatIsScrolledAwayTakesNoPresses) {
    Stage stage(Scroll);
    EXPECT_EQ(ui::TopmostAt({640, 400}), &stage.Find("A"));
    EXPECT_EQ(ui::TopmostAt({640, 250}), nullptr) << "B goes on below the window";
    stage.canvas.Add<Image>();
    EXPECT_EQ(ui::WhyNotPressable(stage.Find("C")), "lies outside of Canvas/View");
}

constexpr auto List = R"(
<object name='View'><Rect size='300,200'/><Image/><Mask/><ScrollView/><RecyclingList spacing='0'/>
  <object name='Content'><Rect anchor='0,1,1,1' pivot='0.5,1' size='0,10'/>
    <object name='Small' active='false'><Rect anchor='0,1,1,1' size='0,40'/><Text/></object>
    <object name='Large' active='false'><Rect anchor='0,1,1,1' size='0,90'/><Text/></object></object></object>)";

struct Rows {
    explicit Rows(int count)
        : stage(List), list(stage.Get<RecyclingList>("View")), view(stage.Get<ScrollView>("View")) {
        list.Fill(count, [this](RecyclingList& from, int index) -> Ref<Object> {
            ++filled;
            if (index == leftOut) return nullptr;
            const auto row = from.NewRow(index % 10 == 3 ? "Large" : "Small");
            row->Get<Text>()->SetText(std::to_string(index));
            made.insert(row->InstanceId());
            return row;
        });
    }
    /// The numbers in the window from top to bottom, and whether the rows touch each other.
    std::string Seen() const {
        std::string seen;
        float end = 0;
        for (int i = 0; i < list.Count(); ++i) {
            const auto row = list.RowAt(i);
            if (!row || !row->IsActive()) continue;
            const auto corners = row->Get<Rect>()->WorldCorners();
            if (corners[0].y >= 460 || corners[1].y <= 260) continue;
            if (!seen.empty() && std::abs(corners[1].y - end) > 0.01f) seen += "(gap) ";
            end = corners[0].y;
            seen += row->Get<Text>()->GetText() + " ";
        }
        return seen;
    }

    Stage stage;
    RecyclingList& list;
    ScrollView& view;
    int filled = 0;
    int leftOut = -1;
    std::set<int> made;
};

TEST(RecyclingList, HasObjectsOnlyForRowsInSight) {
    Rows rows(1000);
    EXPECT_EQ(rows.Seen(), "0 1 2 3 ");
    for (int i = 0; i < 400; ++i) {
        rows.view.SetPlace({0, 1 - float(i) / 399});
        rows.stage.Frame();
        EXPECT_EQ(rows.Seen().find("gap"), std::string::npos) << i;
    }
    EXPECT_EQ(rows.Seen(), "995 996 997 998 999 ");
    EXPECT_LT(rows.made.size(), 14u);
    const int filled = rows.filled;
    rows.stage.Frames(10);
    EXPECT_EQ(rows.filled, filled) << "a standing list asks for nothing";
}

TEST(RecyclingList, FillsItsWindowFromTheFirstPictureOn) {
    Stage stage(R"(<object name='Board' active='false'><Rect size='300,400'/><Column stretch='true'/>
        <object name='View'><Rect size='300,100'/><LayoutItem weight='1'/><Mask/><ScrollView/><RecyclingList spacing='0'/>
            <object name='Content'><Rect anchor='0,1,1,1' pivot='0.5,1'/>
                <object name='Row' active='false'><Rect size='300,50'/></object></object></object></object>)");
    auto& list = stage.Get<RecyclingList>("View");
    list.Fill(1000, [](RecyclingList& rows, int) { return rows.NewRow("Row"); });
    stage.Find("Board").SetActive(true);
    stage.Frame();
    EXPECT_TRUE(list.RowAt(7));
    EXPECT_FALSE(list.RowAt(9));
}

TEST(RecyclingList, ShrinksWhileItIsScrolled) {
    Rows rows(1000);
    rows.stage.Down({640, 300});
    for (int i = 1; i <= 10; ++i) rows.stage.Move({640, 300 + 15 * i});
    rows.list.SetCount(2);
    EXPECT_EQ(rows.list.RowAt(2), nullptr);
    rows.stage.Up({640, 450});
    rows.stage.Frames(200);
    EXPECT_EQ(rows.Seen(), "0 1 ");
    rows.list.SetCount(0);
    rows.stage.Frames(2);
    EXPECT_EQ(rows.Seen(), "");
    rows.list.SetCount(3);
    EXPECT_EQ(rows.Seen(), "0 1 2 ");
}

TEST(RecyclingList, IsFilledBeforeItWasEverShown) {
    Stage stage("<object name='Panel' active='false'><Rect margins='0'/>" + std::string(List) + "</object>");
    auto& list = stage.Get<RecyclingList>("View");
    list.Fill(1000, [](RecyclingList& from, int) { return from.NewRow("Small"); });
    EXPECT_EQ(list.RowAt(0)->Get<Rect>()->ScreenCenter().y, 460 - 20);
    list.MoveTo(100);
    stage.Find("Panel").SetActive(true);
    stage.Frames(3);
    EXPECT_EQ(list.RowAt(100)->Get<Rect>()->ScreenCenter().y, 460 - 20);
}

TEST(RecyclingList, ABrokenRowIsLeftOut) {
    Stage stage(List);
    auto& list = stage.Get<RecyclingList>("View");
    list.Fill(3, [](RecyclingList& from, int index) -> Ref<Object> {
        if (index == 0) throw std::runtime_error("lost");
        return index == 1 ? Ref(&Object::Make("no element", &from.object())) : from.NewRow("Small");
    });
    EXPECT_FALSE(list.RowAt(0));
    EXPECT_FALSE(list.RowAt(1));
    ASSERT_TRUE(list.RowAt(2));
    list.SetCount(0);
    EXPECT_FALSE(list.RowAt(2)) << "the list goes on";
}

TEST(RecyclingList, GoesToARowOfUnknownHeight) {
    const struct {
        int index;
        float offset;
        const char* seen;
    } cases[] = {{0, 10, "0 1 2 3 "},
                 {50, 0, "50 51 52 53 "},
                 {50, 100, "47 48 49 50 51 52 "},
                 {999, 0, "995 996 997 998 999 "},
                 {-4, 0, "0 1 2 3 "}};
    for (const auto& c : cases) {
        Rows rows(1000);
        rows.list.MoveTo(c.index, c.offset);
        EXPECT_EQ(rows.Seen(), c.seen) << c.index;
    }
    Rows rows(20);
    const int filled = rows.filled;
    rows.list.MoveTo(0);
    EXPECT_EQ(rows.filled, filled + 4) << "what is in sight is filled anew, as its data may have changed";
    rows.leftOut = 1;
    rows.list.Refresh();
    EXPECT_EQ(rows.Seen(), "0 2 3 4 ");
}

}  // namespace
