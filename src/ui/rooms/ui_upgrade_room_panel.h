#pragma once

#include <functional>
#include <vector>

#include "data/building_tables.h"
#include "data/costs.h"
#include "economy/requirements.h"
#include "engine/base/shared.h"
#include "engine/ui/button.h"
#include "engine/ui/text.h"
#include "farm/rooms/capabilities.h"
#include "ui/framework/ui_panel.h"

namespace tundrel {

class Building;
class UI_InfoBarBehavior;
class UI_UpgradeInfoOffice;

/// A room, or a whole group of them, on its way to the next level: what that brings, takes and costs.
class UI_UpgradeRoomPanel : public UIPanel {
public:
    void init(const engine::Shared<Building>& room);

    void onUpgradeButtonClick();
    void onInstantButtonClick();
    void ClickOnGotoButton();  ///< to what is in the way

    /// Leads the player to something that the next office asks for. Set by the hints; unset, all of it is listed.
    static std::function<void(const BaseUpgradeRequirement&)> GotoHQRequirement;

private:
    void Created() override;
    void Shown() override { UpdateUI(); }
    void UpdateUI();
    void ShowNeed();
    void ShowValues();
    CostModul Cost(bool justPayDiamonds) const;
    const BuildingInfoData& NextLevel() const;
    bool IsOffice() const;
    bool IsLastLevel() const;
    bool MayBegin() const;
    bool CheckRoomRunningStates() const;
    void TellWhatIsNeeded() const;
    void TellStart(uint level, int diamonds, bool couldPay) const;

    engine::Shared<Building> m_currentSelectedRoom;
    bool m_hasReqLevel = false;

    engine::Ref<engine::Text> NameText, DescriptionText, RequieredHQLevelText, UpgradeTimeText, InstantCostText,
        AlpacaCoinCostText, WoodCostText, MetalCostText;
    engine::Ref<engine::Object> m_MiddleReqBanner, InteractionModul, m_bill;
    engine::Ref<engine::Button> UpgradeButton, m_instantButton;
    std::vector<engine::Ref<UI_InfoBarBehavior>> m_values;
    engine::Ref<UI_UpgradeInfoOffice> m_OfficeUpgradePanel;

    BOOST_DESCRIBE_CLASS(UI_UpgradeRoomPanel, (UIPanel), (), (),
                         (NameText, DescriptionText, RequieredHQLevelText, UpgradeTimeText, InstantCostText,
                          AlpacaCoinCostText, WoodCostText, MetalCostText, m_MiddleReqBanner, InteractionModul, m_bill,
                          UpgradeButton, m_instantButton, m_values, m_OfficeUpgradePanel))
};

}  // namespace tundrel
