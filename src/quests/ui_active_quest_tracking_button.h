#pragma once

#include "engine/scene/tween.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"
#include "quests/quest_claims.h"
#include "quests/quest_manager.h"

namespace tundrel {

/// The one thing to do, in the middle of the near bank; its end is the list it comes from. When it is done, somebody
/// says thanks and shows what he gives. While a room is chosen, the list alone stands beside what can be done with it.
class UI_ActiveQuestTrackingButton : public engine::Component {
public:
    void CheckQuestState();
    void ClickOnTrackedQuest();

private:
    void Created() override;
    void Shown() override;
    void Frame() override;
    void CheckUpdate();
    void Show(const QuestContainer& quest);
    void ShowGifts(const quest_claims::Items& rewards);
    void ShowList(bool isDone);
    void SayWords(const std::string& words, bool isDone);
    void Arrive(float later = 0);

    engine::Ref<QuestManager> m_questManager;
    QuestContainer m_quest;
    engine::Tween m_arrival;
    bool m_isAside = false;

    engine::Ref<engine::Object> m_tracked, m_giver, m_gift, m_secondGift, m_line, m_listPaper, m_roomActionBar;
    engine::Ref<engine::Text> m_nameText;
    engine::Ref<engine::Image> m_picture, m_paper;

    BOOST_DESCRIBE_CLASS(UI_ActiveQuestTrackingButton, (engine::Component), (), (),
                         (m_tracked, m_giver, m_gift, m_secondGift, m_line, m_listPaper, m_roomActionBar, m_nameText,
                          m_picture, m_paper))
};

}  // namespace tundrel
