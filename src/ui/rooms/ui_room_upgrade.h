#pragma once

#include <vector>

#include "engine/ui/controls.h"
#include "engine/ui/image.h"
#include "farm/rooms/room_improvements.h"
#include "ui/rooms/upgrade_screen.h"

namespace tundrel {

class UI_UpgradeInfoOffice;

/// One improvement of a room: what it is worth now, and what the next step changes.
class UI_SubupgradeButton : public engine::Component {
public:
    void Show(const Improvement& improvement);
    void Select(bool on);

private:
    engine::Ref<engine::Object> Unlocked, IsLocked, LevelBadge, Selection, m_done;
    engine::Ref<engine::Image> SubgradeImage, m_paper;
    engine::Ref<engine::Text> LevelText, m_words, m_hint, m_now, m_more;
    BOOST_DESCRIBE_CLASS(UI_SubupgradeButton, (engine::Component), (), (),
                         (Unlocked, IsLocked, LevelBadge, Selection, m_done, SubgradeImage, m_paper, LevelText, m_words,
                          m_hint, m_now, m_more))
};

/// What can be improved about a room, each for its own price. When all of it is done, the way to the room's next level
/// opens. The office has wishes instead.
class UI_RoomUpgrade : public UpgradeScreen {
public:
    void init(const engine::Shared<Building>& selectedRoom);

    void SwitchToRoomUpgrade();
    void ClosePanel();  ///< back to the improvements, and from them to the farm
    void UpgradeRoom();
    void InstantUpgrade() { UpgradeScreen::InstantUpgrade(); }
    void ClickOnFirstHQRequirement();
    void ClickOnRoomHQRequirement();

    void SelectSlot(int slot, bool isInit);
    void Subupgrade();  ///< buys the chosen one's next step
    void ShowMaxSlotUpgraded();

private:
    void UpdateUI() override;
    void TellWhatIsNeeded() const override;
    void ShowView(bool ofTheRoom);
    void ShowNeed();
    void MakeButtons();
    void SetProgressBar();
    void ShowGoal();
    void UpdateSubgradeInfo();
    int NextToImprove() const;  // after the chosen one, in the same room

    std::vector<Improvement> m_improvements;
    std::vector<engine::Ref<UI_SubupgradeButton>> uI_SubupgradeButtons;
    int currentSelected = -1;
    bool IsMaxSubs = false, m_showsRoom = false;

    engine::Ref<engine::Text> DescriptionText, BarValue, SubgradeCostText, RequieredHQLevelText, m_goalLevel,
        m_goalWords, m_goalValue;
    engine::Ref<engine::Image> SubgradeCostImage;
    engine::Ref<engine::ProgressBar> ProgressBar;
    engine::Ref<engine::Object> m_goal, m_steps, m_slots, SpawnTransform, m_slotTemplate, m_need, SubgradeImproveButton,
        SubgradeMaxButton, RoomSwitchButton;
    engine::Ref<UI_UpgradeInfoOffice> m_unlocks;

    BOOST_DESCRIBE_CLASS(UI_RoomUpgrade, (UpgradeScreen), (), (),
                         (DescriptionText, BarValue, SubgradeCostText, RequieredHQLevelText, m_goalLevel, m_goalWords,
                          m_goalValue, m_goal, SubgradeCostImage, ProgressBar, m_steps, m_slots, SpawnTransform,
                          m_slotTemplate, m_need, SubgradeImproveButton, SubgradeMaxButton, RoomSwitchButton,
                          m_unlocks))
};

}  // namespace tundrel
