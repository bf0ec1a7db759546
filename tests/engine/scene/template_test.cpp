/*
 * Builds objects from XML templates and checks the result: fields, references between objects,
 * copies, templates used within templates, and error messages. The components at the top offer
 * each kind of field a template can fill, and BoothXml sets or binds most of them. The fixture
 * serves template texts from a map, so a test writes a text under a name and then asks for the
 * template by that name. Copies are checked for pointing into themselves where the original does,
 * and outside where it points outside.
 */
#include "engine/scene/template.h"

#include <gmock/gmock.h>

#include "engine/scene/type.h"
#include "support/frames.h"

using namespace engine;
using testing::HasSubstr;

namespace {

// Defined through Boost.Describe, which makes the names readable at run time: mood="Happy" is
// found, while "Sad" is an error.
BOOST_DEFINE_ENUM_CLASS(Mood, Calm, Happy)

struct IProduce {
    virtual ~IProduce() = default;
    virtual int Produced() const = 0;
};

class Label : public Component {
public:
    std::string Text;
    Color Tint;
    BOOST_DESCRIBE_CLASS(Label, (Component), (Text, Tint), (), ())
};

// Is found through Ref<IProduce>, although that interface is no component itself.
class Well : public Component, public IProduce {
public:
    int Produced() const override { return 7; }
};

/// A shelf of the booth: a place, and who has written on it.
struct Shelf {
    Ref<Object> Spot;
    std::vector<Ref<Label>> Labels;
    int Height = 0;
};
// The description lets the copying look into a shelf and turn its references towards the copy.
BOOST_DESCRIBE_STRUCT(Shelf, (), (Spot, Labels, Height))

class Booth : public Component {
public:
    // Stores the double, which shows that the attribute goes through this setter and not straight
    // into a field: price="21" gives 42.
    void SetPrice(int price) { m_doubled = price * 2; }

    float m_speed = 1;
    Mood m_mood = Mood::Calm;
    Vec3 m_counter{0};
    std::vector<int> m_steps;
    int m_doubled = 0;
    std::shared_ptr<int> m_shared;
    // Has no attribute in BoothXml. It is bound by its name to the object CountText further down,
    // and m_signs likewise to the children of Signs.
    Ref<Label> m_countText;
    Ref<Object> m_door;
    Ref<IProduce> m_source;
    std::vector<Ref<Label>> m_signs;
    std::vector<Shelf> m_shelves;
    bool m_wasFilled = false;

private:
    // References and the fields of other components must be filled by now. If Created ran earlier,
    // the text "0" wouldn't be found.
    void Created() override { m_wasFilled = m_countText && m_countText->Text == "0"; }

    BOOST_DESCRIBE_CLASS(Booth, (Component), (), (),
                         (m_speed, m_mood, m_counter, m_steps, m_doubled, m_shared, m_countText, m_door, m_source,
                          m_signs, m_shelves))
};

const KnownType<Label> s_label("TestLabel");
const KnownType<Well> s_well("TestWell");
// Adds price as an attribute that calls SetPrice, beside those that come from the described
// fields.
const auto s_booth = KnownType<Booth>("TestBooth").With<&Booth::SetPrice>("price");

constexpr auto BoothXml = R"(
<object name="Booth" position="1,2" rotation="90" scale="2" layer="3" tag="shop">
    <!-- bound by name, by attribute, to itself and to the children of an object -->
    <TestBooth speed="1.5" mood="Happy" counter="0,1,2" steps="3;4" price="21" source="Well" door="."/>
    <object name="Well" active="false"><TestWell/></object>
    <object name="Wall">
        <object name="CountText"><TestLabel text="0" tint="#FF000080"/></object>
        <object name="Signs">
            <object name="Left"><TestLabel text="left"/></object>
            <object name="Right"><TestLabel text="right"/></object>
        </object>
    </object>
</object>)";

struct TemplateTest : testing::Test {
    std::map<std::string, std::string> files;
    // SetTemplateSource hands back the source set before, which the destructor puts in place
    // again. Looking up an unknown name in the map gives an empty text.
    TemplateSource before = SetTemplateSource([this](const std::string& name) { return files[name]; });
    ~TemplateTest() override { SetTemplateSource(before); }
};

}  // namespace

TEST_F(TemplateTest, FieldsAndReferencesComeFromTheText) {
    files["booth"] = BoothXml;
    Object& booth = Template("booth").Copy();
    EXPECT_EQ(booth.Name(), "Booth");
    EXPECT_EQ(booth.Position(), Vec3(1, 2, 0));
    EXPECT_EQ(booth.Scale(), Vec3(2));
    // A quarter turn counterclockwise takes the up direction from (0,1) to (-1,0).
    EXPECT_NEAR(booth.Up().x, -1, 1e-6);
    EXPECT_EQ(booth.Layer, 3);
    // Just the copy is found. The template it was made from doesn't count as part of the world.
    EXPECT_EQ(world::FindByTag("shop").size(), 1u);

    auto part = booth.Get<Booth>();
    EXPECT_EQ(part->m_speed, 1.5f);
    EXPECT_EQ(part->m_mood, Mood::Happy);
    EXPECT_EQ(part->m_counter, Vec3(0, 1, 2));
    EXPECT_THAT(part->m_steps, testing::ElementsAre(3, 4));
    EXPECT_EQ(part->m_doubled, 42);
    // The last two digits of #FF000080 are the alpha: hex 80 is 128, of 255.
    EXPECT_EQ(part->m_countText->Tint, Color::Hex(0xFF0000, 128 / 255.0f));
    EXPECT_EQ(part->m_door, &booth);
    EXPECT_EQ(part->m_source->Produced(), 7);
    ASSERT_EQ(part->m_signs.size(), 2u);
    EXPECT_EQ(part->m_signs[1]->Text, "right");
    EXPECT_TRUE(part->m_wasFilled);
}

TEST_F(TemplateTest, AScaleInThePlaneKeepsTheDepth) {
    // One number scales all three axes. Two leave the depth at 1, and three set each axis.
    const std::pair<const char*, Vec3> cases[] = {{"2", {2, 2, 2}}, {"-2,3", {-2, 3, 1}}, {"2,3,4", {2, 3, 4}}};
    for (const auto& [text, scale] : cases)
        EXPECT_EQ(ReadTemplate("<object scale='" + std::string(text) + "'/>", "sign.xml").Scale(), scale);
}

TEST_F(TemplateTest, ListsNameTheirObjectsOneByOne) {
    // A single name stands for the children of that object, as with Signs. A semicolon makes it a
    // list of the objects themselves, so "Right;" is a list of one.
    const std::pair<const char*, std::vector<std::string>> cases[] = {
        {"Signs", {"left", "right"}}, {"Right;CountText", {"right", "0"}}, {"Right;", {"right"}}};
    for (const auto& [signs, texts] : cases) {
        std::string xml = BoothXml;
        // Replacing zero characters inserts the attribute before door=, inside the TestBooth tag.
        xml.replace(xml.find("door="), 0, "signs=\"" + std::string(signs) + "\" ");
        std::vector<std::string> found;
        for (const auto& sign : ReadTemplate(xml, "booth.xml").Get<Booth>()->m_signs) found.push_back(sign->Text);
        EXPECT_EQ(found, texts) << signs;
    }
}

TEST_F(TemplateTest, CopiesPointIntoThemselvesOrWhereTheOriginalPoints) {
    files["booth"] = BoothXml;
    Object& first = Template("booth").Copy();
    Object& yard = Object::Make("Yard");
    // Points out of the booth, so the copy has to keep this very object, while references into the
    // booth move to the copy's own children.
    first.Get<Booth>()->m_door = &yard;
    first.Get<Booth>()->m_shared = std::make_shared<int>(5);
    first.Get<Booth>()->m_countText->Text = "changed";

    Object& second = first.Copy(&yard);
    auto part = second.Get<Booth>();
    EXPECT_EQ(part->m_countText, second.Find("CountText")->Get<Label>());
    EXPECT_EQ(part->m_countText->Text, "changed");
    // From the label's object Left the way up is Signs, Wall and then the copied booth itself.
    EXPECT_EQ(part->m_signs[0]->object().Parent()->Parent()->Parent(), &second);
    EXPECT_EQ(part->m_door, &yard);
    // A shared pointer is copied as a pointer: both booths hold the same number.
    EXPECT_EQ(part->m_shared, first.Get<Booth>()->m_shared);
    EXPECT_EQ(second.Position(), first.Position());

    // With the original gone, the copy's text must still be there, as it has a label of its own.
    first.Destroy();
    EXPECT_EQ(part->m_countText->Text, "changed");
}

/// Records of a component point into the copy, too, wherever they lead.
TEST_F(TemplateTest, ACopyKeepsToItsOwnShelves) {
    files["booth"] = BoothXml;
    Object &first = Template("booth").Copy(), &street = Object::Make("Street");
    // The first shelf points into the booth, the second to the street outside. The copy must
    // redirect the first and leave the second alone.
    first.Get<Booth>()->m_shelves = {{first.Find("Wall"), first.Get<Booth>()->m_signs, 3}, {&street, {}, 4}};
    Object& second = first.Copy();
    const auto& shelves = second.Get<Booth>()->m_shelves;
    ASSERT_EQ(shelves.size(), 2u);
    EXPECT_EQ(shelves[0].Spot, second.Find("Wall"));
    EXPECT_EQ(shelves[0].Labels.at(1), second.Find("Right")->Get<Label>());
    EXPECT_EQ(shelves[0].Height, 3);
    EXPECT_EQ(shelves[1].Spot, &street);
}

TEST_F(TemplateTest, WhatIsPutInTakesNoChangeFromTheFrame) {
    files["sheet"] = R"(<object><object name="Content"/><object name="Main"/></object>)";
    // Two objects are called Main: one inside the row put into Content, and one of the sheet
    // itself. The change to active="false" is meant for the sheet's own and must not reach the one
    // put in.
    files["panel"] = R"(
        <use template="sheet">
            <object name="Content"><object name="Row"><object name="Main"/></object></object>
            <object name="Main" active="false"/>
        </use>)";
    Object& panel = Template("panel").Copy();
    EXPECT_TRUE(panel.Find("Content/Main")->IsActiveSelf());
    EXPECT_FALSE(panel.Child(1).IsActiveSelf());
}

TEST_F(TemplateTest, UsedTemplatesCanBeChangedInPlace) {
    files["kit/sign"] =
        R"(<object name="Sign"><TestLabel text="?"/><object name="Post"><TestLabel text="post"/></object></object>)";
    // Within a use, a component or child that the template already has is changed, and one it
    // lacks is added. Attributes of the use itself, such as the name, replace those of the
    // template's root.
    files["gate"] = R"(
        <object name="Gate">
            <use template="kit/sign" name="CountText" active="false">
                <TestLabel text="closed"/>
                <object name="Post"><TestLabel tint="#00FF00"/><object name="Lamp"/></object>
                <object name="Nail"/>
            </use>
            <use template="kit/sign"/>
            <TestBooth/>
        </object>)";
    Object& gate = Template("gate").Copy();
    // The booth binds to the used sign, because the new name CountText already holds when
    // references are looked up.
    EXPECT_EQ(gate.Get<Booth>()->m_countText->Text, "closed");
    Object& sign = gate.Child(0);
    EXPECT_FALSE(sign.IsActive());
    // Post was there and Nail is new. The two labels below are one on the sign and one on Post, so
    // none was added twice.
    EXPECT_EQ(sign.ChildCount(), 2);
    EXPECT_EQ(sign.GetAllInChildren<Label>(true).size(), 2u);
    EXPECT_EQ(sign.Find("Post")->Get<Label>()->Text, "post");
    EXPECT_EQ(sign.Find("Post")->Get<Label>()->Tint, Color::Hex(0x00FF00));
    EXPECT_TRUE(sign.Find("Post/Lamp"));
    // The second use of the same template shows none of the first one's changes.
    EXPECT_EQ(gate.Child(1).Get<Label>()->Text, "?");
}

TEST_F(TemplateTest, ErrorsNameFileAndLine) {
    struct Case {
        const char* xml;
        const char* message;
    };
    const Case cases[] = {
        {"<object>\n<object>\n</object>", "broken.xml:3: "},
        {"<object>\n\n<Nonsense/></object>", "broken.xml:3: there is no component <Nonsense>"},
        {"<object>\n<TestBooth\n speeed='1'/></object>", "broken.xml:2: <TestBooth> knows no speeed"},
        {"<object>\n<TestBooth speed='fast'/></object>", "broken.xml:2: speed=\"fast\" does not fit <TestBooth>"},
        {"<object>\n<TestBooth mood='Sad'/></object>", "broken.xml:2: mood=\"Sad\""},
        {"<object colour='red'/>", "broken.xml:1: <object> knows no colour"},
        {"<object position='1'/>", "broken.xml:1: position=\"1\""},
        {"<object>\n<TestBooth door='Gone'/></object>", "broken.xml:2: there is no object 'Gone'"},
        {"<object>\n<TestBooth/><object name='CountText'/></object>", "broken.xml:2: 'CountText' has no component"},
        {"<object>\n<use template='none'/></object>", "broken.xml:2: uses none: there is no such template"},
        {"<object>\n<use template='broken'/></object>", "broken.xml:2: uses broken: uses itself"},
        {"<object>text</object>", "broken.xml:1: a text can't stand here"},
        {"<panel/>", "broken.xml:1: <panel> stands where"},
    };
    for (auto& one : cases) {
        files["broken"] = one.xml;
        try {
            Template("broken");
            // Reached only if the broken text was accepted without an exception.
            ADD_FAILURE() << one.xml;
        } catch (const TemplateError& error) {
            EXPECT_THAT(error.what(), HasSubstr(one.message));
        }
    }
    // A failed attempt leaves nothing behind under the name, so the mended text is read.
    files["broken"] = "<object name='Mended'/>";
    EXPECT_EQ(Template("broken").Name(), "Mended");
}

TEST_F(TemplateTest, TemplatesAreSharedAndMayBeChanged) {
    files["sign"] = "<object name='Sign'><TestLabel text='a'/></object>";
    // The shared template is itself an inactive object, and searching the world doesn't find it
    // even when hidden ones are included.
    EXPECT_FALSE(Template("sign").IsActive());
    EXPECT_FALSE(world::Find<Label>(true));
    Template("sign").Get<Label>()->Text = "b";
    EXPECT_EQ(Template("sign").Copy().Get<Label>()->Text, "b");
    // Forgetting drops the changed template, so the next request reads the text again and "a" is
    // back.
    ForgetTemplate("sign");
    EXPECT_EQ(Template("sign").Copy().Get<Label>()->Text, "a");
    world::Reset();
    EXPECT_EQ(Template("sign").Copy().Get<Label>()->Text, "a");
}
