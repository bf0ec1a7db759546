#pragma once

#include <vector>

#include "engine/ui/controls.h"
#include "engine/ui/image.h"
#include "farm/rooms/room_improvements.h"
#include "ui/rooms/upgrade_screen.h"

namespace tundrel {

class UI_UpgradeInfoOffice;

/// One improvement of a room: its picture and how far it is.
class UI_SubupgradeButton : public engine::Component {
public:
    void Init(const Improvement& improvement);
    void UpdateButton(int newLevel);
    void Select(bool on);

private:
    engine::Ref<engine::Object> Unlocked, IsLocked, LevelBadge, Selection;
    engine::Ref<engine::Image> SubgradeImage;
    engine::Ref<engine::Text> LevelText;
    BOOST_DESCRIBE_CLASS(UI_SubupgradeButton, (engine::Component), (), (),
                         (Unlocked, IsLocked, LevelBadge, Selection, SubgradeImage, LevelText))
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
    void UpdateSubgradeInfo();
    int NextToImprove() const;  // after the chosen one, in the same room

    std::vector<Improvement> m_improvements;
    std::vector<engine::Ref<UI_SubupgradeButton>> uI_SubupgradeButtons;
    int currentSelected = -1;
    bool IsMaxSubs = false, m_showsRoom = false;

    engine::Ref<engine::Text> NameText, LevelText, NextLevelText, BarValue, FeatureName, FeatureText, FeatureChange,
        SubgradeCostText, RequieredHQLevelText;
    engine::Ref<engine::Image> FeatureImage, SubgradeCostImage;
    engine::Ref<engine::ProgressBar> ProgressBar;
    engine::Ref<engine::Object> m_slots, SpawnTransform, m_slotTemplate, m_feature, m_levels, m_need,
        SubgradeImproveButton, SubgradeMaxButton, RoomSwitchButton;
    engine::Ref<UI_UpgradeInfoOffice> m_unlocks;

    BOOST_DESCRIBE_CLASS(UI_RoomUpgrade, (UpgradeScreen), (), (),
                         (NameText, LevelText, NextLevelText, BarValue, FeatureName, FeatureText, FeatureChange,
                          SubgradeCostText, RequieredHQLevelText, FeatureImage, SubgradeCostImage, ProgressBar, m_slots,
                          SpawnTransform, m_slotTemplate, m_feature, m_levels, m_need, SubgradeImproveButton,
                          SubgradeMaxButton, RoomSwitchButton, m_unlocks))
};

}  // namespace tundrel
