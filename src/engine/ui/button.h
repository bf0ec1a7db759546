#pragma once

#include <string>

#include "engine/ui/calls.h"
#include "engine/ui/events.h"
#include "engine/ui/image.h"

namespace engine {

/// An element that can be switched off and shows whether it is pressed: no lip, a little lower and darker.
class Control : public Component, public PointerTarget {
public:
    bool IsInteractable() const { return m_interactable; }
    void SetInteractable(bool on);
    bool IsPressed() const { return m_pressed; }
    /// The picture that shows the state; without one it is the image on the same object.
    Ref<Image> TargetImage() const;

    bool Takes(PointerEvent::Kind kind) const override;
    void OnPointer(const PointerEvent& event) override;

protected:
    void Shown() override;
    void Hidden() override;
    virtual void ShowState();

    bool m_interactable = true;
    bool m_pressed = false;
    Ref<Image> m_target;
    Ref<Rect> m_face;                 // what sinks with the press: label and icon
    std::string m_pressedSprite;      // without them the picture is tinted
    std::string m_disabledSprite;
    float m_sink = 4;

private:
    void LookUp();

    std::shared_ptr<const Sprite> m_normal, m_pressedLook, m_disabledLook;
};

class Button : public Control {
public:
    /// Press and release on it. Handlers run in the order in which they came.
    Calls<> OnClick;

    void OnPointer(const PointerEvent& event) override;
    bool Takes(PointerEvent::Kind kind) const override;
    /// What a click does, without a finger.
    void Click();
};

}  // namespace engine
