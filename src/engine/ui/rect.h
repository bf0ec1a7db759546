#pragma once

#include <array>
#include <optional>

#include "engine/base/math.h"
#include "engine/scene/object.h"

namespace engine {

class Canvas;
class Graphic;

/// The place of an element: a rectangle that hangs on its parent's rectangle.
/// Each side of it is tied to an anchor, a fraction of the parent from 0,0 (lower left) to 1,1 (upper right).
///
/// In a layout: `<Rect anchor="1,1" pivot="1,1" position="-12,-12" size="200,60"/>` sits in the upper right corner,
/// `<Rect margins="12,8,12,8"/>` fills the parent but for left, top, right and bottom.
class Rect : public Component {
public:
    Rect();

    Vec2 AnchorMin() const { return m_anchorMin; }
    Vec2 AnchorMax() const { return m_anchorMax; }
    void SetAnchors(Vec2 min, Vec2 max);
    void SetAnchor(Vec2 both) { SetAnchors(both, both); }
    Vec2 Pivot() const { return m_pivot; }
    void SetPivot(Vec2 pivot);

    /// The pivot's place, seen from the anchors.
    Vec2 Position() const;
    void SetPosition(Vec2 position);

    /// Always up to date, also on hidden panels.
    Vec2 Size() const;
    void SetSize(Vec2 size);
    void SetWidth(float width) { SetSize({width, Size().y}); }
    void SetHeight(float height) { SetSize({Size().x, height}); }
    /// Fills the parent but for these margins: left, top, right, bottom.
    void Fill(Vec4 margins = Vec4(0));

    Box Local() const;                           ///< seen from the object itself: the pivot is 0,0
    std::array<Vec3, 4> WorldCorners() const;    ///< lower left, upper left, upper right, lower right
    /// From pixels of the screen to the element's own coordinates.
    std::optional<Vec2> FromScreen(Vec2 point) const;
    Vec2 ToScreen(Vec2 local) const;
    Vec2 ScreenCenter() const;
    bool ContainsScreenPoint(Vec2 point) const;

    Ref<Rect> ParentRect() const;
    Ref<Canvas> GetCanvas() const;

    /// Something that a layout around it counts with has changed: a text, a sprite, a visible child.
    void Touch();

private:
    friend struct LayoutPass;
    friend class Graphic;

    void Shown() override;
    void Hidden() override;

    Vec2 m_anchorMin{0.5f}, m_anchorMax{0.5f};
    Vec2 m_pivot{0.5f};
    Vec2 m_position{0};
    Vec2 m_grow{100};              // size beyond what the anchors span
};

}  // namespace engine
