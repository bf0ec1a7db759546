/*
 * Reads plays, written as one step a line, and runs them in a headless game. Parse turns text into
 * a Script or throws StepFailed with file and line; Play throws the same when a step fails;
 * PlayTyped takes steps from a stream and writes an answer instead of throwing.
 */
#include "engine/app/script.h"

#include <gmock/gmock.h>

#include <sstream>

#include "engine/app/headless.h"
#include "engine/base/clock.h"

using namespace engine;

TEST(Script, WhatMakesNoSenseNamesItsLineBeforeAnythingIsPlayed) {
    struct {
        const char* step;
        const char* reason;
    } cases[] = {
        {"jump 3", "there is no step called jump"},
        {"wait", "should be: wait SECONDS"},
        {"wait 1 2", "should be: wait SECONDS"},
        {"wait soon", "\"soon\" is no number"},
        {"wait 0", "\"0\" should be above 0"},
        {"tap 1 nan", "\"nan\" is no number"},
        {"clock 3h", "should be a time"},
        {"clock +3x", "should be a time"},
        {"clock +-3h", "should be above 0"},
        {"type \"Red Barn", "a quote is missing"},
        {"key Done", "there is no key called Done"},
    };
    for (auto [step, reason] : cases) {
        std::string error;
        try {
            Script::Parse(std::string("# a play\n\nwait 1\n") + step, "play.txt");
        } catch (const StepFailed& failed) {
            error = failed.what();
        }
        EXPECT_THAT(error, testing::StartsWith("play.txt:4: ")) << step;
        EXPECT_THAT(error, testing::HasSubstr(reason)) << step;
    }
}

TEST(Script, AFailingStepNamesItsLine) {
    Headless game;
    // The line ends in \r\n, which must neither spoil the 0.1 nor shift the count.
    auto script = Script::Parse("wait 0.1\r\npress Nothing\n", "play.txt");
    EXPECT_THROW(
        {
            try {
                script.Play(game);
            } catch (const StepFailed& failed) {
                EXPECT_THAT(failed.what(), testing::StartsWith("play.txt:2: there is no Nothing"));
                // Thrown on, so that EXPECT_THROW sees it too; the inner catch is there for the
                // text.
                throw;
            }
        },
        StepFailed);
}

TEST(Script, WhatIsTypedIsAnsweredAndGoesOnAfterAFailure) {
    Headless game;
    // The empty line gets no answer, and quit ends the reading before the wait of 100. The two
    // waits make the 2 seconds below.
    std::istringstream typed("wait 1\njump\npress Nothing\n\nwait 1\nquit\nwait 100\n");
    std::ostringstream answers;
    Script::PlayTyped(typed, answers, game);
    EXPECT_THAT(answers.str(),
                testing::MatchesRegex("done\n[^\n]*no step called jump\n[^\n]*no Nothing[^\n]*\ndone\ndone\n"));
    EXPECT_NEAR(clock::Now(), 2, 0.1);
}

TEST(Script, TimeGoesOnlyWhenTold) {
    Headless game;
    const auto day = clock::LocalTicks();
    Script::Parse("wait 2\nclock +3h\nquit\nwait 100").Play(game);
    // The leap moves the time of day but not the played time: 10800 + 2 seconds here, 2 in
    // clock::Now.
    EXPECT_NEAR(double(clock::LocalTicks() - day) / clock::TicksPerSecond, 3 * 3600 + 2, 0.1);
    EXPECT_NEAR(clock::Now(), 2, 0.1);
    EXPECT_THROW(Script::Parse("clock +1e30d").Play(game), StepFailed);
}
