#pragma once

#include "engine/scene/tween.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"
#include "quests/quest_manager.h"
#include "ui/framework/ui_progress_bar.h"

namespace tundrel {

/// Beside the farm's button for tasks: the one that the player works on. It says its name when it is new, and then only
/// how far it is.
class UI_ActiveQuestTrackingButton : public engine::Component {
public:
    void CheckQuestState();
    void ClickOnTrackedQuest();

private:
    void Created() override;
    void Shown() override;
    void CheckUpdate();
    void Show(const QuestContainer& quest);
    void SayName();
    void RollUp();
    void SlideIn();
    void HopWhileDone();

    engine::Ref<QuestManager> m_questManager;
    QuestContainer m_quest;
    bool m_saysName = false;
    engine::Tween m_slide;

    engine::Ref<engine::Object> m_tracked, m_name, m_tick;
    engine::Ref<engine::Text> m_nameText, m_state;
    engine::Ref<engine::Image> m_picture, m_paper;
    engine::Ref<UI_ProgressBar> m_bar;

    BOOST_DESCRIBE_CLASS(UI_ActiveQuestTrackingButton, (engine::Component), (), (),
                         (m_tracked, m_name, m_tick, m_nameText, m_state, m_picture, m_paper, m_bar))
};

}  // namespace tundrel
