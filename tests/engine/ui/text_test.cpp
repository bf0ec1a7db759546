#include "engine/ui/text.h"

#include <gtest/gtest.h>

#include "stage.h"

using namespace engine;

namespace {

std::string s_hello;

}  // namespace

TEST(Text, FollowsThePlayersLanguage) {
    Stage stage(R"(<object name='Words'><Rect/><Text key='Hello' wrap='false'/><FitContent/></object>)");
    auto& text = stage.Get<Text>("Words");
    EXPECT_EQ(text.GetText(), "Hello") << "none: the key";
    for (const char* hello : {"Hi", "Buongiorno a tutti"}) {
        s_hello = hello;
        ui::SetWords([](std::string_view key) -> const std::string* { return key == "Hello" ? &s_hello : nullptr; });
        EXPECT_EQ(text.GetText(), hello);
        EXPECT_EQ(stage.Get<Rect>("Words").Size(), text.PreferredSize());
        EXPECT_EQ(stage.Find("Words").Copy(&stage.canvas).Get<Text>()->GetText(), hello);
    }
    text.SetText("Ciao");
    ui::SetWords(nullptr);
    EXPECT_EQ(text.GetText(), "Ciao") << "what code wrote stays";
    text.SetKey("Bye");
    EXPECT_EQ(text.GetText(), "Bye");
}

TEST(Text, NothingTakesNoRoom) {
    Stage stage("<object name='Words'><Rect/><Text/></object>");
    EXPECT_EQ(stage.Get<Text>("Words").Bounds().size, Vec2(0));
    EXPECT_EQ(stage.Get<Text>("Words").PreferredSize(), Vec2(0));
}

TEST(Text, GetsSmallerRatherThanSplitAWord) {
    Stage stage(R"(<object name='Words'><Rect size='150,60'/><Text fontSize='24' shrink='true'/></object>)");
    auto& text = stage.Get<Text>("Words");
    struct Case {
        const char* words;
        float width;
        bool fits;
    };
    const Case cases[] = {
        {"Alles verwerten", 150, true},
        {"Wiederverwertung", 180, true},
        {"Wiederverwertung", 140, false},
        {"Wiederverwertung", 90, false},
        {"Wie der Hof noch klein war und das Gras noch so hoch stand, dass kein Alpaka es sah", 150, false}};
    for (const auto& [words, width, fits] : cases) {
        text.SetText(words);
        text.GetRect().SetWidth(width);
        EXPECT_EQ(text.Fits(), fits) << words << " in " << width;
        EXPECT_LE(text.Bounds().size.x, width + 0.5f);
    }
}

TEST(Text, ATypedNameThatIsTooLongForAnyPlaceEndsWithDots) {
    Stage stage(R"(<object name='Name'><Rect size='120,40'/>
        <Text fontSize='30' wrap='false' shrink='true' tags='false'/></object>)");
    auto& text = stage.Get<Text>("Name");
    text.SetText("Pippa");
    EXPECT_TRUE(text.Fits());
    text.SetText("Pufferina die Großartige");
    EXPECT_LE(text.Bounds().size.x, 120.5f);
    EXPECT_FALSE(text.Fits());
    text.GetRect().SetWidth(400);
    EXPECT_TRUE(text.Fits()) << "all of it, as soon as there is room";
}
