#include "ui/framework/portrait.h"

#include <cmath>

#include "engine/render/camera.h"
#include "engine/render/draw_list.h"
#include "engine/scene/type.h"

namespace tundrel {

using namespace engine;

static const KnownType<Portrait> known("Portrait");

/// Strips of it, from the chin up.
void Portrait::Draw(DrawList& list, const Box& area, int order) {
    constexpr int Strips = 64;
    const auto texture = GetTexture();
    if (!texture) return;
    const Mat4 place = object().WorldMatrix();
    const Paint paint = PaintWith(order);
    const auto draw = [&](Vec2 from, Vec2 share) {
        list.Draw(*texture, {area.min + from * area.size, share * area.size}, place, paint, {from, share});
    };
    const float radius = area.size.x / 2, round = std::min(radius / area.size.y, 1.0f), step = round / Strips;
    for (int i = 0; i < Strips; ++i) {
        const float down = 1 - (float(i) + 0.5f) / Strips;  // from the middle of the circle
        const float half = std::sqrt(1 - down * down) / 2;
        draw({0.5f - half, float(i) * step}, {2 * half, step});
    }
    draw({0, round}, {1, 1 - round});
}

}  // namespace tundrel
