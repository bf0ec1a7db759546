#pragma once

#include <boost/describe/class.hpp>
#include <optional>

#include "engine/base/math.h"
#include "engine/render/draw_list.h"
#include "engine/ui/rect.h"

namespace engine {

/// What an element shows. Each one fills the rectangle of its object.
class Graphic : public Component {
public:
    bool Visible = true;       ///< its own switch, apart from the object's
    bool TakesPresses = true;  ///< off: presses go through to what lies below

    const Color& GetColor() const { return m_color; }
    void SetColor(const Color& color) { m_color = color; }
    float Alpha() const { return m_color.a; }
    void SetAlpha(float alpha) { m_color.a = alpha; }

    /// Copy a shared one first to change it for this element only. None is the plain one.
    void SetMaterial(MaterialRef material) { m_material = std::move(material); }
    const MaterialRef& GetMaterial() const { return m_material; }

    Rect& GetRect() const;

    /// The size at which it looks as drawn; as wide as given at most, if one is given.
    virtual Vec2 PreferredSize(float width = 0) const = 0;
    /// `area` is its rectangle in the object's own coordinates.
    virtual void Draw(DrawList& list, const Box& area, int order) = 0;

protected:
    void Shown() override;
    void Hidden() override;
    Paint PaintWith(int order) const;
    Color ColorNow() const;

    Color m_color;
    MaterialRef m_material;

private:
    friend class Control;
    // What the control around it makes of its own colour, which may change and fade all the while.
    float m_light = 1;
    float m_opacity = 1;
    std::optional<Color> m_stateColor;  // in place of it

    BOOST_DESCRIBE_CLASS(Graphic, (Component), (Visible, TakesPresses), (m_color, m_material), ())
};

}  // namespace engine
