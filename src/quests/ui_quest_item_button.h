#pragma once

#include <functional>

#include "engine/scene/tween.h"
#include "engine/ui/button.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"
#include "framework/ui_progress_bar.h"
#include "quests/quest_view.h"

namespace tundrel {

/// One line of the list: a task, how far it is, and its present when it is done. The chosen one has that on the sheet.
class UI_QuestItemButton : public engine::Component {
public:
    void Show(const QuestView& quest, bool isChosen);
    void Fold(std::function<void()> whenGone);  ///< it is done with
    engine::Button& button() const { return *object().Get<engine::Button>(); }
    engine::Ref<engine::Button> ClaimRewardButton;

private:
    void Hidden() override;

    engine::Tween m_claimAnimationSequence;
    engine::Ref<engine::Text> m_words;
    engine::Ref<engine::Image> m_icon, m_paper;
    engine::Ref<engine::Object> m_ring;
    engine::Ref<UI_ProgressBar> m_bar;
    engine::Ref<engine::Rect> m_title, m_track;

    BOOST_DESCRIBE_CLASS(UI_QuestItemButton, (engine::Component), (ClaimRewardButton), (),
                         (m_words, m_icon, m_paper, m_ring, m_bar, m_title, m_track))
};

}  // namespace tundrel
