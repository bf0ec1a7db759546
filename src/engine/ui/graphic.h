#pragma once

#include "engine/base/math.h"
#include "engine/ui/rect.h"

namespace engine {

class Material;
struct UiPainter;

/// What an element shows. Each one fills the rectangle of its object.
class Graphic : public Component {
public:
    const Color& GetColor() const { return m_color; }
    void SetColor(const Color& color) { m_color = color; }
    void SetAlpha(float alpha) { m_color.a = alpha; }

    /// Its own copy of a material; none is the plain one.
    void SetMaterial(std::shared_ptr<Material> material) { m_material = std::move(material); }
    const std::shared_ptr<Material>& GetMaterial() const { return m_material; }

    /// Off: presses go through to what lies below.
    bool TakesPresses() const { return m_presses; }
    void SetTakesPresses(bool on) { m_presses = on; }

    Rect& GetRect() const;

    /// The size at which it looks as drawn.
    virtual Vec2 PreferredSize() const { return Vec2(0); }
    virtual void Paint(UiPainter& painter) = 0;

protected:
    void Shown() override;
    void Hidden() override;

    Color m_color;
    bool m_presses = true;
    std::shared_ptr<Material> m_material;

    BOOST_DESCRIBE_CLASS(Graphic, (Component), (), (m_color, m_presses), ())
};

}  // namespace engine
