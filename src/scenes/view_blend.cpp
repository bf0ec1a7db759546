/*
 * Moves the camera each late frame to the enabled view point, easing from the old place when
 * another point takes over. m_place holds the pure result of this; the step back and the lowering
 * are added only when the camera is placed, so they never pile up.
 */
#include "scenes/view_blend.h"

#include <algorithm>
#include <cmath>

#include "engine/base/clock.h"
#include "engine/render/camera.h"
#include "engine/scene/type.h"
#include "engine/scene/world.h"

namespace tundrel {

using namespace engine;

static const KnownType<ViewPoint> knownPoint;
static const KnownType<ViewBlend> known({.order = 100});  // after whoever moves the view points

void ViewBlend::Cut() {
    m_passed = m_length = 0;
    // Without a current point LateFrame sees no change to blend, and takes the next point's place
    // at once.
    m_current = nullptr;
}

bool ViewBlend::HasSeen(const ViewPoint& point) const { return !m_current || m_current.Get() == &point; }

void ViewBlend::StepBack(float units, float seconds) {
    m_stepping.Kill();
    m_stepping = Tween::Of(*this, &ViewBlend::m_stepBack, &ViewBlend::m_stepBack, units, seconds);
}

void ViewBlend::LookLower(float share, float seconds) {
    m_lowering.Kill();
    m_lowering = Tween::Of(*this, &ViewBlend::m_lower, &ViewBlend::m_lower, share, seconds);
}

Ref<ViewPoint> ViewBlend::FindEnabled() {
    for (Object* root : world::Roots())
        for (const auto& point : root->GetAllInChildren<ViewPoint>())
            if (point->IsEnabled()) return point;
    return nullptr;
}

void ViewBlend::LateFrame() {
    // The current point is kept for as long as it is enabled, even if another one is enabled too.
    const Ref<ViewPoint> enabled = m_current && m_current->IsActiveAndEnabled() ? m_current : FindEnabled();
    if (!enabled) return;
    if (m_current && enabled != m_current) {
        // Starts from the place reached so far, so a change in the middle of a blend doesn't jump.
        m_from = m_place;
        m_passed = 0;
        m_length = DefaultBlendTime;
    }
    m_current = enabled;
    m_place = enabled->object().WorldPosition();
    if (IsBlending()) {
        m_passed = std::min(m_passed + clock::Delta(), m_length);
        m_place = glm::mix(m_from, m_place, Eased(Ease::InOutSine, m_passed / m_length));
    }
    // The height that the camera sees at z = 0. At a distance of 10 with a view of 60 degrees it
    // is about 11.5, so a share of 0.2 lowers the camera by about 2.3.
    const float height = 2 * std::abs(m_place.z) * std::tan(glm::radians(object().Get<Camera>()->FieldOfView) / 2);
    object().SetWorldPosition(m_place - Vec3(0, m_lower * height, m_stepBack));
}

}  // namespace tundrel
