#pragma once

#include <vector>

#include "engine/base/shared.h"
#include "engine/scene/tween.h"
#include "engine/ui/button.h"
#include "engine/ui/text.h"
#include "farm/jobs/job_table.h"
#include "farm/rooms/capabilities.h"

namespace tundrel {

class Building;
class UI_RoomActionAdSpeedButton;
class UI_RoomActionInstantButton;

/// Rises over the farm for the chosen room: its name, and all that can be done with it. The room says what it can.
class UI_RoomActionBar : public engine::Component {
public:
    void UpdateUI(const engine::Shared<Building>& selectedRoom);  ///< none: nothing can be done
    const engine::Shared<Building>& SelectedRoom() const { return m_currentSelectedRoom; }
    void LeaveUnlessFor(const engine::Shared<Building>& room) const;  ///< its paper slides out, whatever comes next

    // What the buttons do
    void OnInfoButtonClick();
    void OnProduceButtonClick();
    void OnUpgradeButtonClick();
    void OnInstantButtonClick(int idx);
    void OnUseButtonClick(int actionID);
    void BlockClick();  ///< the tap that chose the room does nothing else

    // Guided steps point at these
    engine::Ref<engine::Object> InfoButton, ProduceButton, UpgradeButton;
    std::vector<engine::Ref<UI_RoomActionInstantButton>> InstantButtons;  // for each job, by its place
    std::vector<engine::Ref<engine::Object>> UseButtons;

private:
    void Created() override;
    void Shown() override;
    void Hidden() override;
    void Rise();
    void Refresh() {
        if (object().IsActive()) UpdateUI(m_currentSelectedRoom);
    }
    void ShowName(const Building& room);
    void SetProduceUI();
    bool ShowJobs();  // false if none of them runs
    void ShowFilm(bool isAnyRunning);
    void SetUseableRoomUI();
    void FitIn();

    RoomInfo m_info;
    engine::Ref<IProduce> m_produceBuilding;
    engine::Ref<IUpgradeable> m_upgradeable;
    engine::Ref<IUseableRoom> m_useableRoom;
    engine::Shared<Building> m_currentSelectedRoom;
    engine::Shared<Building> m_shownRoom;  // tapped once more, it leaves its paper where it is
    int m_hiddenIn = -1;                   // frame
    std::vector<IDRef> m_ProcessIdRefs;
    engine::Tween m_rise;

    engine::Ref<UI_RoomActionAdSpeedButton> AdSpeedButton;
    engine::Vec2 m_padding_roomNameBackground{16, 0};
    engine::Ref<engine::Text> RoomName, RoomLevel;
    engine::Ref<engine::Rect> m_roomNameParentPanel, m_paper, m_window, m_buttons;

    BOOST_DESCRIBE_CLASS(UI_RoomActionBar, (engine::Component),
                         (InfoButton, ProduceButton, UpgradeButton, InstantButtons, UseButtons), (),
                         (AdSpeedButton, m_padding_roomNameBackground, RoomName, RoomLevel, m_roomNameParentPanel,
                          m_paper, m_window, m_buttons))
};

}  // namespace tundrel
