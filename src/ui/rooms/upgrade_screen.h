#pragma once

#include <optional>
#include <vector>

#include "data/building_tables.h"
#include "data/costs.h"
#include "engine/base/shared.h"
#include "engine/ui/button.h"
#include "engine/ui/text.h"
#include "farm/rooms/capabilities.h"
#include "farm/rooms/room_comfort.h"
#include "framework/ui_panel.h"
#include "ui/rooms/ui_info_bar_behavior.h"
#include "ui/rooms/ui_room_places.h"

namespace tundrel {

class Building;

/// What all screens share that bring a room, or its whole group, to the next level: price, time, and the two ways to
/// begin.
class UpgradeScreen : public UIPanel {
public:
    const engine::Shared<Building>& Room() const { return m_currentSelectedRoom; }

protected:
    void Created() override;
    void Shown() override { UpdateUI(); }
    void Hidden() override { m_toCome.reset(); }
    virtual void UpdateUI();
    void ShowName();                            ///< with its level and the next one, which glimmers in the room
    void ShowValues(bool on);                   ///< what the next level brings
    virtual void TellWhatIsNeeded() const = 0;  ///< the office is too small, or wishes for something
    /// The same in a line: an office's first wish, and how many more there are.
    void WriteNeed(engine::Object& need, engine::Text& words) const;

    void UpgradeRoom();     ///< takes its time
    void InstantUpgrade();  ///< for diamonds

    CostModul Cost(bool justPayDiamonds) const;
    const BuildingInfoData& NextLevel() const;
    IUpgradeable* Upgradeable() const;  ///< null while it doesn't stand
    bool IsOffice() const;
    bool IsLastLevel() const;
    bool HasOffice() const;  ///< that the next level asks for

    engine::Shared<Building> m_currentSelectedRoom;
    engine::Ref<engine::Rect> m_levels;
    engine::Ref<engine::Text> NameText, LevelText, NextLevelText, UpgradeTimeText, InstantCostText, AlpacaCoinCostText,
        WoodCostText, MetalCostText;
    engine::Ref<engine::Object> m_bill, m_nextLevel;
    engine::Ref<UI_RoomPlaces> m_places;
    engine::Ref<engine::Button> UpgradeButton, m_instantButton;
    std::vector<engine::Ref<UI_InfoBarBehavior>> m_values;

private:
    const char* WhyNotNow() const;  ///< a message; none if it may begin
    bool MayBegin() const;
    void TellStart(uint level, int diamonds, bool couldPay) const;

    std::optional<ComfortsToCome> m_toCome;

    BOOST_DESCRIBE_CLASS(UpgradeScreen, (UIPanel), (),
                         (m_levels, NameText, LevelText, NextLevelText, UpgradeTimeText, InstantCostText,
                          AlpacaCoinCostText, WoodCostText, MetalCostText, m_bill, m_nextLevel, m_places, UpgradeButton,
                          m_instantButton, m_values),
                         ())
};

}  // namespace tundrel
