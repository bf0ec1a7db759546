#pragma once

#include <vector>

#include "engine/ui/button.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"
#include "farm/base_grid_system.h"
#include "framework/ui_panel.h"
#include "ui/characters/widgets/speaker_stage.h"

namespace tundrel {

/// A room that was taken out and waits below the farm.
class UI_BaseEdit_RoomButton : public engine::Component {
public:
    void ButtonSetup(const BaseGridSystem::EditorDeleteCopy& taken);
    void OnButtonClick();  ///< now it is put down somewhere

private:
    engine::Shared<Building> m_Building;
    std::vector<int> CombinedRooms;

    engine::Ref<engine::Text> ButtonText, SizeType;
    engine::Ref<engine::Image> PreviewImage;
    BOOST_DESCRIBE_CLASS(UI_BaseEdit_RoomButton, (engine::Component), (), (), (ButtonText, SizeType, PreviewImage))
};

/// The farm's rooms are taken out, split and put down elsewhere. As long as this is open the grid shows a copy of the
/// farm; only the last button changes the farm itself.
class UI_BaseEditing : public UIPanel {
public:
    void OnSubmitButtonClick();
    void OnCancelButtonClick();
    void OnRemoveRoomButtonClick();
    void OnSplitRoomButtonClick();

    // What hints point at
    engine::Ref<engine::Button> RemoveRoomButton;
    std::vector<engine::Ref<UI_BaseEdit_RoomButton>> m_roomButtons;

private:
    void Created() override;
    void Shown() override;
    void Hidden() override;
    void LateFrame() override;
    void SetRemoveButtonLogic(const EventArgs& room);
    void DisableRemoveButtons();
    void Act(bool split);
    void setRoomButtons();
    void setStateEventLogic(int state);
    engine::Routine setBottomEditBar(bool isPlacing);

    GridId m_selectedGridID;  // 0 means none
    RoomId m_selectedRoomID;

    engine::Ref<engine::Button> SplitRoomButton, SubmitButton;
    engine::Ref<engine::Object> m_choices, bottomEditBar, m_rooms, m_free;
    engine::Ref<UI_BaseEdit_RoomButton> m_roomButton;
    engine::Ref<SpeakerStage> m_sam;
    BOOST_DESCRIBE_CLASS(UI_BaseEditing, (UIPanel), (RemoveRoomButton), (),
                         (SplitRoomButton, SubmitButton, m_choices, bottomEditBar, m_rooms, m_free, m_roomButton,
                          m_sam))
};

}  // namespace tundrel
