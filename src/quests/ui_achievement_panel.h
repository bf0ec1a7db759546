#pragma once

#include <vector>

#include "engine/scene/tween.h"
#include "engine/ui/button.h"
#include "engine/ui/image.h"
#include "engine/ui/list.h"
#include "engine/ui/text.h"
#include "framework/ui_progress_bar.h"
#include "quests/achievement_manager.h"
#include "quests/quest_view.h"

namespace tundrel {

/// One medal of the list: how far it is, and a small one for each step that was collected.
class AchievementButton : public engine::Component {
public:
    void InitAchievement(const AchEle& element, const QuestView& view, bool isChosen);
    void HopStep(int step);  ///< it is new

private:
    engine::Ref<engine::Text> m_title;
    engine::Ref<engine::Image> m_icon, m_paper;
    engine::Ref<engine::Object> m_ring;
    engine::Ref<UI_ProgressBar> m_ProgressBar;
    std::vector<engine::Ref<engine::Image>> m_steps;

    BOOST_DESCRIBE_CLASS(AchievementButton, (engine::Component), (), (),
                         (m_title, m_icon, m_paper, m_ring, m_ProgressBar, m_steps))
};

/// All medals, on the third tab of the tasks. The chosen one stands on the sheet beside them.
class UI_AchievementPanel : public engine::Component {
public:
    void InitPanel();
    void ClaimChosen();

private:
    void Created() override;
    void Shown() override { InitPanel(); }
    void Choose(int index);
    void ChooseWaiting();
    void ShowSheet();
    engine::Ref<engine::Object> OnGetItemByIndex(engine::RecyclingList& list, int index);

    std::vector<AchEle> m_elements;  // in the order of the table
    int m_selected = 0;
    engine::Ref<engine::RecyclingList> AllMedals;

    BOOST_DESCRIBE_CLASS(UI_AchievementPanel, (engine::Component), (), (), (AllMedals))
};

}  // namespace tundrel
