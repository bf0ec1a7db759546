/*
 * Shows an amount as text and as a filled bar. The setters store the amount and write the text at
 * once; the bar either follows at once or, in real time mode, is moved by Frame.
 */
#include "framework/ui_progress_bar.h"

#include <algorithm>

#include "engine/base/clock.h"
#include "engine/base/log.h"
#include "engine/scene/type.h"
#include "framework/cost_text.h"

namespace tundrel {

static const engine::KnownType<UI_ProgressBar> known;

// The cast avoids whole-number division: 3 of 4 gives 0.75, not 0.
static float Share(int current, int max) { return max == 0 ? 0 : float(current) / float(max); }

void UI_ProgressBar::initBar(int current, int max, bool updateInRealtime) {
    m_currentFillValue = current;
    m_maxFillValue = max;
    // Must be set before updateFillAmount, which reads it to decide whether to move the bar.
    m_updateInRealTime = updateInRealtime;
    updateFillAmount(current, max, false);
}

void UI_ProgressBar::updateFillAmount(int current, int max, bool showMaximumText) {
    if (max == 0) engine::log::Error("Invalid maxAmount Value");
    std::string text = ShortAmount(current);
    if (showMaximumText) text += " / " + ShortAmount(max);
    Bar().SetText(text);
    if (!m_updateInRealTime) Bar().SetValue(Share(current, max));
}

void UI_ProgressBar::SetFillAmountIncremental(int increment, bool showMaximumText) {
    // Adding stops at the maximum: 8 plus 5 of 10 gives 10.
    SetFillAmountAbsolut(std::min(m_currentFillValue + increment, m_maxFillValue), showMaximumText);
}

void UI_ProgressBar::SetFillAmountAbsolut(int amount, bool showMaximumText) {
    m_currentFillValue = amount;
    updateFillAmount(amount, m_maxFillValue, showMaximumText);
}

/// While it grows, the bar swells a little.
void UI_ProgressBar::Frame() {
    if (!m_updateInRealTime) return;
    const float target = std::clamp(Share(m_currentFillValue, m_maxFillValue), 0.0f, 1.0f), now = Bar().Value();
    // Only growth is gradual; a smaller share is taken over at once.
    const float next = now < target ? std::min(target, now + flillSpeed * engine::clock::Delta()) : target;
    Bar().SetValue(next);
    object().SetScale({1, next < target ? 1.1f : 1.0f, 1});
}

}  // namespace tundrel
