/*
 * Moves a bar and its number towards a target, at once or over several frames. SetBarValue stops
 * the running routine and starts FillUp, which splits the way into one pass per full bar and lets
 * RunTo move each pass frame by frame. Show is where number and fill change together, so Value and
 * Filled give what is on the bar at that moment, even halfway through.
 */
#include "tools/ui_progress_bar_behavior.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "engine/base/clock.h"
#include "engine/base/numbers.h"
#include "engine/scene/type.h"

namespace tundrel {

using namespace engine;

static const KnownType<UI_ProgressBarBehavior> known;

// A maximum of 0 counts as an empty bar and avoids the division.
static float ShareOf(float value, float maxValue) { return maxValue == 0 ? 0 : value / maxValue; }

void UI_ProgressBarBehavior::Show(float value, float fill) {
    m_currentTextValue = value;
    m_currentBarFillPercentage = fill;
    m_bar->SetValue(fill);
    m_bar->SetText(std::to_string(ToInt(value)));
}

/// Two at a time would pull the bar to and fro, so the last call counts.
void UI_ProgressBarBehavior::SetBarValue(float targetValue, float maxValue, bool isAnimated, OnFull onCompleteEvent) {
    Stop(m_filling);
    // The number stays, but its share is taken anew from this maximum: 50 shown is half of 100 and
    // a quarter of 200.
    Show(m_currentTextValue, ShareOf(m_currentTextValue, maxValue));
    if (isAnimated && object().IsActive())
        m_filling = Start(FillUp(targetValue, maxValue, std::move(onCompleteEvent)));
    else
        Show(targetValue, ShareOf(targetValue, maxValue));
}

void UI_ProgressBarBehavior::AddBarValueIncremental(float valueToAdd, float maxValue, bool isAnimated,
                                                    OnFull onCompleteEvent) {
    // With 80 shown, adding 50 to a bar of 100 makes the target 130: one full pass, then a rest of
    // 30.
    SetBarValue(m_currentTextValue + valueToAdd, maxValue, isAnimated, std::move(onCompleteEvent));
}

/// Each full bar is a pass of its own; the last one ends at the rest.
Routine UI_ProgressBarBehavior::FillUp(float targetValue, float maxValue, OnFull onCompleteEvent) {
    const float share = ShareOf(targetValue, maxValue);
    if (share <= 0) {
        co_await RunTo(targetValue, 0, true);
        co_return Show(targetValue, 0);
    }
    // A target of 250 with a maximum of 100 has share 2.5 and takes three passes: 100, 100 and 50.
    // Exactly 200 also takes three, the last ending at 0; exactly 100 takes one.
    const int passes = share <= 1 ? 1 : int(share) + 1;
    for (int pass = 0; pass < passes; ++pass) {
        const bool isLast = pass == passes - 1;
        if (pass > 0) Show(0, 0);
        const float value = isLast ? targetValue - maxValue * float(pass) : maxValue;
        const float fill = !isLast ? 1 : passes == 1 ? share : std::fmod(share, 1.0f);
        co_await RunTo(value, fill, targetValue >= m_currentTextValue);
        Show(value, fill);
        // Full passes have a fill of exactly 1, so the event comes once for each. A last pass that
        // is full empties the bar afterwards.
        if (fill != 1) continue;
        if (onCompleteEvent) onCompleteEvent();
        if (isLast && value == maxValue) Show(0, 0);
    }
}

Routine UI_ProgressBarBehavior::RunTo(float value, float fill, bool countsUp) {
    constexpr float TEXT_COUNT_SPEED = 1000, BAR_FILL_SPEED = 1;
    // Going up, number and bar must both arrive, each at its own speed. Going down, the bar alone
    // decides, as the clamp below brings the number to the target or under it in the first step.
    const auto isThere = [&] {
        return countsUp ? m_currentTextValue >= value && m_currentBarFillPercentage >= fill
                        : m_currentBarFillPercentage <= fill;
    };
    while (!isThere()) {
        const float way = countsUp ? clock::Delta() : -clock::Delta();
        Show(std::clamp(m_currentTextValue + way * TEXT_COUNT_SPEED, 0.0f, std::max(value, 0.0f)),
             std::clamp(m_currentBarFillPercentage + way * BAR_FILL_SPEED, 0.0f, countsUp ? fill : 1.0f));
        co_await NextFrame();
    }
}

}  // namespace tundrel
