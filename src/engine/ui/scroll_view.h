#pragma once

#include "engine/ui/calls.h"
#include "engine/ui/events.h"
#include "engine/ui/rect.h"

namespace engine {

/// Its children are seen and pressed only inside its rectangle.
class Mask : public Component {
private:
    void Shown() override;
    void Hidden() override;
};

/// A window on a larger content that a finger drags. It glides on when let go and springs back at its ends.
class ScrollView : public Component, public PointerTarget {
public:
    Calls<Vec2> OnScroll;

    /// 0,0 shows the lower left, 1,1 the upper right. Where all fits in, it is 1.
    Vec2 Place() const;
    /// Takes a refilled content into account in the same call.
    void SetPlace(Vec2 place);
    void SetAxes(bool horizontal, bool vertical);
    bool IsHorizontal() const { return m_horizontal; }
    bool IsVertical() const { return m_vertical; }
    void StopGliding() { m_speed = Vec2(0); }
    bool IsDragged() const { return m_dragged; }

    Rect& Content() const;
    /// Scrolls as little as needed to show an element whole.
    void Reveal(const Rect& element);

    bool Takes(PointerEvent::Kind kind) const override;
    void OnPointer(const PointerEvent& event) override;

private:
    void Hidden() override;
    void LateFrame() override;
    Vec2 Overhang(Vec2 position) const;
    void MoveContent(Vec2 position);

    bool m_horizontal = false, m_vertical = true;
    bool m_dragged = false;
    Vec2 m_speed{0};
    Ref<Rect> m_content;
};

}  // namespace engine
