#include "engine/ui/layout.h"

#include <gtest/gtest.h>

#include "engine/render/device.h"
#include "engine/scene/type.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"
#include "stage.h"

using namespace engine;

namespace {

std::string ToText(const Box& box) {
    char text[80];
    std::snprintf(text, sizeof text, "%.0f,%.0f %.0fx%.0f", box.min.x, box.min.y, box.size.x, box.size.y);
    return text;
}

/// Where an element is on the screen, in pixels.
std::string ScreenBox(const Rect& rect) {
    const auto corners = rect.WorldCorners();
    return ToText({Vec2(corners[0]), Vec2(corners[2] - corners[0])});
}

TEST(Rect, HangsOnItsAnchors) {
    const std::pair<const char*, const char*> cases[] = {
        {"", "590,310 100x100"},
        {"anchor='1,1' pivot='1,1' position='-12,-12' size='200,60'", "1068,648 200x60"},
        {"anchor='0,0' pivot='0,0' size='10,20'", "0,0 10x20"},
        {"margins='10,20,30,40'", "10,40 1240x660"},
        {"margins='10,20,30,40' pivot='0,1'", "10,40 1240x660"},
        {"anchor='0,0,1,0' pivot='0.5,0' size='-24,60'", "12,0 1256x60"},
        {"anchor='0.5,0,1,1' size='0,0'", "640,0 640x720"},
    };
    for (const auto& [attributes, expected] : cases) {
        Stage stage("<object name='It'><Rect " + std::string(attributes) + "/></object>");
        EXPECT_EQ(ScreenBox(stage.Get<Rect>("It")), expected) << attributes;
    }
}

TEST(Rect, AUsedTemplateMayHangElsewhere) {
    const auto before = SetTemplateSource([](const std::string& name) {
        return std::string(name == "card" ? "<object><Rect margins='7'/></object>"
                                          : "<object><Rect size='9,9'/></object>");
    });
    Stage stage(R"(<use template='card' name='Same'/> <use template='card' name='Other'><Rect size='60,40'/></use>
        <use template='list' name='Filling'><Rect margins='10,20,30,40'/></use>)");
    SetTemplateSource(before);
    EXPECT_EQ(ScreenBox(stage.Get<Rect>("Filling")), "10,40 1240x660");
    EXPECT_EQ(ScreenBox(stage.Get<Rect>("Same")), "7,7 1266x706");
    EXPECT_EQ(ScreenBox(stage.Get<Rect>("Other")), "610,340 60x40");
    stage.Get<Rect>("Same").SetPivot({0, 0});
    EXPECT_EQ(ScreenBox(stage.Get<Rect>("Same")), "7,7 1266x706");
}

TEST(Rect, PanelsKeepTheirRoomOnEveryScreen) {
    const struct {
        Vec2 screen;
        const char* units;
        const char* corner;  // of an element in the upper right one, in pixels
    } cases[] = {
        {{1280, 720}, "0,0 1280x720", "1180,620 100x100"},
        {{2560, 1440}, "0,0 1280x720", "2360,1240 200x200"},
        {{1024, 768}, "0,0 1280x960", "944,688 80x80"},      // 4:3
        {{2520, 1080}, "0,0 1680x720", "2370,930 150x150"},  // 21:9
    };
    Stage stage("<object name='It'><Rect anchor='1,1' pivot='1,1'/></object>");
    for (const auto& c : cases) {
        device::Resize(int(c.screen.x), int(c.screen.y));
        stage.Frame();
        EXPECT_EQ(ToText({{0, 0}, stage.canvas.Get<Rect>()->Size()}), c.units);
        EXPECT_EQ(ScreenBox(stage.Get<Rect>("It")), c.corner);
    }
    device::Resize(1280, 720);
}

TEST(Rect, StaysOnItsAnchorsWhenItsObjectWasMovedByHand) {
    Stage stage("<object name='Panel'><Rect size='200,200'/><object name='It'><Rect anchor='1,0'/></object></object>");
    Object& it = stage.Find("It");
    it.SetPosition(it.Position() + Vec3(5, 7, 0));
    EXPECT_EQ(it.Get<Rect>()->Position(), Vec2(5, 7));
    stage.Get<Rect>("Panel").SetSize({400, 200});
    EXPECT_EQ(Vec2(it.Position()), Vec2(205, -93));
    EXPECT_EQ(it.Get<Rect>()->Position(), Vec2(5, 7));
}

TEST(Rect, IsInItsPlaceBeforeItsPanelWasEverShown) {
    Stage stage(R"(<object name='Panel' active='false'> <Rect anchor='1,1' size='400,200' position='-300,-200'/>
        <object name='Knob'> <Rect anchor='0,0' size='20,20' position='30,40'/> </object> </object>)");
    const Vec2 knob(1280 - 300 - 200 + 30, 720 - 200 - 100 + 40);
    EXPECT_EQ(Vec2(stage.Find("Knob").WorldPosition()), knob);
    EXPECT_TRUE(stage.Get<Rect>("Knob").ContainsScreenPoint(knob + Vec2(5)));
}

/// What flies off and comes back remembers where it rests.
struct Resting : Component {
    Vec3 place{0};
    void Created() override { place = object().WorldPosition(); }
    BOOST_DESCRIBE_CLASS(Resting, (Component), (), (), ())
};
const KnownType<Resting> knownResting;

TEST(Rect, IsInItsPlaceWhenItsPanelIsCreated) {
    Object& panel = ReadTemplate(R"(<object name='Panel' active='false'> <Rect anchor='0,0' position='300,200'/>
        <object name='Knob'> <Rect anchor='0,0' position='30,40'/> <Resting/> </object> </object>)",
                                 "test");
    Stage stage("");
    panel.Copy(&stage.canvas).SetActive(true);
    EXPECT_EQ(stage.Get<Resting>("Knob").place, Vec3(300 - 50 + 30, 200 - 50 + 40, 0));
}

/// Numbers over the heads of customers, coins that fly: first put somewhere, then shown.
TEST(Rect, IsShownWhereItsHiddenObjectWasPut) {
    Stage stage(R"(<object name='Panel'><Rect size='200,200'/>
        <object name='Number' active='false'><Rect anchor='1,0' position='3,4'/></object></object>
        <object name='Other'><Rect size='600,200'/></object>)");
    Object &number = stage.Find("Number"), &other = stage.Find("Other");
    Object& onItsAnchors = number.Copy(&other);
    Object& flying = number.Copy(&other, {400, 100, 0});
    number.SetWorldPosition({300, 200, 0});
    for (Object* shown : {&number, &onItsAnchors, &flying}) shown->SetActive(true);
    Object& late = number.Copy(&other);
    stage.Frame();
    EXPECT_EQ(Vec2(number.WorldPosition()), Vec2(300, 200));
    EXPECT_EQ(Vec2(flying.WorldPosition()), Vec2(400, 100));
    EXPECT_EQ(Vec2(onItsAnchors.Position()), Vec2(303, -96));
    EXPECT_EQ(late.Get<Rect>()->Position(), number.Get<Rect>()->Position());
}

constexpr auto ListXml = R"(
<object name='List' active='false'> <Rect anchor='0,1' pivot='0,1' size='300,10'/> <Column spacing='10' padding='5,6,7,8' fit='true' stretch='true'/>
  <object name='A'><Rect size='50,20'/></object>
  <object name='Off' active='false'><Rect size='50,500'/></object>
  <object name='B'><Rect size='50,30'/></object>
  <object name='Mark'><Rect anchor='1,1' size='8,8'/><LayoutItem ignored='true'/></object>
</object>)";

TEST(Layout, IsFinalInTheSameCallEvenBelowAHiddenPanel) {
    Stage stage(ListXml);
    Object& list = stage.Find("List");
    ui::Relayout(list);
    EXPECT_EQ(ScreenBox(stage.Get<Rect>("List")), "0,646 300x74");
    EXPECT_EQ(ScreenBox(stage.Get<Rect>("A")), "5,694 288x20");
    EXPECT_EQ(ScreenBox(stage.Get<Rect>("B")), "5,654 288x30");
    EXPECT_EQ(ScreenBox(stage.Get<Rect>("Mark")), "296,716 8x8");

    // Rows are destroyed and rebuilt in one call.
    stage.Find("A").Destroy();
    stage.Find("B").Copy(&list).SetName("C");
    ui::Relayout(list);
    EXPECT_EQ(ScreenBox(stage.Get<Rect>("B")), "5,684 288x30");
    EXPECT_EQ(ScreenBox(stage.Get<Rect>("C")), "5,644 288x30");
}

TEST(Layout, WhoeverIsShownInALineStandsWhereItStays) {
    struct Newcomer : Component {
        Vec2 place{0};
        void Shown() override { place = object().Get<Rect>()->Position(); }
    };
    Stage stage(R"(<object name='Panel' active='false'><Rect size='600,200'/><Column/>
        <object name='Line'><Rect size='600,100'/><Row spacing='10' along='Center'/>
            <object name='First'><Rect size='100,100'/></object><object name='Last'><Rect size='100,100'/></object>
        </object></object>)");
    const auto& first = stage.Find("First").Add<Newcomer>();
    stage.Find("Panel").SetActive(true);
    EXPECT_EQ(first.place, Vec2(245, -50));
    stage.Frame();
    EXPECT_EQ(stage.Get<Rect>("First").Position(), first.place);
}

TEST(Layout, FollowsWhateverHappensToTheChildren) {
    Stage stage(ListXml);
    Object& list = stage.Find("List");
    list.SetActive(true);
    const auto heightAfter = [&](const std::function<void()>& change) {
        change();
        stage.Frame();
        return list.Get<Rect>()->Height();
    };
    EXPECT_EQ(heightAfter([] {}), 74);
    EXPECT_EQ(heightAfter([&] { stage.Find("Off").SetActive(true); }), 584);
    EXPECT_EQ(heightAfter([&] { stage.Find("Off").Destroy(); }), 74);
    EXPECT_EQ(heightAfter([&] { stage.Get<Rect>("A").SetHeight(51); }), 105);
    EXPECT_EQ(stage.Get<Rect>("A").Height(), 51);
    EXPECT_EQ(heightAfter([&] { stage.Find("B").SetIndex(0); }), 105);
    EXPECT_EQ(ScreenBox(stage.Get<Rect>("B")), "5,684 288x30");
}

TEST(Layout, AGroupFollowsWhatWasLaidOutByHandInside) {
    Stage stage(R"(<object name='List'><Rect/><Column fit='true'/>
        <object name='Card'><Rect/><Column fit='true'/><object name='Row'><Rect size='50,20'/></object></object></object>)");
    stage.Find("Row").Copy(&stage.Find("Card"));
    ui::Relayout(stage.Find("Card"));
    EXPECT_EQ(stage.Get<Rect>("Card").Height(), 40);
    stage.Frame();
    EXPECT_EQ(stage.Get<Rect>("List").Height(), 40);
}

TEST(Layout, FollowsTheSettingsOfItsGroup) {
    Stage stage(R"(<object name='Shop'><Rect size='500,10'/><Grid cell='50,50' columns='2' fit='true'/>
        <object><Rect/></object><object><Rect/></object><object name='Offer'><Rect/><LayoutItem/></object></object>)");
    EXPECT_EQ(stage.Get<Rect>("Shop").Height(), 100);
    stage.Get<Grid>("Shop").Columns = 5;
    stage.Frame();
    EXPECT_EQ(stage.Get<Rect>("Shop").Height(), 50);
    stage.Get<Grid>("Shop").Padding.top = 7;
    stage.Frame();
    EXPECT_EQ(stage.Get<Rect>("Shop").Height(), 57);
    stage.Get<LayoutItem>("Offer").Ignored = true;
    stage.Get<Grid>("Shop").Columns = 2;
    stage.Frame();
    EXPECT_EQ(stage.Get<Rect>("Shop").Height(), 57);
}

TEST(Layout, AGridTakesThePlaceOfTheColumnInItsTemplate) {
    const auto before = SetTemplateSource([](const std::string&) {
        return std::string("<object><Rect size='100,10'/><Column fit='true' stretch='true'/></object>");
    });
    Stage stage(R"(<use template='scroll' name='Shop'><Grid cell='50,50' fit='true'/>
        <object name='A'><Rect/></object><object name='B'><Rect/></object><object name='C'><Rect/></object></use>)");
    SetTemplateSource(before);
    EXPECT_EQ(stage.Get<Rect>("Shop").Height(), 100);
    EXPECT_EQ(stage.Get<Rect>("B").Size(), Vec2(50));
    stage.Find("C").SetActive(false);
    stage.Frame();
    EXPECT_EQ(stage.Get<Rect>("Shop").Height(), 50);
}

TEST(Layout, AnElementFitsItsTextWithoutAGroup) {
    Stage stage(R"(<object name='Name'><Rect/><Text text='Bruno' wrap='false'/><FitContent/></object>)");
    const auto fits = [&] { return stage.Get<Rect>("Name").Size() == stage.Get<Text>("Name").PreferredSize(); };
    EXPECT_TRUE(fits());
    stage.Find("Name").SetActive(false);
    stage.Get<Text>("Name").SetText("Bruno the Great");
    stage.Find("Name").SetActive(true);
    stage.Frame();
    EXPECT_TRUE(fits());
}

TEST(Layout, LinesShareWhatIsLeftOver) {
    const struct {
        const char* group;
        const char* items[3];
        const char* a;
        const char* b;
        const char* c;
    } cases[] = {
        {"<Row spacing='10'/>", {}, "0,40 20x20", "30,40 20x20", "60,40 20x20"},
        {"<Row along='End' across='End'/>", {}, "240,0 20x20", "260,0 20x20", "280,0 20x20"},
        {"<Row along='Center' stretch='true'/>", {}, "120,0 20x100", "140,0 20x100", "160,0 20x100"},
        {"<Row/>", {"weight='1'", "", "weight='3'"}, "0,40 70x20", "70,40 20x20", "90,40 210x20"},
        {"<Column across='Start'/>", {"", "preferred='60,-1'", ""}, "0,80 20x20", "0,60 60x20", "0,40 20x20"},
        {"<Grid cell='40,30' spacing='10' columns='2'/>", {}, "0,70 40x30", "50,70 40x30", "0,30 40x30"},
        {"<Grid cell='140,30' spacing='20'/>", {}, "0,70 140x30", "160,70 140x30", "0,20 140x30"},
    };
    for (const auto& c : cases) {
        std::string xml = "<object name='Group'><Rect anchor='0,0' pivot='0,0' size='300,100'/>" + std::string(c.group);
        for (int i = 0; i < 3; ++i)
            xml += "<object name='" + std::string(1, char('a' + i)) + "'><Rect size='20,20' pivot='0.3,0.8'/>" +
                   (c.items[i] ? "<LayoutItem " + std::string(c.items[i]) + "/>" : "") + "</object>";
        Stage stage(xml + "</object>");
        EXPECT_EQ(ScreenBox(stage.Get<Rect>("a")), c.a) << c.group;
        EXPECT_EQ(ScreenBox(stage.Get<Rect>("b")), c.b) << c.group;
        EXPECT_EQ(ScreenBox(stage.Get<Rect>("c")), c.c) << c.group;
    }
}

TEST(Layout, LinesShareTheirWindowAndNoneIsCut) {
    const struct {
        const char* group;
        int lines;
        float height;
    } cases[] = {
        {"<Column spacing='10' lines='40,100'/>", 2, 100},  // never higher
        {"<Column spacing='10' lines='40,100'/>", 4, 70},
        {"<Column spacing='10' lines='40,100'/>", 9, 43.3f},  // six of them fill it
        {"<Grid cell='50,10' columns='1' spacing='10' lines='40,100'/>", 9, 43.3f},
    };
    for (const auto& c : cases) {
        std::string xml = "<object name='Window'><Rect size='200,310'/><object name='List'><Rect/>";
        xml += c.group;
        for (int i = 0; i < c.lines; ++i) xml += "<object name='Line'><Rect size='20,40'/></object>";
        Stage stage(xml + "</object></object>");
        EXPECT_NEAR(stage.Get<Rect>("Line").Height(), c.height, 0.1f) << c.lines;
        stage.Get<Rect>("Window").SetHeight(60);
        stage.Frame();
        EXPECT_NEAR(stage.Get<Rect>("Line").Height(), 60, 0.1f) << "one is left";
    }
}

TEST(Layout, PicturesGrowAsAWhole) {
    Stage stage(R"(<object name='Home'><Rect size='400,200'/><Grid cell='50,50' grow='true' along='Center'/>
        <object name='A'><Rect/><LayoutItem drawn='100,100'/></object><object><Rect/></object><object><Rect/></object>
        <object><Rect/></object><object><Rect/></object></object>)");
    EXPECT_EQ(stage.Get<Grid>("Home").ColumnCount(), 4);  // two lines of 100
    EXPECT_EQ(stage.Get<Rect>("A").Size(), Vec2(100));
    EXPECT_EQ(stage.Find("A").Scale().x, 1);
    stage.Get<Rect>("Home").SetSize({200, 100});
    stage.Frame();
    EXPECT_EQ(stage.Get<Rect>("A").Size(), Vec2(100));
    EXPECT_EQ(stage.Find("A").Scale().x, 0.5f);
}

TEST(Layout, ANarrowerBubbleGetsHigherWithItsText) {
    Stage stage(R"(<object name='Bubble'><Rect size='400,10'/><Column padding='10,10,10,10' fit='true' stretch='true'/>
        <object name='Words'><Rect/><Text fontSize='20'/><FitContent width='false'/></object></object>)");
    stage.Get<Text>("Words").SetText(
        "An alpaca that has already chewed the map is not lost, it only knows the way better.");
    ui::Relayout(stage.Find("Bubble"));
    const float wide = stage.Get<Rect>("Bubble").Height();
    stage.Get<Rect>("Bubble").SetWidth(200);
    ui::Relayout(stage.Find("Bubble"));
    EXPECT_GT(stage.Get<Rect>("Bubble").Height(), wide * 1.5f);
    EXPECT_EQ(stage.Get<Rect>("Bubble").Height(), stage.Get<Text>("Words").PreferredSize(180).y + 20);
}

}  // namespace
