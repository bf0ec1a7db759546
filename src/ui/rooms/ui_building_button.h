#pragma once

#include <string>

#include "data/enums.h"
#include "engine/ui/button.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"

namespace tundrel {

/// A look into a type of room, its name and what it is for.
class RoomOnCard : public engine::Component {
public:
    void Show(const std::string& roomType);

private:
    engine::Ref<engine::Text> m_name, m_words;
    engine::Ref<engine::Image> m_room, m_things;
    engine::Ref<engine::Rect> m_picture, m_roofs;  // roofs: where high cards show them, too

    BOOST_DESCRIBE_CLASS(RoomOnCard, (engine::Component), (), (),
                         (m_name, m_words, m_room, m_things, m_picture, m_roofs))
};

/// A type of room in the catalogue: what it is for and costs, or why it can't be built yet.
class UI_BuildingButton : public engine::Component {
public:
    std::string m_roomType;
    BuildingType SelectedSide{};  // where the best place for stairs is looked for

    bool InitButton(const std::string& roomType);  ///< true when it can be built now
    void PressBuild();
    void SetPressable(bool on);
    int GetCompareValue() const;  ///< locked ones stand in this order
    bool IsLast() const;          ///< of its kind, and it stands

private:
    void ShowLock();
    void ShowPrice();
    bool TellLock() const;
    void Place() const;

    engine::Ref<engine::Text> RequieredHQLevelText, BuildingTimeText, BuildingCapText, AlpacaCoinCostText, WoodCostText,
        MetalCostText;
    engine::Ref<engine::Object> LockedPanel, UnlockedPanel, m_tint, m_lines, m_tick;
    engine::Ref<engine::Image> m_paper, m_capIcon;
    engine::Ref<engine::Button> m_build;

    BOOST_DESCRIBE_CLASS(UI_BuildingButton, (engine::Component), (), (),
                         (RequieredHQLevelText, BuildingTimeText, BuildingCapText, AlpacaCoinCostText, WoodCostText,
                          MetalCostText, LockedPanel, UnlockedPanel, m_tint, m_lines, m_tick, m_paper, m_capIcon,
                          m_build))
};

}  // namespace tundrel
