#pragma once

#include <vector>

#include "engine/ui/button.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"
#include "framework/ui_progress_bar.h"
#include "quests/quest_view.h"
#include "ui/characters/widgets/character_stage.h"
#include "ui/characters/widgets/ui_pick_button.h"

namespace tundrel {

/// The paper beside a list of tasks or medals: somebody who works on the chosen one, what it brings, and what one can
/// do about it. In a lesson `QuestLog/GoToButton` is the way to the first task.
class QuestSheet : public engine::Component {
public:
    void Show(const QuestView& quest, bool hasWay);
    engine::Ref<engine::Button> GoToButton, ClaimRewardButton;

private:
    void Created() override;
    void Hidden() override { m_helperIndex = -1; }
    void ShowFeast(bool on);
    void ShowHelper(const std::string& quest);

    int m_helperIndex = -1;
    engine::Ref<engine::Text> m_title, m_words, m_feastWords;
    engine::Ref<engine::Image> m_thing;
    engine::Ref<UI_ProgressBar> m_bar;
    engine::Ref<AlpacaUIRendererBehavior> m_helper;
    std::vector<engine::Ref<UI_PickButton>> rewardButtons;
    engine::Ref<engine::Object> m_reward;  // around them
    engine::Ref<engine::Object> m_feast;   // behind what a whole chapter was for

    BOOST_DESCRIBE_CLASS(QuestSheet, (engine::Component), (GoToButton, ClaimRewardButton), (),
                         (m_title, m_words, m_feastWords, m_thing, m_bar, m_helper, rewardButtons, m_reward, m_feast))
};

}  // namespace tundrel
