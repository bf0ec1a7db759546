#pragma once

#include <array>
#include <boost/describe/class.hpp>
#include <limits>
#include <optional>
#include <string_view>
#include <vector>

#include "engine/base/math.h"
#include "engine/scene/object.h"

namespace engine {

class Canvas;
class Graphic;

/// What a rectangle hangs on: a point or a box of its parent, from 0,0 (lower left) to 1,1 (upper right).
struct Anchors {
    Vec2 min{0.5f}, max{0.5f};
    bool operator==(const Anchors&) const = default;
};
bool FromText(std::string_view text, Anchors& value);  ///< "x,y" for a point, "left,bottom,right,top" for a box

struct Margins {
    float left = 0, top = 0, right = 0, bottom = 0;
    Vec2 Both() const { return {left + right, top + bottom}; }
};
bool FromText(std::string_view text, Margins& value);  ///< "left,top,right,bottom", or one number for all

/// The place of an element: a rectangle that hangs on its parent's rectangle. In a layout:
///
///     <Rect anchor="1,1" pivot="1,1" position="-12,-12" size="200,60"/>    sits in the upper right corner
///     <Rect margins="12,8,12,8"/>                    fills the parent but for left, top, right and bottom
///     <Rect anchor="0,0,1,0" pivot="0.5,0" size="-24,60"/>    a foot: 60 high, 24 narrower than the parent
class Rect final : public Component {
public:
    Vec2 AnchorMin() const { return Settled().m_anchor.min; }
    Vec2 AnchorMax() const { return Settled().m_anchor.max; }
    void SetAnchors(Vec2 min, Vec2 max);
    void SetAnchor(Vec2 point) { SetAnchors(point, point); }
    Vec2 Pivot() const { return m_pivot; }
    void SetPivot(Vec2 pivot);

    /// The pivot's place, seen from the anchors.
    Vec2 Position() const;
    void SetPosition(Vec2 position);

    /// Always up to date, also on hidden panels.
    Vec2 Size() const;
    float Width() const { return Size().x; }
    float Height() const { return Size().y; }
    void SetSize(Vec2 size);
    void SetWidth(float width) { SetSize({width, Size().y}); }
    void SetHeight(float height) { SetSize({Size().x, height}); }
    /// Fills the parent but for these margins.
    void Fill(Margins margins = {});

    Box Local() const;                         ///< seen from the object itself: the pivot is 0,0
    Box InParent() const;                      ///< seen from the parent, as long as it is not scaled or turned
    std::array<Vec3, 4> WorldCorners() const;  ///< lower left, upper left, upper right, lower right
    /// From pixels of the screen to the element's own coordinates; none where the camera sees only its edge.
    std::optional<Vec2> FromScreen(Vec2 point) const;
    Vec2 ToScreen(Vec2 local) const;
    Vec2 ScreenCenter() const { return ToScreen(Local().center()); }
    bool ContainsScreenPoint(Vec2 point) const;  ///< strictly: its edge does not count

    Rect* ParentRect() const;
    Canvas* GetCanvas() const;  ///< the nearest one around it

    /// Something that a layout around it counts with has changed: a text, a picture, a size.
    void Touch();

private:
    friend class Canvas;
    friend class Graphic;
    friend class Mask;
    friend struct ElementWalk;

    void Created() override { Place(); }  // before all others, who may remember where they rest
    void Shown() override;

    const Rect& Settled() const;
    void Place() const;
    void PlaceChildren() const;
    void PlaceAll() const;
    Vec2 AnchorPoint() const;
    void NoticeMove() const;
    Box LocalIn(Vec2 parentSize) const;

    static constexpr float Unset = std::numeric_limits<float>::quiet_NaN();

    mutable Anchors m_anchor;
    mutable Vec2 m_position{0};
    mutable Vec2 m_size{100};          // beyond what the anchors span
    mutable Margins m_margins{Unset};  // hold as long as nothing above was written since they were last applied
    struct Filled {
        Anchors anchor;
        Vec2 position{0}, size{100};
    };
    mutable Filled m_filled;
    Vec2 m_pivot{0.5f};

    mutable Vec2 m_placedAt{0};        // where the object was put; it may have been moved since
    mutable bool m_isPlaced = false;   // by its anchors, at least once
    std::vector<Graphic*> m_graphics;  // shown ones on the same object
    Canvas* m_canvas = nullptr;        // shown on the same object
    bool m_clips = false;

    BOOST_DESCRIBE_CLASS(Rect, (Component), (), (),
                         (m_anchor, m_position, m_size, m_margins, m_filled, m_pivot, m_placedAt))
};

}  // namespace engine
