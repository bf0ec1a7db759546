#include "scenes/sequence_animation_manager.h"

#include <memory>
#include <utility>

#include "engine/render/device.h"
#include "engine/render/rig.h"
#include "engine/scene/feel.h"
#include "engine/scene/tween.h"
#include "engine/scene/type.h"
#include "engine/ui/afterimage.h"
#include "engine/ui/button.h"
#include "engine/ui/canvas.h"
#include "scenes/intro_animation_click_behavior.h"
#include "scenes/item_factory.h"

namespace tundrel {

using namespace engine;

static const KnownType<SequenceAnimationManager> known;

static const std::string IntroType = "IntroSequence";

void SequenceAnimationManager::SetAnimation(int operation) {
    constexpr int Show = 0, Unload = -1;
    m_isAwaited = operation == Show;
    if (m_spawnedAnimation) {
        if (!introAnimationClickBehavior->HasArrived) Start(PutBookAway());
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

/// Whoever skips the story sees it leave.
Routine SequenceAnimationManager::PutBookAway() {
    constexpr int OverTheFarm = 300;  // as the story itself
    constexpr float Falls = 0.4f;
    const std::shared_ptr<Object> sheet(&Object::Make("LastPage"), [](Object* page) { page->Destroy(); });
    sheet->Add<Rect>();
    sheet->Add<Canvas>().SetOrder(OverTheFarm);
    const auto page = ui::TakeAfterimage(*m_spawnedAnimation->Get<Rect>());
    if (!page) co_return;
    page->object().SetParent(sheet.get());
    Tween::Move(*page, page->Position() - Vec2(0, 1.1f * page->Height()), Falls).Ease(Ease::InQuad);
    co_await Seconds(Falls);
}

void SequenceAnimationManager::SetHeroes(std::vector<StoryHero> heroes) { m_heroes = std::move(heroes); }

void SequenceAnimationManager::StartAnimation() {
    shoudStarted = !m_spawnedAnimation;
    if (introAnimationClickBehavior) introAnimationClickBehavior->Begin(m_heroes);
}

bool SequenceAnimationManager::isIntroAnimationDone() const {
    return introAnimationClickBehavior && introAnimationClickBehavior->AnimationIsCompleted;
}

void SequenceAnimationManager::StartBlendAndFade(float flightSeconds, float cheerSeconds) {
    Start(FlyOntoFarm(flightSeconds, cheerSeconds));
}

/// The farm goes on as the book has told it.
Routine SequenceAnimationManager::FlyOntoFarm(float flight, float cheer) {
    constexpr float Fades = 0.2f, Height = 0.25f;
    const auto story = introAnimationClickBehavior;
    story->FlyIntoPage(flight);
    co_await Until([story] { return !story || (story->HasArrived && device::IsReadyToUncover()); });
    if (!story) co_return;  // skipped
    story->GiveWay(Fades);
    co_await Seconds(Fades);
    SetAnimation(-1);
    const auto people = PaintedFarm::WhoIsAtHome();
    for (const auto& who : people) {
        if (!who) continue;
        feel::Hop(who->object(), Height);
        TouchSounds::Play("tap");
        co_await Seconds(cheer / float(people.size()));
    }
    TouchSounds::Play("hum_happy");
}

}  // namespace tundrel
