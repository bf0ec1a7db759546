#pragma once

#include <functional>

#include "engine/ui/controls.h"

namespace tundrel {

/// A bar for experience: it counts up, and each time it is full it empties and goes on with what is left.
class UI_ProgressBarBehavior : public engine::Component {
public:
    using OnFull = std::function<void()>;

    void SetBarValue(float targetValue, float maxValue, bool isAnimated, OnFull onCompleteEvent = {});
    void AddBarValueIncremental(float valueToAdd, float maxValue, bool isAnimated, OnFull onCompleteEvent = {});

    float Value() const { return m_currentTextValue; }
    float Filled() const { return m_currentBarFillPercentage; }

private:
    engine::Routine FillUp(float targetValue, float maxValue, OnFull onCompleteEvent);
    engine::Routine RunTo(float value, float fill, bool countsUp);
    void Show(float value, float fill);

    float m_currentBarFillPercentage = 0, m_currentTextValue = 0;
    engine::RoutineHandle m_filling;
    engine::Ref<engine::ProgressBar> m_bar;

    BOOST_DESCRIBE_CLASS(UI_ProgressBarBehavior, (engine::Component), (), (), (m_bar))
};

}  // namespace tundrel
