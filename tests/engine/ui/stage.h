#pragma once

#include <string>

#include "engine/base/clock.h"
#include "engine/input/pointer.h"
#include "engine/render/device.h"
#include "engine/scene/template.h"
#include "engine/scene/world.h"
#include "engine/ui/canvas.h"
#include "engine/ui/events.h"
#include "engine/ui/layout.h"

namespace engine {

/// A screen of 1280 x 720 with one canvas, and fingers for it. Points are pixels from the lower left.
struct Stage {
    /// The text of what lies on the canvas.
    explicit Stage(const std::string& elements)
        : canvas((device::Resize(1280, 720),
                  ReadTemplate("<object name='Canvas'><Rect/><Canvas/>" + elements + "</object>", "test").Copy())) {
        Frame();
    }
    ~Stage() { canvas.DestroyNow(); }
    Stage(const Stage&) = delete;

    void Frame(double seconds = 1.0 / 60) {
        world::ReadInbox();
        clock::BeginFrame(seconds);
        input::BeginFrame();
        ui::HandlePointer();
        world::Update();
        ui::LayoutChanged();
        world::CleanUp();
    }
    void Frames(int count) {
        while (count-- > 0) Frame();
    }
    void Down(Vec2 at, int finger = 0) {
        input::TouchDown(finger, at);
        Frame();
    }
    void Move(Vec2 to, int finger = 0) {
        input::TouchMove(finger, to);
        Frame();
    }
    void Up(Vec2 at, int finger = 0) {
        input::TouchUp(finger, at);
        Frame();
    }
    void Tap(Vec2 at) {
        Down(at);
        Up(at);
    }
    void Tap(const std::string& name) { Tap(Get<Rect>(name).ScreenCenter()); }

    Object& Find(const std::string& name) const { return *canvas.Find(name); }
    template <class T>
    T& Get(const std::string& name) const {
        return *Find(name).template Get<T>();
    }

    Object& canvas;
};

}  // namespace engine
