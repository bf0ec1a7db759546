#pragma once

#include "engine/ui/controls.h"

namespace tundrel {

/// Counts on a bar: "12 / 40". Stands beside the kit's bar, whose fill jumps to the value or glides there.
class UI_ProgressBar : public engine::Component {
public:
    int m_currentFillValue = 0, m_maxFillValue = 0;

    void initBar(int current, int max, bool updateInRealtime);
    void updateFillAmount(int current, int max, bool showMaximumText);
    void SetFillAmountIncremental(int increment, bool showMaximumText);
    void SetFillAmountAbsolut(int amount, bool showMaximumText);

private:
    void Frame() override;
    engine::ProgressBar& Bar() const { return *object().Get<engine::ProgressBar>(); }

    bool m_updateInRealTime = false;
    float flillSpeed = 3;  // whole bars per second

    BOOST_DESCRIBE_CLASS(UI_ProgressBar, (engine::Component), (), (), (flillSpeed))
};

}  // namespace tundrel
