/*
 * Runs the frame in a fixed order and takes the game into and out of rest. Input is handled before
 * the scene updates, and sound and drawing follow. Leave and Return share one flag, so a repeated
 * call of either does nothing.
 */
#include "engine/app/loop.h"

#include <cmath>

#include "engine/app/system.h"
#include "engine/audio/channel.h"
#include "engine/base/clock.h"
#include "engine/input/pointer.h"
#include "engine/render/device.h"
#include "engine/scene/world.h"
#include "engine/ui/canvas.h"
#include "engine/ui/events.h"
#include "engine/ui/layout.h"

namespace engine::app {
namespace {

bool s_isAway = false;

const world::OnReset s_onReset([] { s_isAway = false; });

}  // namespace

void SetScreen(Vec2 pixels, const Box& safe) {
    device::Resize(int(pixels.x), int(pixels.y));
    ui::SetScreen(pixels, safe);
}

void RestoreScreen() { device::Restore(); }

/// Every few seconds, however slow the frames are.
static void TidyMemory() {
    constexpr double Often = 5;
    static double last = 0;
    // The absolute difference keeps this going even when the clock was set back.
    if (std::abs(clock::UnscaledNow() - last) < Often) return;
    last = clock::UnscaledNow();
    ReturnFreeMemory();
}

void RunFrame(double seconds) {
    world::ReadInbox();
    clock::BeginFrame(seconds);
    input::BeginFrame();
    ui::HandlePointer();
    world::Update();
    audio::Frame();
    // The update may have changed elements, so they are laid out once more before drawing.
    ui::LayoutChanged();
    device::Draw();
    world::CleanUp();
    TidyMemory();
}

void Leave() {
    if (s_isAway) return;
    s_isAway = true;
    // Nobody tells what fingers do meanwhile: what they held is let go without doing anything.
    for (const input::Touch& touch : input::Touches()) input::TouchCancel(touch.finger);
    world::Pause();
    audio::SetPaused(true);
}

void Return() {
    if (!s_isAway) return;
    s_isAway = false;
    // The clock comes first, so that the scene resumes at the present time.
    clock::CatchUp();
    audio::SetPaused(false);
    world::Resume();
}

}  // namespace engine::app
