#include "scenes/sequence_animation_manager.h"

#include <memory>
#include <optional>

#include "engine/render/device.h"
#include "engine/scene/tween.h"
#include "engine/scene/type.h"
#include "engine/ui/afterimage.h"
#include "engine/ui/canvas.h"
#include "scenes/intro_animation_click_behavior.h"
#include "scenes/item_factory.h"

namespace tundrel {

using namespace engine;

static const KnownType<SequenceAnimationManager> known("SequenceAnimationManager");
Ref<SequenceAnimationManager> SequenceAnimationManager::Instance;

static const std::string IntroType = "IntroSequence";
constexpr int OverTheFarm = 300;  // as the story itself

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

void SequenceAnimationManager::StartBlendAndFade(int flightSeconds, int opensSeconds) {
    Start(FlyOntoFarm(float(flightSeconds), float(opensSeconds)));
}

/// What is seen of the last page stays while the story goes and the farm gets ready. Then it folds down.
Routine SequenceAnimationManager::FlyOntoFarm(float flight, float opens) {
    co_await Seconds(flight);
    const std::shared_ptr<Object> sheet(&Object::Make("LastPage"), [](Object* page) { page->Destroy(); });
    sheet->Add<Rect>();
    sheet->Add<Canvas>().SetOrder(OverTheFarm);
    std::optional<device::Cover> covers(std::in_place);
    const auto story = m_spawnedAnimation ? m_spawnedAnimation->Get<Rect>() : nullptr;
    const auto page = story ? ui::TakeAfterimage(*story) : nullptr;
    if (page) page->object().SetParent(sheet.get());
    SetAnimation(-1);
    co_await NextFrame();
    while (!device::IsReadyToUncover()) co_await NextFrame();
    covers.reset();
    if (!page) co_return;
    page->SetPivot({0.5f, 0});
    page->SetPosition({page->Position().x, 0});
    Tween::ScaleY(page->object(), 0, opens).Ease(Ease::InQuad);
    co_await Seconds(opens);
}

}  // namespace tundrel
