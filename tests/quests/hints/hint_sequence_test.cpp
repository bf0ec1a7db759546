#include "quests/hints/hint_sequence.h"

#include <gmock/gmock.h>

#include "framework/ui_input_controller.h"
#include "support/frames.h"

using namespace tundrel;
using testing::ElementsAre;
using testing::IsEmpty;

namespace {

/// Somebody who does one thing after the other, without any screen.
struct Player : testing::Test {
    HintSequence& hint = engine::Object::Make("Hints").Add<HintSequence>();
    std::vector<std::string> seen;

    std::function<void()> See(const std::string& what) {
        return [this, what] { seen.push_back(what); };
    }
    static void Do(HintStep step) { Tell(step); }
};

}  // namespace

TEST_F(Player, IsLedStepByStepAndLeftAloneWhenHeDoesSomethingElse) {
    const HintRows rows{{.act = See("map"), .next = {HintStep::TRIGGERMAPBUTTON}, .also = {HintStep::CLOSEACTIONBAR}},
                        {.act = See("passed at once")},
                        {.act = See("land"), .next = {uint(4711)}, .leave = See("no land")}};
    struct Play {
        std::vector<HintId> does;
        std::vector<std::string> sees;
        bool isLed;
    };
    using enum HintStep;
    for (const Play& play :
         {Play{{CLOSEACTIONBAR}, {"map"}, true},
          {{OPENSETTING}, {"map"}, false},
          {{TRIGGERMAPBUTTON}, {"map", "passed at once", "land"}, true},
          {{TRIGGERMAPBUTTON, TRIGGERMAPBUTTON}, {"map", "passed at once", "land", "no land"}, false},
          {{TRIGGERMAPBUTTON, uint(4711)}, {"map", "passed at once", "land", "no land"}, false}}) {
        seen.clear();
        hint.InitSequence(rows);
        for (const auto& id : play.does) TellHint(uint(id.value));
        EXPECT_EQ(seen, play.sees);
        EXPECT_EQ(hint.IsRunning(), play.isLed);
        hint.FinishSequence();
    }
}

/// Closing a panel and choosing a room tell of themselves inside the call that does it.
TEST_F(Player, IsNotMistakenForTheHintItself) {
    hint.InitSequence({{.act =
                            [] {
                                Do(HintStep::CLOSEPANEL);
                                Do(HintStep::TRIGGERMAPBUTTON);
                            },
                        .next = {HintStep::TRIGGERMAPBUTTON}},
                       {.act = See("map"), .next = {HintStep::BIOMMAPBUTTON}}});
    EXPECT_TRUE(hint.IsRunning());
    EXPECT_THAT(seen, IsEmpty());
    Do(HintStep::TRIGGERMAPBUTTON);
    EXPECT_THAT(seen, ElementsAre("map"));
}

TEST_F(Player, SeesOneHintAtATime) {
    UIInputControllerBehaviour::DisableCameraMovement = true;
    hint.InitSequence({{.next = {HintStep::OPENSETTING}, .leave = See("first ends")}});
    hint.InitSequence({{.act = See("second begins"), .next = {HintStep::OPENQUESTUI}}});
    EXPECT_THAT(seen, ElementsAre("first ends", "second begins"));
    EXPECT_FALSE(UIInputControllerBehaviour::DisableCameraMovement) << "what the first one locked is open";
    Do(HintStep::OPENQUESTUI);
    EXPECT_FALSE(hint.IsRunning());
}

TEST_F(Player, LearnsWhatFollowsOnlyWhenHeIsThere) {
    int rooms = 0;
    hint.InitSequence({{.next = {HintStep::OPENINVENTORY}}, {.then = [&] {
                           return HintRows(std::size_t(rooms),
                                           HintRow{.act = See("room"), .next = {HintStep::CLOSEPANEL}});
                       }}});
    rooms = 2;
    Do(HintStep::OPENINVENTORY);
    Do(HintStep::CLOSEPANEL);
    EXPECT_THAT(seen, ElementsAre("room", "room"));
    Do(HintStep::CLOSEPANEL);
    EXPECT_FALSE(hint.IsRunning());
}

/// He has closed the panel with the button that he was shown.
TEST_F(Player, IsNotLedToWhatIsGone) {
    auto& button = engine::Object::Make("Button");
    hint.InitSequence({{.press = [target = engine::Ref(&button)] { return target; }, .next = {HintStep::OPENSETTING}}});
    PlayFrames(60);
    EXPECT_TRUE(hint.IsRunning());
    button.DestroyNow();
    PlayFrames(180);
    EXPECT_FALSE(hint.IsRunning());
}
