#pragma once

#include <string>
#include <vector>

#include "engine/ui/button.h"
#include "engine/ui/text.h"

namespace engine {

/// On or off. Of those with a common group exactly one is on.
class Toggle : public Control {
public:
    Calls<bool> OnChange;    ///< also when code changes it, but never without a change

    bool IsOn() const { return m_on; }
    void SetOn(bool on);

    void OnPointer(const PointerEvent& event) override;
    bool Takes(PointerEvent::Kind kind) const override;

private:
    void ShowState() override;

    bool m_on = false;
    Ref<Object> m_mark;      // seen while it is on
    Ref<Object> m_offMark;   // seen while it is off
    Ref<Object> m_group;     // the toggles below this object exclude each other
};

/// A value that a finger moves along a line.
class Slider : public Control {
public:
    Calls<float> OnChange;

    float Value() const { return m_value; }
    void SetValue(float value);
    void SetRange(float min, float max);

    void OnPointer(const PointerEvent& event) override;
    bool Takes(PointerEvent::Kind kind) const override;

private:
    void ShowState() override;
    void MoveTo(Vec2 screenPoint);

    float m_min = 0, m_max = 1, m_value = 0;
    bool m_whole = false;
    Ref<Rect> m_bar;         // its width follows the value
    Ref<Rect> m_handle;
};

/// One of several options; its value is the position in the list.
class Dropdown : public Control {
public:
    Calls<int> OnChange;

    int Value() const { return m_value; }
    void SetValue(int value);
    void SetOptions(std::vector<std::string> options);
    const std::vector<std::string>& Options() const { return m_options; }
    bool IsOpen() const;
    void Open();
    void Close();

    void OnPointer(const PointerEvent& event) override;
    bool Takes(PointerEvent::Kind kind) const override;

private:
    void Hidden() override;
    void ShowState() override;

    std::vector<std::string> m_options;
    int m_value = 0;
    Ref<Text> m_label;
    Ref<Object> m_list;      // hidden until it is opened
    Ref<Object> m_option;    // the template of one row in it
};

/// How far something has come.
class ProgressBar : public Component {
public:
    float Value() const { return m_value; }
    void SetValue(float value);          ///< 0 to 1
    void SetText(const std::string& text);

private:
    void Shown() override;

    float m_value = 0;
    Ref<Rect> m_bar;
    Ref<Text> m_label;
};

}  // namespace engine
