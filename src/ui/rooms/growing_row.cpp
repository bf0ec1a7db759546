#include "ui/rooms/growing_row.h"

#include <algorithm>
#include <cmath>

#include "engine/scene/type.h"

namespace tundrel {

using namespace engine;

static const KnownType<GrowingRow> known;

static constexpr int All = 10;

void GrowingRow::Show(const std::string& thing, float now, float next) {
    m_thing = thing;
    m_now = now > 0 ? std::clamp(int(std::lround(All * now / next)), 1, All - 1) : 0;
    Come();
}

void GrowingRow::Shown() {
    Graphic::Shown();
    Come();
}

void GrowingRow::Hidden() {
    m_coming.Kill();
    Graphic::Hidden();
}

void GrowingRow::Come() {
    constexpr float OneByOne = 0.12f, Longest = 0.7f, WhenItStands = 0.3f;
    const int added = All - m_now;
    m_added = 0;
    m_coming.Kill();
    m_coming = Tween::Of(*this, &GrowingRow::m_added, &GrowingRow::m_added, float(added),
                         std::min(Longest, OneByOne * float(added)))
                   .Ease(Ease::Linear)
                   .Delay(WhenItStands)
                   .RealTime();
}

void GrowingRow::Draw(DrawList& list, const Box& area, int order) {
    constexpr float Lowest = 26, Largest = 50, Air = 0.88f;
    const float step = std::min({area.size.y, Largest, area.size.x / float(All)});
    const SpriteRef thing = sprites::FindShown(m_thing), paper = sprites::FindShown("kit-circle");
    if (!thing || !paper || step < Lowest) return;
    Paint paint = PaintWith(order);
    const Mat4& place = object().WorldMatrix();
    const auto put = [&](const Sprite& sprite, int which, float share) {
        const Vec2 drawn = sprite.DrawnSize(), size = drawn * (step * share / std::max(drawn.x, drawn.y));
        const Vec2 middle(area.min.x + step * (float(which) + 0.5f), area.center().y);
        list.Draw(sprite, {middle - size * 0.5f, size}, place, paint);
    };
    for (int i = 0; i < All; ++i) {
        const float share = i < m_now ? 1 : std::clamp(m_added - float(i - m_now), 0.0f, 1.0f);
        if (share == 0) continue;
        paint.color = Color::Hex(0xB9D19C);
        if (i >= m_now) put(*paper, i, share);
        paint.color = Color::Hex(0xFFFFFF);
        put(*thing, i, share * Air * (i < m_now ? 1 : 0.86f));
    }
}

}  // namespace tundrel
