#pragma once

#include <boost/describe/class.hpp>
#include <string>

#include "engine/scene/calls.h"
#include "engine/scene/tween.h"
#include "engine/ui/events.h"
#include "engine/ui/image.h"

namespace engine {

/// An element that can be switched off and shows whether it is pressed: without a lip, a little lower and darker.
class Control : public Component, public PointerTarget {
public:
    bool IsInteractable() const { return m_interactable; }
    void SetInteractable(bool on);
    /// Looks switched off, but answers: a tap may tell what is missing.
    void SetNotYet(bool on);
    bool IsNotYet() const { return m_notYet; }
    bool IsPressed() const { return m_pressed; }
    /// The picture that shows the state: as the layout says, else the one on the same object.
    Ref<Image> TargetImage() const;

    bool Takes(PointerEvent::Kind kind) const override;
    void OnPointer(const PointerEvent& event) override;

protected:
    void Shown() override;
    void Hidden() override;
    virtual void ShowState();
    /// Another colour than its own, until it is none again.
    static void ShowColor(Graphic& graphic, const Color* color);
    bool LooksOff() const { return !m_interactable || m_notYet; }
    void Sound() const;

    bool m_interactable = true;
    bool m_notYet = false;
    std::string m_sound;  // of a touch that does something
    Ref<Image> m_target;
    Ref<Rect> m_face;             // what sinks with the press: label and icon
    std::string m_pressedSprite;  // without these two the picture is tinted
    std::string m_disabledSprite;
    Color m_disabledColor{0, 0, 0, 0};  // of the texts on the face
    float m_sink = 4;

private:
    bool m_pressed = false;
    float m_sunk = 0;

    BOOST_DESCRIBE_CLASS(Control, (Component), (),
                         (m_interactable, m_notYet, m_sound, m_target, m_face, m_pressedSprite, m_disabledSprite,
                          m_disabledColor, m_sink),
                         (m_sunk))
};

class Button : public Control {
public:
    /// Press and release on it. Handlers run in the order in which they came.
    Calls<> OnClick;

    bool Takes(PointerEvent::Kind kind) const override;
    void OnPointer(const PointerEvent& event) override;
    /// What a click does, without a finger; nothing while it is switched off.
    void Click();

private:
    void Hidden() override;
    void Give(bool on);

    Vec3 m_size{1};  // at rest
    Tween m_motion;
    bool m_gives = false;
    std::string m_click;  // what the layout wants called first: an operation of the components around it

    BOOST_DESCRIBE_CLASS(Button, (Control), (), (), (m_click))
};

/// Beside an AudioChannel: there the touches of all controls are heard. Where there is none they are silent.
/// One touch has one answer: what it leads to in the same frame, such as a panel, takes the place of a plain "tap".
class TouchSounds : public Component {
public:
    static void Play(const std::string& sound);

private:
    void Answer(const std::string& sound);

    std::string m_answer;  // the last one
    int m_answeredIn = -1;

    void Shown() override;
    void Hidden() override;
    BOOST_DESCRIBE_CLASS(TouchSounds, (Component), (), (), ())
};

}  // namespace engine
