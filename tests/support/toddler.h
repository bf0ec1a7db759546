#pragma once

#include <random>

#include "engine/app/headless.h"
#include "engine/input/pointer.h"
#include "engine/scene/world.h"
#include "engine/ui/canvas.h"
#include "engine/ui/events.h"

namespace tundrel {

/// Two fingers that press whatever can be pressed, or just somewhere, in any order; and the phone's back button.
struct Toddler {
    engine::Headless& game;
    std::mt19937 luck;
    bool leavesApp = true, isBlind = false;  ///< a blind one hits things by chance only

    int Pick(int count) { return int(luck() % unsigned(count)); }
    engine::Vec2 Somewhere() {
        std::vector<engine::Vec2> places{engine::ui::ScreenSize() * engine::Vec2(Pick(100), Pick(100)) / 100.0f};
        if (isBlind) return places.front();
        for (const engine::Object* root : engine::world::Roots())
            for (const auto& target : root->GetAllInChildren<engine::PointerTarget>())
                if (const auto* part = dynamic_cast<const engine::Component*>(target.Get()))
                    if (const auto rect = part->object().Get<engine::Rect>()) places.push_back(rect->ScreenCenter());
        return places[std::size_t(Pick(int(places.size())))];
    }
    void Play() {
        const int finger = Pick(2);
        const engine::Vec2 from = Somewhere(), to = Pick(4) ? from : Somewhere();
        engine::input::TouchDown(finger, from);
        if (Pick(4)) game.Frame();
        engine::input::TouchMove(finger, to);
        if (Pick(3)) game.Frame();
        if (Pick(5)) engine::input::TouchUp(finger, to);
        if (Pick(30) == 0) game.Key("Escape");
        if (Pick(100) == 0 && leavesApp) {
            game.Pause();
            game.Resume(3600);
        }
        game.Run(Pick(10) ? 0.02 : 0.5);
    }
    void LetGo() {
        for (const int finger : {0, 1}) engine::input::TouchUp(finger, Somewhere());
        game.Run(1);
    }
};

}  // namespace tundrel
