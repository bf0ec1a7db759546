#include "ui/rooms/ui_shop.h"

#include <algorithm>

#include "core/calls.h"
#include "core/event_bus.h"
#include "core/lessons.h"
#include "economy/open_shop.h"
#include "engine/scene/type.h"
#include "engine/ui/layout.h"
#include "farm/rooms/building_rules.h"
#include "framework/panel_event.h"
#include "framework/panel_example.h"
#include "framework/ui_input_controller.h"
#include "items/inventory.h"
#include "ui/rooms/ui_building_button.h"
#include "ui/ui_director.h"

namespace tundrel {

using namespace engine;

namespace {

const auto known = KnownType<UI_Shop>().Call<&UI_Shop::ClickOnPremium>();

const PanelEvent<UI_Director> opens(EventName::OpenBuildingUI, [](UI_Director& ui, const EventArgs& args) {
    ui.ShopUIPanel->Init(args[0].valueInt, args[0].valueBool);
    ui.Open(ui.ShopUIPanel);
});
const PanelExample example("Shop", [] { Bus::TriggerEventGeneric(EventName::OpenBuildingUI, {EventArg{}}); });

BuildingType SideOf(Shopfilter filter) {
    return filter == Shopfilter::Barn ? BuildingType::Field : BuildingType::Farmhouse;
}

}  // namespace

void UI_Shop::Created() {
    for (int i = 0; i < int(m_filterButton.size()); ++i)
        m_filterButton[i]->OnChange.Add([this, i](bool on) {
            if (on && i != int(selectedFilter)) ChangeFilter(i);
        });
    Bus::StartListening(EventName::UpdateUI, this, &UI_Shop::UpdateUI);
    Bus::StartIDListening(EventName::ChangeShopFilter, this, &UI_Shop::ChangeFilter);
}

void UI_Shop::Shown() {
    Inventory::QueueAction(*this, [this] { UpdateUI(); });
    ShowHud(false);
}

void UI_Shop::createButtonPool() {
    for (const auto category : {BuildingCategory::Production, BuildingCategory::Ressource, BuildingCategory::Support})
        for (const auto& type : Inventory::Instance().GetBuildingTypeByCategory(category)) {
            Object& button = BuildingButtonTemplate->object().Copy(SpawnTransform.Get());
            button.SetName(type.Name);
            m_types.push_back(type.Name);
            m_buildingButtonPool.push_back(button.Get<UI_BuildingButton>());
        }
}

void UI_Shop::Init(int shopfilter, bool hideNavigationBar) {
    m_filterPanel->SetActive(!hideNavigationBar);
    ChangeFilter(shopfilter == -1 ? int(selectedFilter) : shopfilter);
}

void UI_Shop::ChangeFilter(int newFilter) {
    if (newFilter < 0 || newFilter >= int(m_filterButton.size())) return;
    selectedFilter = Shopfilter(newFilter);
    m_filterButton[newFilter]->SetOn(true);
    UpdateUI();
    const bool isBarn = selectedFilter == Shopfilter::Barn;
    if (isBarn) Tell(Trigger::TRIGGERBARNFILTERBUILDBUTTON);
    Tell(isBarn ? HintStep::TRIGGERBARNFILTERBUILDBUTTON : HintStep::TRIGGERHOUSEFILTERBUILDBUTTON);
    m_list->SetPlace({0, 1});
}

void UI_Shop::UpdateUI() {
    if (m_buildingButtonPool.empty()) createButtonPool();
    m_list->SetAxes(!IsTaught(), false);
    const auto& allowed = UIInputControllerBehaviour::AllowedBuildingRoomTarget;
    std::vector<Ref<UI_BuildingButton>> available, locked;
    for (std::size_t i = 0; i < m_types.size(); ++i) {
        const auto& button = m_buildingButtonPool[i];
        const auto side = Inventory::Instance().GetBuildingType(m_types[i]);
        const bool isListed = side == SideOf(selectedFilter) || side == BuildingType::Both;
        button->object().SetActive(isListed);
        if (!isListed) continue;
        button->SelectedSide = SideOf(selectedFilter);
        (button->InitButton(m_types[i]) ? available : locked).push_back(button);
        button->SetPressable(allowed.empty() || std::ranges::count(allowed, m_types[i]));
    }
    int place = 0;
    for (const auto& button : available) {
        button->object().SetParent(SpawnTransform.Get());
        button->object().SetIndex(place++);
    }
    std::ranges::stable_sort(locked, {},
                             [](const auto& button) { return std::pair(button->IsLast(), button->GetCompareValue()); });
    HangPlans(locked);
    updateAvailableBuildingIndicator();
    lastselectedFilter = selectedFilter;
}

/// Two below each other, and then to the right.
void UI_Shop::HangPlans(const std::vector<Ref<UI_BuildingButton>>& locked) {
    const auto grid = m_plans->Get<Grid>();
    grid->Columns = std::max(1, int(locked.size() + 1) / 2);
    m_plans->Get<Rect>()->SetWidth((grid->Cell.x + grid->Spacing) * float(grid->Columns) - grid->Spacing);
    m_plans->SetActive(!locked.empty());
    m_plans->SetIndex(SpawnTransform->ChildCount() - 1);
    int place = 0;
    for (std::size_t row : {0, 1})
        for (std::size_t i = row; i < locked.size(); i += 2) {
            locked[i]->object().SetParent(m_plans.Get());
            locked[i]->object().SetIndex(place++);
        }
    Object& spare = *m_plans->Find("Spare");
    spare.SetActive(locked.size() % 2 == 1);
    spare.SetIndex(m_plans->ChildCount() - 1);
}

void UI_Shop::updateAvailableBuildingIndicator() {
    const std::pair<Ref<Object>, BuildingType> badges[] = {{m_barnBuildingsIndicator, BuildingType::Field},
                                                           {m_farmhouseBuildingsIndicator, BuildingType::Farmhouse}};
    for (const auto& [badge, side] : badges) {
        const int left = RoomsLeftToBuild(side);
        badge->SetActive(left > 0);
        badge->GetInChildren<Text>(true)->SetText(std::to_string(left));
    }
}

void UI_Shop::ClickOnPremium() {
    Tell(HintStep::TRIGGEROTHERFILTERBUILDBUTTON);
    OpenPremiumShop({ShopLayer::Diamonds, ShopLayer::AllLayer}, "Shop Button");
}

}  // namespace tundrel
