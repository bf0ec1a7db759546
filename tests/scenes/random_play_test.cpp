#include <gtest/gtest.h>

#include <random>

#include "engine/app/headless.h"
#include "engine/base/log.h"
#include "engine/input/pointer.h"
#include "engine/scene/world.h"
#include "engine/ui/canvas.h"
#include "engine/ui/events.h"

using namespace engine;

namespace {

/// Two fingers that press whatever can be pressed, or just somewhere, in any order.
struct Toddler {
    Headless& game;
    std::mt19937 luck;

    int Pick(int count) { return int(luck() % unsigned(count)); }
    Vec2 Somewhere() {
        std::vector<Vec2> places{ui::ScreenSize() * Vec2(Pick(100), Pick(100)) / 100.0f};
        for (const Object* root : world::Roots())
            for (const auto& target : root->GetAllInChildren<PointerTarget>())
                if (const auto* part = dynamic_cast<const Component*>(target.Get()))
                    if (const auto rect = part->object().Get<Rect>()) places.push_back(rect->ScreenCenter());
        return places[std::size_t(Pick(int(places.size())))];
    }
    void Play() {
        const int finger = Pick(2);
        const Vec2 from = Somewhere(), to = Pick(4) ? from : Somewhere();
        input::TouchDown(finger, from);
        if (Pick(4)) game.Frame();
        input::TouchMove(finger, to);
        if (Pick(3)) game.Frame();
        if (Pick(5)) input::TouchUp(finger, to);
        if (Pick(30) == 0) game.Key("Escape");
        if (Pick(100) == 0) {
            game.Pause();
            game.Resume(3600);
        }
        game.Run(Pick(10) ? 0.02 : 0.5);
    }
};

}  // namespace

TEST(RandomPlay, BreaksNothing) {
    for (const char* scene : {"gallery", "scenes/MainMenu"}) {
        Headless game;
        game.Open(scene);
        game.Run(2);
        const log::Capture log;
        Toddler toddler{game, std::mt19937(7)};
        for (int i = 0; i < 1000; ++i) toddler.Play();
        for (const auto& line : log.lines()) EXPECT_NE(line.level, log::Level::Error) << scene << ": " << line.text;
    }
}
