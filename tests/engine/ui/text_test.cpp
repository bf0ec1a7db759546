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
}
