#include "online/farm_name.h"

#include <gtest/gtest.h>

#include "core/texts.h"
#include "engine/base/strings.h"
#include "engine/scene/template.h"
#include "engine/ui/text.h"
#include "game.h"

namespace tundrel {

/// Begun in German, played on in Russian: a name that nobody chose is no name.
TEST(FarmName, IsInTheLanguageOfTodayUntilThePlayerGivesOne) {
    Game game;
    texts::SetLanguage("de");
    ASSERT_EQ(FarmNameOnSigns(), "Mein Hof");
    texts::SetLanguage("ru");
    EXPECT_EQ(FarmNameOnSigns(), "Моя ферма");
    EXPECT_EQ(GetFarmName(), "Mein Hof") << "what is stored stays";
    SetFarmName("Hof 7");
    EXPECT_EQ(FarmNameOnSigns(), "Hof 7");
}

/// A name may be as long as it was when names had no end: it stays on its board.
TEST(FarmName, FindsRoomOnTheGate) {
    Game game;
    auto& screen = engine::Object::Make("Screen");
    auto& board = *engine::Template("farm/looks/Gate").Copy(&screen).Find("NameBoard");
    board.Parent()->Parent()->SetActive(true);
    auto& text = *board.Find("FarmName/Name")->Get<engine::Text>();
    for (const char* name :
         {"Button", "Grandmother's Wool Farms", "The Farm Behind the Seven Hills, Where Wool Grows"}) {
        text.SetText(name);
        EXPECT_TRUE(text.Fits()) << name;
    }
}

TEST(FarmName, TagsInItAreShownAndNotObeyed) {
    const auto width = [](const std::string& text, bool tags) {
        return engine::TextBlock::Measure(text, {.tags = tags}).x;
    };
    for (const std::string name : {"<color=#FF0000>Red", "<size=90>", "a << b", "<<b>", "<"}) {
        EXPECT_EQ(width(engine::AsTyped(name), true), width(name, false)) << name;
        EXPECT_EQ(width("<b>" + engine::AsTyped(name) + "</b>", true), width(name, false)) << name;
    }
}

}  // namespace tundrel
