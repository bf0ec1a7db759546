#include "framework/portrait.h"

#include "engine/render/camera.h"
#include "engine/render/draw_list.h"
#include "engine/scene/type.h"

namespace tundrel {

using namespace engine;

static const KnownType<Portrait> known;

void Portrait::Draw(DrawList& list, const Box& area, int order) {
    const auto texture = GetTexture();
    if (!texture) return;
    if (!m_cut) {
        m_cut = Material::Make("Portrait");
        m_cut->Set("_Round", 1.0f);
    }
    Paint paint = PaintWith(order);
    paint.material = m_cut.get();
    const float radius = area.size.x / 2;
    list.Draw(*texture, {area.min - Vec2(radius, 0), Vec2(4 * radius)}, object().WorldMatrix(), paint);
}

}  // namespace tundrel
