#pragma once

#include <optional>
#include <vector>

#include "engine/ui/controls.h"
#include "engine/ui/scroll_view.h"
#include "framework/ui_panel.h"
#include "quests/quest_manager.h"
#include "quests/quest_sheet.h"
#include "quests/ui_quest_item_button.h"
#include "quests/way_to_the_chest.h"

namespace tundrel {

/// The list of tasks: the chapter's, today's, and medals. The chosen one stands on the sheet beside it, and is the one
/// that the farm shows.
class UI_QuestLog : public UIPanel {
public:
    static constexpr int POOLAMOUNT = 12;
    enum Tab { Story, Daily, Medals };

    bool ScrollToCompleted = false;  ///< opens where something can be collected

    void getActiveQuests();  ///< fills the list anew
    void ChangeCategory(int newCategory);
    void SelectQuest(int index);
    void CompleteQuestValue(int index);
    void CompleteSelectedQuest();
    void OpenAt(Tab tab) { m_opensAt = tab; }  ///< next time
    void Celebrate(const quest_claims::Items& paid);
    QuestSheet& Sheet() const { return *m_sheet; }
    void GotoQuestTarget();
    void OpenChest();  ///< that of the chapter, or the one for scrolls; what is in it while it is closed
    void CloseChest();

private:
    std::optional<Tab> m_opensAt;
    void Created() override;
    void Shown() override;
    void Resumed() override;
    void Hidden() override;
    void GoWhereSomethingWaits();
    void FindQuests();
    void ShowRows();
    void ShowChest();
    void ShowWay();
    void UpdateIndicator();
    void Collect(int index, const QuestContainer& quest);
    void FinishClaim();
    void LetFly(const quest_claims::Items& rewards);
    void SetPurse(bool on);
    void ShowPurse(const quest_claims::Items& rewards);
    QuestManager& Manager() { return *m_questManager; }
    QuestProgress& Progress() { return m_questManager->GetQuestProgress(); }
    bool IsChapterEnd() const;

    engine::Ref<QuestManager> m_questManager;
    std::vector<engine::Ref<UI_QuestItemButton>> m_rows;  // as many as may ever be needed; the first ones are shown
    std::vector<QuestContainer> m_quests;
    std::vector<QuestView> m_views;
    int m_tab = Story, m_selected = 0;
    bool m_isClaiming = false;  // a row goes: nothing else is taken until then
    bool m_isStoryClaimed = false;
    bool m_hasClaimed = false;  // since it was opened

    std::vector<engine::Ref<engine::Toggle>> CategoryButtons;
    std::vector<engine::Ref<engine::Object>> m_badges;
    engine::Ref<engine::ScrollView> m_list;
    engine::Ref<engine::Object> m_medals, m_foot, m_empty, m_chestRing, m_purse;
    engine::Ref<engine::Text> m_farmNameTitle, PhaseText, m_emptyText, m_chestText;
    engine::Ref<engine::Image> m_chestSign, m_chestImage, m_wayImage;
    engine::Ref<UI_ProgressBar> m_chestBar, m_wayBar;
    engine::Ref<WayToTheChest> m_way;
    engine::Ref<QuestSheet> m_sheet;

    BOOST_DESCRIBE_CLASS(UI_QuestLog, (UIPanel), (), (),
                         (CategoryButtons, m_badges, m_list, m_medals, m_foot, m_empty, m_chestRing, m_purse,
                          m_farmNameTitle, PhaseText, m_emptyText, m_chestText, m_chestSign, m_chestImage, m_wayImage,
                          m_chestBar, m_wayBar, m_way, m_sheet))
};

}  // namespace tundrel
