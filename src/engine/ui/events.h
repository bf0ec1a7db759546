#pragma once

#include <functional>
#include <vector>

#include "engine/scene/object.h"

namespace engine {

/// What a finger or the mouse does to an element.
struct PointerEvent {
    enum class Kind { Enter, Exit, Down, Up, Click, DragBegin, Drag, DragEnd, Drop, Scroll, Submit, Cancel };

    Kind kind = Kind::Down;
    Vec2 position{0};            ///< pixels from the lower left
    Vec2 delta{0};               ///< since the last frame; for Scroll what the wheel turned
    Vec2 pressPosition{0};
    int finger = 0;
    int clicks = 1;              ///< 2 for the second click on one element within 0.3 s
    Ref<Object> pressed;         ///< the topmost element under the press
    Ref<Object> dragged;         ///< who receives the drag; for Drop what was dropped
    bool wasCancelled = false;   ///< the system took the finger away
};

/// Whoever takes pointer events. An event goes to the nearest of these at or above the element under the pointer.
class PointerTarget {
public:
    virtual ~PointerTarget() = default;
    /// Which events it takes; others go on to the elements above.
    virtual bool Takes(PointerEvent::Kind kind) const = 0;
    virtual void OnPointer(const PointerEvent& event) = 0;
};

/// Pointer events for game code that is no element itself.
class PointerEvents : public Component, public PointerTarget {
public:
    using Call = std::function<void(const PointerEvent&)>;
    void On(PointerEvent::Kind kind, Call call);
    void Clear();

    bool Takes(PointerEvent::Kind kind) const override;
    void OnPointer(const PointerEvent& event) override;

private:
    std::vector<std::pair<PointerEvent::Kind, Call>> m_calls;
};

namespace ui {

/// Asked before any element gets a press, with the topmost element under it. False: nobody gets it.
void SetPressGate(std::function<bool(Object& topmost)> mayPress);
/// Asked before a press can become a drag; releases and clicks are not asked about.
void SetDragGate(std::function<bool(Object& topmost)> mayDrag);

/// All elements under a point of the screen, the topmost first. With a root only those of the canvases below it.
std::vector<Ref<Object>> ElementsAt(Vec2 point, const Object* root = nullptr, bool withHidden = false);
bool IsOverElement(Vec2 point);

/// Tells the elements what the fingers do. The application calls it after input::BeginFrame.
void HandlePointer();

/// Presses and releases an element in one call, as a finger on its middle would. False if it can't be pressed.
bool Press(Object& element);

}  // namespace ui
}  // namespace engine
