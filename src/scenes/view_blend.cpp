#include "scenes/view_blend.h"

#include <algorithm>

#include "engine/base/clock.h"
#include "engine/scene/type.h"
#include "engine/scene/world.h"

namespace tundrel {

using namespace engine;

static const KnownType<ViewPoint> knownPoint("ViewPoint");
static const KnownType<ViewBlend> known("ViewBlend", {.order = 100});  // after whoever moves the view points

void ViewBlend::Cut() {
    m_passed = m_length = 0;
    m_current = nullptr;
}

void ViewBlend::StepBack(float units, float seconds) {
    m_stepping.Kill();
    m_stepping = Tween::Of(*this, &ViewBlend::m_stepBack, &ViewBlend::m_stepBack, units, seconds);
}

Ref<ViewPoint> ViewBlend::FindEnabled() {
    for (Object* root : world::Roots())
        for (const auto& point : root->GetAllInChildren<ViewPoint>())
            if (point->IsEnabled()) return point;
    return nullptr;
}

void ViewBlend::LateFrame() {
    const Ref<ViewPoint> enabled = m_current && m_current->IsActiveAndEnabled() ? m_current : FindEnabled();
    if (!enabled) return;
    if (m_current && enabled != m_current) {
        m_from = object().WorldPosition();
        m_passed = 0;
        m_length = DefaultBlendTime;
    }
    m_current = enabled;
    const Vec3 target = enabled->object().WorldPosition() - Vec3(0, 0, m_stepBack);
    if (!IsBlending()) return object().SetWorldPosition(target);
    m_passed = std::min(m_passed + clock::Delta(), m_length);
    object().SetWorldPosition(glm::mix(m_from, target, Eased(Ease::InOutSine, m_passed / m_length)));
}

}  // namespace tundrel
