#include "framework/subject_light.h"

#include <algorithm>

#include "engine/base/clock.h"
#include "engine/render/camera.h"
#include "engine/scene/feel.h"
#include "engine/scene/type.h"
#include "engine/ui/canvas.h"
#include "engine/ui/on_screen.h"

namespace tundrel {

using namespace engine;

static const KnownType<SubjectLight> known;

void SubjectLight::FallOn(std::vector<Ref<Object>> subjects) {
    m_subjects = std::move(subjects);
    m_size = Vec2(0);
    m_since = clock::UnscaledNow();
}

void SubjectLight::FallOn(Vec3 middle, Vec2 size) {
    m_subjects.clear();
    m_middle = middle;
    m_size = size;
    m_since = clock::UnscaledNow();
}

/// The least box around all of it, in pixels; none when nothing is in sight.
std::optional<Box> SubjectLight::Lit() const {
    const auto camera = Camera::Main();
    if (m_size != Vec2(0) && camera) {
        const Vec2 low(camera->WorldToScreen(m_middle - Vec3(m_size / 2.0f, 0)));
        return Box{low, Vec2(camera->WorldToScreen(m_middle + Vec3(m_size / 2.0f, 0))) - low};
    }
    std::optional<Box> all;
    for (const auto& thing : m_subjects) {
        const auto area = thing ? ui::AreaOf(*thing) : std::nullopt;
        if (!area) continue;
        const Vec2 low = all ? glm::min(all->min, area->min) : area->min;
        const Vec2 high = all ? glm::max(all->max(), area->max()) : area->max();
        all = Box{low, high - low};
    }
    return all;
}

void SubjectLight::Created() {
    m_dusk = m_near->GetColor();
    for (const auto& dusk : {m_near, m_far}) {
        dusk->SetMaterial(Material::Make("Cutout"));
        dusk->SetColor(Color(1, 1, 1, 1));
    }
}

void SubjectLight::LateFrame() {
    constexpr float Margin = 46, Edge = 40;
    const Canvas* canvas = object().Get<Rect>()->GetCanvas();
    if (!canvas) return;
    const auto lit = Lit();
    const float unit = 1 / ui::ScreenSize().x;
    const float radius = lit ? (std::max(lit->size.x, lit->size.y) / 2 + Margin * canvas->Scale()) : 0;
    const float lifted = feel::Lifted(float(clock::UnscaledNow() - m_since));
    const float dark = lit ? Mix(0.85f, 0.4f, lifted) : Mix(0.45f, 0.2f, lifted);
    const auto open = [&](Image& dusk, float reach) {
        Material& paper = *dusk.GetMaterial();
        paper.Set("_BGColor", Color{m_dusk.r, m_dusk.g, m_dusk.b, m_dusk.a * dark});
        paper.Set("_PosSize", lit ? Vec4(lit->center() * unit, Vec2(2 * reach * unit)) : Vec4(0));
        paper.Set("_Radius", lit ? reach * unit : 0);
    };
    open(*m_far, radius);
    open(*m_near, radius + Edge * canvas->Scale());
}

}  // namespace tundrel
