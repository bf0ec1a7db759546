#pragma once

#include <string>

#include "engine/ui/text.h"

namespace tundrel {

struct HikeSaveElement;

/// How long still, over who walks.
class HikeOverlayTimer : public engine::Component {
public:
    void init(int hikeIdx) { m_hikeIndex = hikeIdx; }
    void UpdateTimer();
    void setText(const std::string& text) { m_timerText->SetText(text); }

    static std::string TextOf(const HikeSaveElement& record);  ///< "2h 40m", "Ready!", or the word to set out

private:
    void Frame() override;

    engine::Ref<engine::Text> m_timerText;
    int m_hikeIndex = -1;
    float m_updateTimer = 0;

    BOOST_DESCRIBE_CLASS(HikeOverlayTimer, (engine::Component), (), (), (m_timerText))
};

}  // namespace tundrel
