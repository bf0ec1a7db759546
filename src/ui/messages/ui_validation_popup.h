#pragma once

#include <functional>
#include <optional>

#include "engine/ui/text.h"
#include "framework/ui_panel.h"

namespace tundrel {

class EventArgs;

/// Asks whether the player is sure, and runs at most once what was prepared. It can also show what he gets for it, and
/// offer twice as much for watching a film.
class UI_ValidationPopup : public UIPanel {
public:
    void init(const EventArgs& args);

    void SubmitAction();
    void SubmitWithAdAction();
    void CancelAction();

private:
    void Confirm(std::function<void()> action);

    std::function<void()> m_validationAction;      // taken out when it is used or given up
    int m_question = 0;                            // counts them: a film may end long after its question
    std::optional<engine::Vec3> m_particleTarget;  // where the reward flies; none: into the bag

    engine::Ref<engine::Object> m_panel_msg, m_panel_withReward, m_adRewardSetting;
    engine::Ref<engine::Text> m_messageText, m_messageText_withReward, m_amountText_wReward, m_okButtonText,
        m_cancelButtonText;
    engine::Ref<engine::Rect> m_card;

    BOOST_DESCRIBE_CLASS(UI_ValidationPopup, (UIPanel), (), (),
                         (m_panel_msg, m_panel_withReward, m_adRewardSetting, m_messageText, m_messageText_withReward,
                          m_amountText_wReward, m_okButtonText, m_cancelButtonText, m_card))
};

}  // namespace tundrel
