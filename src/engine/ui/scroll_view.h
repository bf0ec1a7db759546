#pragma once

#include <boost/describe/class.hpp>

#include "engine/scene/calls.h"
#include "engine/ui/events.h"
#include "engine/ui/rect.h"

namespace engine {

/// Its children are seen and pressed only inside its rectangle.
class Mask : public Component {
private:
    void Shown() override;
    void Hidden() override;
    BOOST_DESCRIBE_CLASS(Mask, (Component), (), (), ())
};

/// A window on a larger content that a finger drags. It glides on when let go and springs back at its ends.
class ScrollView : public Component, public PointerTarget {
public:
    Calls<Vec2> OnScroll;  ///< with the new place

    /// 0,0 shows the lower left, 1,1 the upper right. Where all fits in it is 0,1.
    Vec2 Place() const;
    /// A content that was refilled in the same call is laid out first.
    void SetPlace(Vec2 place);

    void SetAxes(bool horizontal, bool vertical);
    bool IsVertical() const { return m_vertical; }
    void StopGliding() { m_speed = Vec2(0); }
    bool IsDragged() const { return m_dragged; }

    Rect& Content() const { return *m_content; }
    Box ContentBox() const;  ///< in the window's own coordinates
    /// Scrolls as little as needed to show an element of the content whole.
    void Reveal(const Rect& element);

    bool Takes(PointerEvent::Kind kind) const override;
    void OnPointer(const PointerEvent& event) override;
    bool WantsDrag(Vec2 way) const override;
    bool Glides() const override;

private:
    friend class RecyclingList;
    void Hidden() override;
    void LateFrame() override;
    Vec2 Overhang() const;
    void Move(Vec2 by);

    bool m_horizontal = false;
    bool m_vertical = true;
    Ref<Rect> m_content;

    bool m_dragged = false;
    Vec2 m_speed{0};                         // units a second
    Vec2 m_draggedBy{0};                     // in this frame
    Vec2 m_contentSize{0}, m_windowSize{0};  // in the frame before

    BOOST_DESCRIBE_CLASS(ScrollView, (Component), (), (), (m_horizontal, m_vertical, m_content))
};

}  // namespace engine
