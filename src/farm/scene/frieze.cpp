/*
 * Draws a strip of repeated sprites, and keeps a backdrop filling the main camera's view. Frieze
 * looks its sprite up by name on drawing and keeps it until SetSprite drops it. Sky follows in
 * LateFrame, taking scale and place from the camera.
 */
#include "farm/scene/frieze.h"

#include <algorithm>
#include <cmath>

#include "engine/render/camera.h"
#include "engine/render/draw_list.h"
#include "engine/scene/type.h"

namespace tundrel {

using namespace engine;

static const KnownType<Frieze> known;
static const KnownType<Sky> knownSky({.order = 200});

void Frieze::SetSprite(const std::string& name) {
    m_sprite = name;
    m_found = nullptr;
}

void Frieze::Draw(DrawList& list) {
    // A name that isn't found is tried again on the next draw.
    if (!m_found) m_found = sprites::Find(m_sprite);
    if (!m_found) return;
    const Mat4& place = object().WorldMatrix();
    const Vec2 size = m_found->Size(), lowerLeft = -m_found->pivot * size;
    for (int i = 0; i < Count; ++i) {
        const Box area{lowerLeft + Vec2(float(i) * Step, 0), size};
        if (list.Sees(area, place))
            list.Draw(*m_found, area, place, {.color = {1, 1, 1, Alpha}, .order = Order}, 0.01f);
    }
    // The fill reaches 0.1 above the sprites' lower edge, so that no seam shows between them.
    if (Below > 0)
        list.Fill({{0, -Below}, {float(Count) * Step, Below + lowerLeft.y + 0.1f}}, place,
                  {.color = {Ground.r, Ground.g, Ground.b, Ground.a * Alpha}, .order = Order});
}

void Sky::LateFrame() {
    constexpr float distance = 90;
    const auto camera = Camera::Main();
    const auto picture = object().Get<SpriteRenderer>();
    if (!camera || !picture || !picture->GetSprite()) return;
    const float height = 2 * distance * std::tan(glm::radians(camera->FieldOfView) / 2);
    const Vec2 size = picture->GetSprite()->Size();
    // The larger ratio covers both directions, with two percent to spare.
    const float scale = std::max(height / size.y, height * camera->Aspect() / size.x) * 1.02f;
    object().SetScale(Vec3(scale));
    // Makes up for the pivot, so that the sprite's middle lies on the camera's axis.
    const Vec2 toMiddle = (picture->GetSprite()->pivot - 0.5f) * size * scale;
    object().SetWorldPosition(camera->object().WorldPosition() + Vec3(toMiddle, distance));
}

}  // namespace tundrel
