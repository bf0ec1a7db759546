#include <gtest/gtest.h>

#include <algorithm>
#include <cstdio>
#include <cstdlib>
#include <set>

#include "economy/base_ressources_manager.h"
#include "economy/progress_manager.h"
#include "engine/base/clock.h"
#include "engine/base/log.h"
#include "engine/input/pointer.h"
#include "engine/scene/world.h"
#include "engine/ui/text.h"
#include "farm/scene/farm_scene.h"
#include "items/inventory.h"
#include "items/kinds/building.h"
#include "items/kinds/character.h"
#include "support/toddler.h"
#include "tutorials/obedient_player.h"
#include "tutorials/tutorial_manager.h"

/// The opening as players have it, from the first picture to the last lesson, with its markets. PICTURES=folder keeps
/// all that is shown: `PICTURES=/tmp/evening ./test '*WholeEvening*'`
namespace tundrel {

using namespace engine;

namespace {

struct Phone {
    const char* name;
    Vec2 screen;
    const char* language;
};

/// What is the player's, and which rooms his people are in.
std::map<std::string, int> Belongings() {
    std::map<std::string, int> all;
    for (const auto& item : Inventory::Instance().GetItemsByOwner(InventoryOwner::Me)) {
        const auto somebody = Cast<Character>(item);
        const auto room = somebody ? somebody->GetPlacedBuilding() : nullptr;
        ++all[item->ItemTypeName() + (room ? " in " + room->ItemTypeName() : "")];
    }
    const auto& purse = BaseRessourcesManager::Instance->PlayerPurse();
    all["coins"] = purse.AlpacaCoins, all["food"] = purse.Food, all["wood"] = purse.Wood, all["metal"] = purse.Metal;
    all["diamonds"] = purse.PremiumCoins;
    return all;
}
void Print(const char* title, const std::map<std::string, int>& all) {
    std::printf("%s\n", title);
    for (const auto& [what, count] : all) std::printf("%6d %s\n", count, what.c_str());
}

struct WholeEvening : testing::TestWithParam<Phone> {
    ObedientPlayer player{GetParam().screen};
    const char* const pictures = std::getenv("PICTURES");
    std::set<std::string> seen, cut;

    /// Everything that he is shown, once.
    void Look() {
        for (const Object* root : world::Roots())
            for (const auto& text : root->GetAllInChildren<Text>())
                if (!text->Fits()) cut.insert(text->object().Name() + ": " + text->GetText());
        const std::string shown = player.Shown();
        if (!pictures || shown.empty() || !seen.insert(shown).second) return;
        char name[20];
        std::snprintf(name, sizeof name, "%03zu", seen.size());
        player.game->Picture(std::string(pictures) + "/" + GetParam().name + "-" + name + ".png");
        std::printf("%s: %s\n", name, shown.c_str());
    }
};

}  // namespace

TEST_P(WholeEvening, IsPlayedFromTheFirstPicture) {
    player.language = GetParam().language;
    player.OpenAsPlayersDo();
    player.PlayToTheEnd([&] { return Look(), false; });
    EXPECT_TRUE(HasLearned(Lesson::Decoration));
    for (const auto& text : cut) ADD_FAILURE() << "cut: " << text;
    if (pictures) Print("The farm after it", Belongings());

    std::vector<std::pair<double, std::string>> slow;
    for (const auto& [shown, seconds] : player.waits)
        if (seconds > 0.5) slow.emplace_back(seconds, shown);
    std::ranges::sort(slow, std::greater());
    std::printf("%s: seconds from a tap to the next pointer, of %zu\n", GetParam().name, player.waits.size());
    for (const auto& [seconds, shown] : slow) std::printf("%5.1f  %s\n", seconds, shown.c_str());
}

/// Whoever taps anywhere for an hour, and looks at what he is shown only now and then, gets through all the same.
TEST(BusyFingers, LeadNobodyAstray) {
    constexpr double Hour = 3600, Spell = 8;
    ObedientPlayer player;
    player.OpenAsPlayersDo();
    const log::Capture lines;
    Toddler toddler{*player.game, std::mt19937(7), false};
    const double start = clock::UnscaledNow();
    while (clock::UnscaledNow() < start + Hour && !testing::Test::HasFailure()) {
        const double end = clock::UnscaledNow() + Spell;
        const bool wasTaught = IsTaught();
        while (clock::UnscaledNow() < end) {
            toddler.isBlind = toddler.Pick(4) > 0;  // to look for buttons takes long
            toddler.Play();
        }
        toddler.LetGo();
        EXPECT_TRUE(IsTaught() || !wasTaught || HasLearned(Lesson::Decoration)) << "he has left the path";
        const std::string where = player.Where();
        std::printf("%5.0f %s\n", clock::UnscaledNow() - start, where.c_str());
        player.PlayToTheEnd([&] { return player.Where() != where; });
    }
    for (const auto& line : lines.lines()) EXPECT_NE(line.level, log::Level::Error) << line.text;
    EXPECT_TRUE(HasLearned(Lesson::Decoration));
    Print("His farm", Belongings());
}

constexpr auto ByName = [](const auto& info) { return std::string(info.param.name); };

/// Least fits where words are long, and the screen is low.
INSTANTIATE_TEST_SUITE_P(Players, WholeEvening,
                         testing::Values(Phone{"LongGerman", {1600, 720}, "German"},
                                         Phone{"Usual", {1280, 720}, "English"},
                                         Phone{"Tablet", {1024, 768}, "English"},
                                         Phone{"LongRussian", {1600, 720}, "Russian"},
                                         Phone{"TabletRussian", {1024, 768}, "Russian"}),
                         ByName);

}  // namespace tundrel
