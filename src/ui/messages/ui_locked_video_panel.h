#pragma once

#include <functional>

#include "engine/ui/image.h"
#include "engine/ui/text.h"
#include "framework/ui_panel.h"

namespace tundrel {

class EventArgs;

/// Where no film can be had, the player waits for his reward in good company.
class UI_LockedVideoPanel : public UIPanel {
public:
    static constexpr float WaitingTime = 30;  ///< seconds

    void init(const EventArgs& args);
    void CompleteVideo();  ///< does nothing before the time is over

private:
    engine::Routine Countdown();

    std::function<void()> m_completedVideo;
    bool Locked = true;
    engine::Color LockedXColor, ClickableXColor;
    engine::Ref<engine::Text> TimedText;
    engine::Ref<engine::Image> CloseXText;

    BOOST_DESCRIBE_CLASS(UI_LockedVideoPanel, (UIPanel), (), (), (LockedXColor, ClickableXColor, TimedText, CloseXText))
};

}  // namespace tundrel
