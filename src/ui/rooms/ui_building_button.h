#pragma once

#include <string>

#include "data/enums.h"
#include "engine/ui/button.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"

namespace tundrel {

/// A type of room in the catalogue: what it is for and costs, or why it can't be built yet.
class UI_BuildingButton : public engine::Component {
public:
    std::string m_roomType;
    BuildingType SelectedSide{};  // where the best place for stairs is looked for

    bool InitButton(const std::string& roomType);  ///< true when it can be built now
    void PressBuild();
    void SetPressable(bool on);
    int GetCompareValue() const;  ///< locked ones stand in this order

private:
    void ShowPicture();
    void ShowLock();
    void ShowPrice();
    bool TellLock() const;
    void Place() const;

    engine::Ref<engine::Text> m_buttonText, m_DescriptionText, RequieredHQLevelText, BuildingTimeText, BuildingCapText,
        AlpacaCoinCostText, WoodCostText, MetalCostText;
    engine::Ref<engine::Object> LockedPanel, UnlockedPanel;
    engine::Ref<engine::Image> m_BgImage, m_room, m_things, m_capIcon;
    engine::Ref<engine::Rect> m_picture, m_roofs;
    engine::Ref<engine::Button> m_build;

    BOOST_DESCRIBE_CLASS(UI_BuildingButton, (engine::Component), (), (),
                         (m_buttonText, m_DescriptionText, RequieredHQLevelText, BuildingTimeText, BuildingCapText,
                          AlpacaCoinCostText, WoodCostText, MetalCostText, LockedPanel, UnlockedPanel, m_BgImage,
                          m_room, m_things, m_capIcon, m_picture, m_roofs, m_build))
};

}  // namespace tundrel
