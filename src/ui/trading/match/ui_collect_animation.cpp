#include "ui/trading/match/ui_collect_animation.h"

#include <utility>

#include "engine/render/camera.h"
#include "engine/scene/tween.h"
#include "engine/scene/type.h"
#include "engine/scene/world.h"
#include "scenes/object_pooler.h"
#include "trading/trading.h"
#include "ui/trading/match/ui_trading.h"

namespace tundrel {

using namespace engine;

static const KnownType<UiCollectAnimation> known;

void UiCollectAnimation::Started() {
    if (!Trading::Instance) return;
    Trading::Instance->SendPoint = [](int side, Vec3 from) {
        const auto score = world::Find<UI_Trading>();
        if (instance && score) instance->SpawnVisualisation(from, score->NextPoint(side));
    };
}

void UiCollectAnimation::SpawnVisualisation(Vec3 from, Vec3 to, std::function<void()> arrives) {
    const auto view = Camera::Main();
    const auto interface = ObjectPooler::instance ? ObjectPooler::instance->uiCamera() : nullptr;
    if (!view || !interface) return;
    std::erase_if(m_elements, [](const auto& smile) { return !smile; });
    Object& smile = m_smile->Copy(&object());
    m_elements.push_back(&smile);
    smile.SetWorldPosition(Vec3(Vec2(interface->ScreenToWorld(Vec2(view->WorldToScreen(from)), 0)), 0));
    smile.SetActive(true);
    MoveToTarget(smile, to, std::move(arrives));
}

/// Up and to the side, and from there in an arc from below: a second in all.
void UiCollectAnimation::MoveToTarget(Object& smile, Vec3 to, std::function<void()> arrives) {
    constexpr float Unit = 100;
    const Vec3 start = smile.Position();
    smile.SetWorldPosition(to);
    const Vec3 end = smile.Position();
    smile.SetPosition(start);
    const Vec3 beside = start + Vec3(end.x < 0 ? -Unit : Unit, Unit, 0);
    smile.SetScale(Vec3(0.5f));
    Tween::Scale(smile, 1, 0.4f).Ease(Ease::OutBack);
    Tween::Sequence()
        .Append(Tween::Jump(smile, beside, 0.75f * Unit, 0.45f))
        .Append(Tween::Jump(smile, end, -1.5f * Unit, 0.55f))
        .OnEnd([smile = Ref<Object>(&smile), arrives = std::move(arrives)] {
            if (smile) smile->Destroy();
            if (arrives) arrives();
        });
}

void UiCollectAnimation::clearElements() {
    for (const auto& smile : m_elements)
        if (smile) smile->Destroy();
    m_elements.clear();
}

}  // namespace tundrel
