/*
 * Shifts a content behind the window of its object, by finger, wheel or call, and lets it glide on
 * and spring back. Overhang measures how far the content stands beyond its ends; each shift goes
 * through Move, which also raises OnScroll. A drag moves the content at once and adds up
 * m_draggedBy. LateFrame makes m_speed of that while the finger is down, and afterwards uses up
 * the overhang or the speed.
 */
#include "engine/ui/scroll_view.h"

#include <algorithm>
#include <cmath>

#include "engine/base/clock.h"
#include "engine/scene/type.h"
#include "engine/ui/canvas.h"
#include "engine/ui/layout.h"

namespace engine {

static const KnownType<Mask> knownMask;
static const KnownType<ScrollView> knownScrollView;

using Kind = PointerEvent::Kind;

namespace {

constexpr float SpeedLeftAfterASecond = 0.1f;
constexpr float StandsBelow = 4;    // units a second
constexpr float GlidesAbove = 120;  // what is slower seems to stand, and its buttons can be pressed
constexpr float SpringsBackPerSecond = 14;
constexpr float UnitsPerWheelStep = 60;

}  // namespace

void Mask::Shown() {
    if (const auto rect = object().Get<Rect>()) rect->m_clips = true;
}

void Mask::Hidden() {
    if (const auto rect = object().Get<Rect>()) rect->m_clips = false;
}

Box ScrollView::ContentBox() const { return m_content->InParent(); }

/// How far the content stands away from where it may stand: to the upper left if it is smaller than the window.
Vec2 ScrollView::Overhang() const {
    // Positive is too far right or up, negative too far left or down, so Move(-Overhang()) brings
    // the content home. In a window from -50 to 50, a content that stands from -50 to 10 gives 10
    // - 50 = -40 and goes up by 40.
    const Box window = object().Get<Rect>()->Local(), content = ContentBox();
    Vec2 over(0);
    if (content.size.x <= window.size.x || content.min.x > window.min.x)
        over.x = content.min.x - window.min.x;
    else if (content.max().x < window.max().x)
        over.x = content.max().x - window.max().x;
    if (content.size.y <= window.size.y || content.max().y < window.max().y)
        over.y = content.max().y - window.max().y;
    else if (content.min.y > window.min.y)
        over.y = content.min.y - window.min.y;
    return over;
}

Vec2 ScrollView::Place() const {
    const Box window = object().Get<Rect>()->Local(), content = ContentBox();
    // What is hidden to the left and below. Of a content 300 high in a window of 100, 200 are
    // hidden; 150 of them below give 0.75. An axis that hides nothing would divide by 0.
    const Vec2 hidden = content.size - window.size, before = window.min - content.min;
    return {hidden.x > 0 ? before.x / hidden.x : 0, hidden.y > 0 ? before.y / hidden.y : 1};
}

void ScrollView::SetPlace(Vec2 place) {
    // A NaN would stay in the position, whatever is added to it later.
    if (glm::any(glm::isnan(place))) return;
    ui::Relayout(m_content->object());
    m_speed = Vec2(0);
    const Box window = object().Get<Rect>()->Local(), content = ContentBox();
    const Vec2 hidden = glm::max(content.size - window.size, Vec2(0));
    // The reverse of Place: with 200 hidden, 0.75 puts the content's lower end 150 below the
    // window's. A place outside 0 to 1 is not clamped here.
    Vec2 target = window.min - hidden * place;
    if (content.size.y < window.size.y) target.y = window.max().y - content.size.y;
    Move(target - content.min);
}

void ScrollView::SetAxes(bool horizontal, bool vertical) {
    m_horizontal = horizontal;
    m_vertical = vertical;
    m_speed *= Vec2(horizontal, vertical);
}

void ScrollView::Move(Vec2 by) {
    if (by == Vec2(0)) return;
    m_content->SetPosition(m_content->Position() + by);
    OnScroll.Raise(Place());
}

void ScrollView::Reveal(const Rect& element) {
    ui::Relayout(m_content->object());
    const auto rect = object().Get<Rect>();
    const auto corners = element.WorldCorners();
    const Mat4 toLocal = glm::inverse(object().WorldMatrix());
    const Vec2 min = Vec2(toLocal * Vec4(corners[0], 1)), max = Vec2(toLocal * Vec4(corners[2], 1));
    const Box window = rect->Local();
    Vec2 by(0);
    for (int axis = 0; axis < 2; ++axis) {
        // For an element that sticks out at both ends the second test overwrites the first: its
        // right or upper end is shown.
        if (min[axis] < window.min[axis]) by[axis] = window.min[axis] - min[axis];
        if (max[axis] > window.max()[axis]) by[axis] = window.max()[axis] - max[axis];
    }
    m_speed = Vec2(0);
    Move(by * Vec2(m_horizontal, m_vertical));
    Move(-Overhang());
}

bool ScrollView::Takes(Kind kind) const {
    return kind == Kind::DragReady || kind == Kind::DragBegin || kind == Kind::Drag || kind == Kind::DragEnd ||
           kind == Kind::Scroll;
}

bool ScrollView::WantsDrag(Vec2 way) const {
    // With a single axis on, only a drag mainly along it is wanted: a vertical list takes 3,-8 but
    // not 8,-3. A tie counts as vertical.
    return m_horizontal == m_vertical || m_horizontal == (std::abs(way.x) > std::abs(way.y));
}

bool ScrollView::Glides() const { return !m_dragged && glm::length(m_speed) > GlidesAbove; }

void ScrollView::OnPointer(const PointerEvent& event) {
    const Vec2 axes(m_horizontal, m_vertical);
    switch (event.kind) {
        case Kind::DragReady:
            return StopGliding();
        case Kind::DragBegin:
            m_dragged = true;
            return;
        case Kind::DragEnd:
            m_dragged = false;
            return;
        case Kind::Scroll:
            // A wheel turns only one way: a list that lies takes it as well.
            Move((m_vertical ? Vec2(0, -event.delta.y) : Vec2(event.delta.y, 0)) * UnitsPerWheelStep * axes);
            return Move(-Overhang() * axes);
        default:
            break;
    }
    if (!m_dragged) return;
    const auto rect = object().Get<Rect>();
    const auto now = rect->FromScreen(event.position), before = rect->FromScreen(event.position - event.delta);
    if (!now || !before) return;
    Vec2 by = (*now - *before) * axes;
    const Vec2 over = Overhang();
    // Equal signs mean a pull further outward. In a window 100 wide, an overhang of 15 halves the
    // step: 1 / (1 + 15 / 15). The way back counts in full.
    for (int axis = 0; axis < 2; ++axis)  // beyond its ends it follows ever less
        if (over[axis] * by[axis] > 0) by[axis] *= 1 / (1 + std::abs(over[axis]) / (0.15f * rect->Size()[axis]));
    m_draggedBy += by;
    Move(by);
}

void ScrollView::Hidden() {
    m_dragged = false;
    m_speed = Vec2(0);
    if (m_content) Move(-Overhang());
}

void ScrollView::LateFrame() {
    if (!m_content) return;
    ui::LayoutChanged();  // what was opened or filled in this frame has its true size from its first picture on
    const Vec2 axes(m_horizontal, m_vertical), content = m_content->Size(), window = object().Get<Rect>()->Size();
    const bool isOther = content != m_contentSize || window != m_windowSize;
    m_contentSize = content;
    m_windowSize = window;
    if (isOther && !m_dragged) Move(-Overhang() * axes);  // only a finger leaves it beyond its ends
    const float time = clock::UnscaledDelta();
    // The drag's way is divided by this time below.
    if (time <= 0) return;
    if (m_dragged) {
        // At 60 frames a second a third of the newest speed is mixed in, from 50 ms on all of it.
        // A resting finger mixes in 0, so a release after a pause hardly glides.
        m_speed = glm::mix(m_speed, std::exchange(m_draggedBy, Vec2(0)) / time, std::min(1.0f, time * 20));
        return;
    }
    m_draggedBy = Vec2(0);
    Vec2 by(0);
    const Vec2 over = Overhang() * axes;
    for (int axis = 0; axis < 2; ++axis) {
        if (over[axis] != 0) {
            // Beyond an end the glide is over. At 60 frames a second each frame takes back about a
            // fifth of the overhang, and the last half unit goes in one step.
            m_speed[axis] = 0;
            by[axis] =
                std::abs(over[axis]) < 0.5f ? -over[axis] : -over[axis] * (1 - std::exp(-time * SpringsBackPerSecond));
        } else if (m_speed[axis] != 0) {
            by[axis] = m_speed[axis] * time;
            // A power of the time, so the frame rate does not matter: 1000 units a second become
            // 100 after one second.
            m_speed[axis] *= std::pow(SpeedLeftAfterASecond, time);
            if (std::abs(m_speed[axis]) < StandsBelow) m_speed[axis] = 0;
        }
    }
    Move(by);
}

}  // namespace engine
