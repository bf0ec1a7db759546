/*
 * Ties what an element shows to the rectangle of its object while it is shown, and works out the
 * paint it is drawn with.
 */
#include "engine/ui/graphic.h"

namespace engine {

Rect& Graphic::GetRect() const {
    if (const auto rect = object().Get<Rect>()) return *rect;
    return object().Add<Rect>();
}

void Graphic::Shown() { GetRect().m_graphics.push_back(this); }

void Graphic::Hidden() {
    if (const auto rect = object().Get<Rect>()) std::erase(rect->m_graphics, this);
}

Color Graphic::ColorNow() const {
    Color color = m_stateColor.value_or(m_color);
    // A state colour replaces red, green and blue, but alphas multiply: 0.5 on 0.5 gives 0.25.
    if (m_stateColor) color.a *= m_color.a;
    color.a *= m_opacity;
    return color;
}

Paint Graphic::PaintWith(int order) const {
    Paint paint{ColorNow(), order, m_material.get()};
    paint.color.r *= m_light;
    paint.color.g *= m_light;
    paint.color.b *= m_light;
    return paint;
}

}  // namespace engine
