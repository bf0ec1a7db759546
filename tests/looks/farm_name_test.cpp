#include "looks/farm_name.h"

#include <gtest/gtest.h>

#include "core/texts.h"
#include "game.h"
#include "looks/style_factory.h"

namespace tundrel {

/// Begun in German, played on in Russian: a name that nobody chose is no name.
TEST(FarmName, IsInTheLanguageOfTodayUntilThePlayerGivesOne) {
    Game game;
    texts::SetLanguage("de");
    ASSERT_EQ(FarmNameOnSigns(), "Mein Hof");
    texts::SetLanguage("ru");
    EXPECT_EQ(FarmNameOnSigns(), "Моя ферма");
    EXPECT_EQ(StyleFactory::GetFarmName(), "Mein Hof") << "what is stored stays";
    StyleFactory::SetFarmName("Hof 7");
    EXPECT_EQ(FarmNameOnSigns(), "Hof 7");
}

}  // namespace tundrel
