#include "scenes/sequence_animation_manager.h"

#include <algorithm>
#include <optional>

#include "engine/base/clock.h"
#include "engine/render/device.h"
#include "engine/render/draw_list.h"
#include "engine/scene/tween.h"
#include "engine/scene/type.h"
#include "engine/ui/canvas.h"
#include "scenes/intro_animation_click_behavior.h"
#include "scenes/item_factory.h"

namespace tundrel {

using namespace engine;

static const KnownType<SequenceAnimationManager> known("SequenceAnimationManager");
Ref<SequenceAnimationManager> SequenceAnimationManager::Instance;

static const std::string IntroType = "IntroSequence";

void SequenceAnimationManager::SetAnimation(int operation) {
    constexpr int Show = 0, Unload = -1;
    m_isAwaited = operation == Show;
    if (m_spawnedAnimation) {
        m_spawnedAnimation->Destroy();
        m_spawnedAnimation = nullptr;
        if (operation == Unload) ItemFactory::Instance->UnloadBundles({"KVRItem_" + IntroType});
    }
    if (operation != Show) return;
    ItemFactory::Instance->LoadBundle(IntroType, this, [this](Object& story) {
        if (!m_isAwaited) return;  // skipped meanwhile
        m_spawnedAnimation = &story.Copy(SpawnParent.Get());
        introAnimationClickBehavior = m_spawnedAnimation->GetInChildren<IntroAnimationClickBehavior>(true);
        if (shoudStarted) StartAnimation();
    });
}

void SequenceAnimationManager::StartAnimation() {
    shoudStarted = !m_spawnedAnimation;
    if (introAnimationClickBehavior) introAnimationClickBehavior->Begin();
}

bool SequenceAnimationManager::isIntroAnimationDone() const {
    return introAnimationClickBehavior && introAnimationClickBehavior->AnimationIsCompleted;
}

void SequenceAnimationManager::StartBlendAndFade(int blackSeconds, int fadeSeconds) {
    Start(BlendAndFade(float(blackSeconds), float(fadeSeconds)));
}

Routine SequenceAnimationManager::BlendAndFade(float blackSeconds, float fadeSeconds) {
    co_await Blend(FadeColor, BlackColor, blackSeconds);
    std::optional<device::Cover> dark(std::in_place);
    SetAnimation(-1);
    co_await NextFrame();
    while (!device::IsReadyToUncover()) co_await NextFrame();
    dark.reset();
    co_await Blend(BlackColor, FadeColor, fadeSeconds);
}

Routine SequenceAnimationManager::Blend(Color from, Color to, float seconds) {
    const double start = clock::Now();
    for (float share = 0; share < 1; co_await NextFrame()) {
        share = std::min(float(clock::Now() - start) / seconds, 1.0f);
        m_blendColor = Mix(from, to, share);
    }
}

void SequenceAnimationManager::DrawInterface() {
    if (m_blendColor.a <= 0) return;
    device::Interface().Fill({Vec2(0), ui::ScreenSize()}, Mat4(1), {.color = m_blendColor, .order = 10000});
}

}  // namespace tundrel
