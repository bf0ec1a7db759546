#include "engine/app/window.h"

#include <SDL.h>
#include <gtest/gtest.h>
#include <unistd.h>

#include "engine/app/system.h"
#include "engine/input/pointer.h"
#include "engine/scene/template.h"
#include "engine/scene/world.h"
#include "engine/ui/text_input.h"

using namespace engine;

namespace {

struct {
    bool hadKeyboard = false, hasKeyboard = true, isWriting = true;
    int presses = 0, strokes = 0;
} s_seen;

struct Player : Component {
    int frames = 0;
    void Frame() override {
        const auto field = object().Get<TextInput>();
        if (++frames == 2) field->Begin();
        if (frames == 4) {
            s_seen.hadKeyboard = SDL_IsTextInputActive();
            SDL_StopTextInput();
        }
        if (frames < 7) return;
        s_seen.hasKeyboard = SDL_IsTextInputActive();
        s_seen.isWriting = field->IsWriting();
        app::Quit();
    }
};

/// The system sends a key again and again while it is held.
struct HoldsEscape : Component {
    int frames = 0, presses = 0, strokes = 0;
    void Frame() override {
        presses += input::WasPressed("Escape");
        strokes += int(input::TakeStrokes().size());
        SDL_Event event{.key = {.type = SDL_KEYDOWN, .repeat = frames > 0, .keysym = {.sym = SDLK_ESCAPE}}};
        SDL_PushEvent(&event);
        if (++frames < 5) return;
        s_seen.presses = presses, s_seen.strokes = strokes;
        app::Quit();
    }
};

}  // namespace

/// A panel goes with each press, not with all that are open.
TEST(Window, AKeyThatIsHeldIsPressedOnce) {
    GTEST_FLAG_SET(death_test_style, "threadsafe");
    const auto play = [] {
        app::RunInWindow("Farm", {}, 320, 180, [] {
            world::BeginScene("Panels");
            Object::Make("Player").Add<HoldsEscape>();
        });
        _exit(s_seen.presses == 1 && s_seen.strokes == 4 ? 0 : 1);
    };
    EXPECT_EXIT(play(), testing::ExitedWithCode(0), "");
}

/// Phones let the player put the keyboard away. It stays away, and what he wrote counts.
TEST(Window, WhoPutsTheKeyboardAwayHasEndedWriting) {
    GTEST_FLAG_SET(death_test_style, "threadsafe");
    const auto play = [] {
        app::RunInWindow("Farm", {}, 320, 180, [] {
            world::BeginScene("Names");
            ReadTemplate("<object><Rect/><Canvas/><TextInput/></object>", "names.xml").Copy().Add<Player>();
        });
        // In a process of its own: graphics drivers leave memory behind when they are unloaded.
        _exit(s_seen.hadKeyboard && !s_seen.hasKeyboard && !s_seen.isWriting ? 0 : 1);
    };
    EXPECT_EXIT(play(), testing::ExitedWithCode(0), "");
}
