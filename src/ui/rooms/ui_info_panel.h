#pragma once

#include <string>
#include <vector>

#include "engine/ui/image.h"
#include "engine/ui/text.h"
#include "engine/ui/text_input.h"
#include "farm/rooms/capabilities.h"
#include "framework/ui_panel.h"

namespace tundrel {

class UI_InfoBarBehavior;
class UI_RoomPlaces;
class UI_RoomStaff;
class UI_UpgradeInfoOffice;

/// All about a room: what it is there for, what it is good at, and who works there. In the office the farm gets its
/// name.
class UI_InfoPanel : public UIPanel {
public:
    void SetInformation(const RoomInfo& room);

private:
    void Created() override;
    void Shown() override;
    void Hidden() override;
    engine::Routine Refresh();
    void ShowValues();
    void ShowDescription();
    void ShowNextLevel(bool isOffice);
    void ShowWhoLivesHere();
    void OnNameChanged(const std::string& name);

    RoomInfo m_roomInfo;
    std::string originName;  // the last one that was accepted

    engine::Ref<engine::Text> NameText, m_level, DescriptionText, m_aboutText, m_nextLevelText, m_nextLevelStar;
    engine::Ref<engine::Image> m_aboutPicture;
    engine::Ref<engine::Rect> m_levels;
    engine::Ref<engine::Object> m_nextLevel, m_freeShelf, m_about;
    engine::Ref<UI_RoomPlaces> m_places;
    engine::Ref<UI_UpgradeInfoOffice> m_opens;
    std::vector<engine::Ref<UI_InfoBarBehavior>> m_values;
    engine::Ref<UI_RoomStaff> m_staff;
    engine::Ref<engine::TextInput> m_farmName;

    BOOST_DESCRIBE_CLASS(UI_InfoPanel, (UIPanel), (), (),
                         (NameText, m_level, DescriptionText, m_aboutText, m_nextLevelText, m_nextLevelStar,
                          m_aboutPicture, m_levels, m_nextLevel, m_freeShelf, m_about, m_places, m_opens, m_values,
                          m_staff, m_farmName))
};

}  // namespace tundrel
