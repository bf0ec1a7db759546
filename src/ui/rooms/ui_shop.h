#pragma once

#include <string>
#include <vector>

#include "data/enums.h"
#include "engine/ui/controls.h"
#include "engine/ui/scroll_view.h"
#include "engine/ui/text.h"
#include "framework/ui_panel.h"

namespace tundrel {

class UI_BuildingButton;

enum class Shopfilter : int { Farmhouse, Barn };  // Barn: what stands on the fields

/// The catalogue of rooms. What can be built now comes first, then what is still locked.
class UI_Shop : public UIPanel {
public:
    void Init(int shopfilter, bool hideNavigationBar);  ///< -1: the side that was seen last
    void ChangeFilter(int newFilter);
    void ClickOnPremium();

    engine::Ref<UI_BuildingButton> GetElementByIndex(int index) const { return m_buildingButtonPool.at(index); }
    const std::vector<engine::Ref<UI_BuildingButton>>& GetAllElements() const { return m_buildingButtonPool; }

    Shopfilter selectedFilter = Shopfilter::Farmhouse, lastselectedFilter = Shopfilter::Barn;

private:
    void Created() override;
    void Shown() override;
    void createButtonPool();
    void UpdateUI();
    void HangPlans(const std::vector<engine::Ref<UI_BuildingButton>>& locked);
    void updateAvailableBuildingIndicator();

    std::vector<std::string> m_types;  // of the buttons, one by one
    std::vector<engine::Ref<UI_BuildingButton>> m_buildingButtonPool;

    engine::Ref<UI_BuildingButton> BuildingButtonTemplate;
    engine::Ref<engine::Object> SpawnTransform, m_plans, m_filterPanel, m_barnBuildingsIndicator,
        m_farmhouseBuildingsIndicator;
    engine::Ref<engine::ScrollView> m_list;
    std::vector<engine::Ref<engine::Toggle>> m_filterButton;

    BOOST_DESCRIBE_CLASS(UI_Shop, (UIPanel), (), (),
                         (BuildingButtonTemplate, SpawnTransform, m_plans, m_filterPanel, m_barnBuildingsIndicator,
                          m_farmhouseBuildingsIndicator, m_list, m_filterButton))
};

}  // namespace tundrel
