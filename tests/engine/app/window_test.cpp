#include "engine/app/window.h"

#include <SDL.h>
#include <gtest/gtest.h>
#include <unistd.h>

#include "engine/app/system.h"
#include "engine/scene/template.h"
#include "engine/scene/world.h"
#include "engine/ui/text_input.h"

using namespace engine;

namespace {

struct {
    bool hadKeyboard = false, hasKeyboard = true, isWriting = true;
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

}  // namespace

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
