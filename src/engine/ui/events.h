#pragma once

#include <boost/describe/class.hpp>
#include <functional>
#include <string>
#include <utility>
#include <vector>

#include "engine/base/math.h"
#include "engine/scene/object.h"

namespace engine {

/// What a finger or the mouse does to an element.
struct PointerEvent {
    enum class Kind {
        Enter,
        Exit,  ///< told to everybody at and above the element
        Down,
        Up,
        Click,
        DragReady,  ///< a press that may become a drag; told to everybody who may get it
        DragBegin,
        Drag,
        DragEnd,
        Drop,  ///< something was let go here
        Scroll,
        Submit,  ///< Return, or the phone's "done"; only to the element with the focus
        Cancel   ///< Escape, or a press elsewhere; the same
    };

    Kind kind = Kind::Down;
    Vec2 position{0};  ///< pixels from the lower left
    Vec2 delta{0};     ///< since the last frame; for Scroll the steps of the wheel
    Vec2 pressPosition{0};
    int finger = 0;
    int clicks = 1;             ///< 2 for the second press on one element within 0.3 s
    Ref<Object> pressed;        ///< the topmost element under the press
    Ref<Object> dragged;        ///< who receives the drag
    bool wasCancelled = false;  ///< the system took the finger away: let go without doing anything
};

/// Whoever takes pointer events: a component has this beside its other bases. An event goes to the nearest object, at
/// or above the element under the pointer, with components that take its kind: to all of those.
class PointerTarget {
public:
    virtual ~PointerTarget() = default;
    virtual bool Takes(PointerEvent::Kind kind) const = 0;
    virtual void OnPointer(const PointerEvent& event) = 0;
    /// Is a drag in this direction meant for it? Else one above may have it: a shelf that lies in a list that stands.
    virtual bool WantsDrag(Vec2 way) const { return true; }
    /// Does it run along by itself? A press on anything in it then only stops it.
    virtual bool Glides() const { return false; }
};

/// Pointer events for code that lives elsewhere.
class PointerEvents : public Component, public PointerTarget {
public:
    using Call = std::function<void(const PointerEvent&)>;
    void On(PointerEvent::Kind kind, Call call) { m_calls.emplace_back(kind, std::move(call)); }
    void Clear() { m_calls.clear(); }

    bool Takes(PointerEvent::Kind kind) const override;
    void OnPointer(const PointerEvent& event) override;

private:
    std::vector<std::pair<PointerEvent::Kind, Call>> m_calls;
    BOOST_DESCRIBE_CLASS(PointerEvents, (Component), (), (), ())
};

namespace ui {

/// Asked before any element gets a press, with the topmost element under it. False: nobody gets it.
/// Releases are never asked about.
void SetPressGate(std::function<bool(Object& topmost)> mayPress);
/// Asked before a press may become a drag.
void SetDragGate(std::function<bool(Object& topmost)> mayDrag);

/// All elements under a point of the screen, the topmost first. With a root only those of canvases at or below it.
/// What is hidden now is under no point.
std::vector<Ref<Object>> ElementsAt(Vec2 point, const Object* root = nullptr);
/// The one that a press there would meet, or none.
Ref<Object> TopmostAt(Vec2 point);
/// The one that a finger there means: a control that it only just misses gets the press, too. See FingerSize.
Ref<Object> MeantAt(Vec2 point);
/// No control is smaller than this for a finger, in pixels of this screen, however small it is drawn.
float FingerSize();
/// Is the first finger, or else the mouse, over an element?
bool IsPointerOverElement();

/// Tells the elements what the fingers do. The application calls it after input::BeginFrame.
void HandlePointer();

/// Who gets Submit and Cancel; nobody has it unless he takes it. Who loses it gets Cancel.
void SetFocus(Ref<Component> target);
Ref<Component> Focus();

/// Can a finger press this element now? Else the reason, for scripts and tests: "is hidden", "lies below Shop/Shade".
std::string WhyNotPressable(const Object& element);

}  // namespace ui
}  // namespace engine
