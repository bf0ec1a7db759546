/*
 * Covers the screen by a blend value that runs from 0, clear, to 1, fully covered. Make builds the
 * object and raises the static fading flag, a routine then moves the blend frame by frame, and
 * Finish runs the last actions, lowers the flag and may destroy the object. In image mode the
 * blend goes to a material on a canvas of its own; otherwise DrawInterface fills the screen with
 * the plain colour.
 */
#include "scenes/transition_fader.h"

#include <algorithm>

#include "engine/base/clock.h"
#include "engine/base/log.h"
#include "engine/render/device.h"
#include "engine/render/material.h"
#include "engine/scene/type.h"
#include "engine/scene/world.h"
#include "engine/ui/canvas.h"
#include "engine/ui/image.h"

namespace tundrel {

using namespace engine;

namespace {

const KnownType<TransitionFader> known;
constexpr int OverEverything = 500;

void RunAll(const TransitionFader::Actions& actions) {
    for (const auto& action : actions)
        if (action) Guarded("an action of a fade", action);
}

}  // namespace

TransitionFader& TransitionFader::Make(Color color, bool imageMode) {
    // Registered once, at the first fade. A fade that a world reset ends never reaches Finish, and
    // the flag would stay raised.
    static const world::OnReset onReset([] { m_isFading = false; });
    m_isFading = true;

    Object* root = nullptr;
    if (imageMode) {
        root = &Object::Make("BlendingCanvas");
        root->Add<Rect>();
        root->Add<Canvas>().SetOrder(OverEverything);
    }
    // Without the image mode root is null, so this object stands alone and must itself survive the
    // scene change.
    Object& object = Object::Make("TransitionFader", root);
    (root ? *root : object).SurviveSceneChange();
    if (imageMode) {
        object.Add<Rect>().Fill();
        auto& image = object.Add<Image>();
        image.SetColor(color);
        image.SetMaterial(Material::Make("Fade"));
    }
    auto& fader = object.Add<TransitionFader>();
    fader.m_blendColor = color;
    // The image must have its material by now. A null m_picture is what tells DrawInterface and
    // SetBlend that the plain colour is in use.
    if (imageMode) fader.m_picture = object.Get<Image>()->GetMaterial();
    return fader;
}

Object& TransitionFader::FadeIn(Color color, float seconds, Actions actions, bool imageMode, bool destroy) {
    return OneWay(true, color, seconds, std::move(actions), imageMode, destroy);
}

Object& TransitionFader::FadeOut(Color color, float seconds, Actions actions, bool imageMode, bool destroy) {
    return OneWay(false, color, seconds, std::move(actions), imageMode, destroy);
}

Object& TransitionFader::OneWay(bool covers, Color color, float seconds, Actions actions, bool imageMode,
                                bool destroy) {
    auto& fader = Make(color, imageMode);
    // Fade waits for a frame before it first sets the blend, so without this a fade out would
    // begin with an uncovered screen.
    fader.SetBlend(covers ? 0 : 1);
    fader.Start(fader.Fade(covers, seconds, std::move(actions), destroy));
    return fader.object();
}

Object& TransitionFader::FadeToAction(Color color, float seconds, Actions blendActions, Actions postActions,
                                      bool imageMode, bool destroy) {
    auto& fader = Make(color, imageMode);
    fader.Start(fader.FadeBothWays(seconds, std::move(blendActions), std::move(postActions), destroy));
    return fader.object();
}

Routine TransitionFader::Fade(bool covers, float seconds, Actions actions, bool destroy) {
    float passed = 0;
    while (passed <= seconds) {
        co_await NextFrame();
        passed += clock::UnscaledDelta();
        // With 0.5 seconds and frames of 0.2 the share goes 0.4, 0.8, 1. A length of 0 still takes
        // one pass, and the test keeps it from dividing by zero.
        const float share = seconds > 0 ? std::min(passed / seconds, 1.0f) : 1;
        SetBlend(covers ? share : 1 - share);
    }
    SetBlend(covers ? 1 : 0);
    co_await NextFrame();  // the covered screen is seen before anything heavy begins
    Finish(actions, destroy);
}

Routine TransitionFader::FadeBothWays(float seconds, Actions blendActions, Actions postActions, bool destroy) {
    // Half is 0 for a fade without length; both loops are then skipped, and share never divides by
    // it.
    const double half = seconds * 0.5;
    const auto share = [half](double start) { return float((clock::Now() - start) / half); };
    for (const double start = clock::Now(); clock::Now() - start <= half && half > 0; co_await NextFixedStep())
        SetBlend(std::min(share(start), 1.0f));
    SetBlend(1);
    co_await NextFixedStep();
    // Runs while the blend is exactly 1, after one more step, so what the actions change happens
    // behind the cover.
    RunAll(blendActions);
    for (const double start = clock::Now(); clock::Now() - start <= half && half > 0; co_await NextFixedStep())
        SetBlend(std::max(1 - share(start), 0.0f));
    SetBlend(0);
    co_await NextFixedStep();
    Finish(postActions, destroy);
}

void TransitionFader::SetBlend(float value) {
    m_blendValue = value;
    if (m_picture) m_picture->Set("_Blend", value);
}

void TransitionFader::Finish(const Actions& actions, bool destroy) {
    RunAll(actions);
    m_isFading = false;
    // In image mode the parent is the canvas made for this fade, and it has to go too.
    if (destroy) (object().Parent() ? *object().Parent() : object()).Destroy();
}

void TransitionFader::DrawInterface() {
    if (m_picture || m_blendValue <= 0) return;
    Color color = m_blendColor;
    color.a = m_blendValue;
    device::Interface().Fill({Vec2(0), ui::ScreenSize()}, Mat4(1), {.color = color, .order = 10000});
}

}  // namespace tundrel
