#pragma once

#include <boost/describe/class.hpp>
#include <cmath>
#include <string>
#include <vector>

#include "engine/ui/button.h"
#include "engine/ui/text.h"

namespace engine {

/// On or off. Of the toggles below a common group only one is on, and a tap on that one leaves it on.
class Toggle : public Control {
public:
    Calls<bool> OnChange;  ///< also when code changes it, but never without a change

    bool IsOn() const { return m_on; }
    void SetOn(bool on);

    bool Takes(PointerEvent::Kind kind) const override;
    void OnPointer(const PointerEvent& event) override;

private:
    void ShowState() override;

    bool m_on = false;
    bool m_grouped = false;  // the group is the parent of its object
    Ref<Object> m_onMark;    // seen while it is on
    Ref<Object> m_offMark;   // seen while it is off
    Ref<Object> m_onWords;   // what it says only while it is on
    Ref<Text> m_label;
    Color m_onColor{0, 0, 0, 0};  // of the label while it is on

    BOOST_DESCRIBE_CLASS(Toggle, (Control), (), (),
                         (m_on, m_grouped, m_onMark, m_offMark, m_onWords, m_label, m_onColor))
};

/// A value that a finger moves along a line.
class Slider : public Control {
public:
    Calls<float> OnChange;  ///< also when code changes it, but never without a change

    float Value() const { return m_value; }
    void SetValue(float value);
    void SetRange(float min, float max);

    bool Takes(PointerEvent::Kind kind) const override;
    void OnPointer(const PointerEvent& event) override;
    /// A finger that goes up or down means the list around it.
    bool WantsDrag(Vec2 way) const override { return std::abs(way.x) >= std::abs(way.y); }

private:
    void ShowState() override;

    float m_min = 0, m_max = 1, m_value = 0;
    bool m_whole = false;  // whole numbers only
    Ref<Rect> m_bar;       // reaches from the left to the value
    Ref<Rect> m_handle;

    BOOST_DESCRIBE_CLASS(Slider, (Control), (), (), (m_min, m_max, m_value, m_whole, m_bar, m_handle))
};

/// One of several options; its value is the position in the list.
class Dropdown : public Control {
public:
    Calls<int> OnChange;  ///< also when code changes it, but never without a change

    int Value() const { return m_value; }
    void SetValue(int value);
    const std::vector<std::string>& Options() const { return m_options; }
    void SetOptions(std::vector<std::string> options);

    bool IsOpen() const { return m_list && m_list->IsActiveSelf(); }
    void Open();
    void Close();

    bool Takes(PointerEvent::Kind kind) const override;
    void OnPointer(const PointerEvent& event) override;

private:
    void Hidden() override;
    void ShowState() override;
    void FitList();

    std::vector<std::string> m_options;
    int m_value = 0;
    Ref<Text> m_label;
    Ref<Object> m_list;    // hidden until it is opened
    Ref<Object> m_option;  // a hidden row in it: the template of all others
    Ref<Object> m_mark;    // in that row: only the chosen one shows it

    BOOST_DESCRIBE_CLASS(Dropdown, (Control), (), (), (m_options, m_value, m_label, m_list, m_option, m_mark))
};

/// How far something has come.
class ProgressBar : public Component {
public:
    float Value() const { return m_value; }
    void SetValue(float value);  ///< 0 to 1
    void SetText(const std::string& text);

private:
    void Shown() override { SetValue(m_value); }

    float m_value = 0;
    Ref<Rect> m_bar;
    Ref<Text> m_label;

    BOOST_DESCRIBE_CLASS(ProgressBar, (Component), (), (), (m_value, m_bar, m_label))
};

}  // namespace engine
