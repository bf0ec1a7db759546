#pragma once

#include <string>
#include <vector>

#include "data/costs.h"
#include "engine/ui/button.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"
#include "farm/jobs/crafting_jobs.h"
#include "framework/ui_panel.h"

namespace tundrel {

class UI_CraftingQueue;
class UI_UseableSmallInventoryBehavior;

/// Tricks for the market: which ones can be made and what they take, the bag that holds nine of them, and the two that
/// go along.
class UI_UseableCrafting : public UIPanel {
public:
    static constexpr int MaxPossibleProduceableSlot = 9;  ///< in the bag and on the line together

    void initUsableCrafting(const engine::Shared<Building>& room);
    bool IsUnLocked(const std::string& type) const;

    void ChangeSelection(int direction);
    void ClickOnCraft() { CraftNewUseable(m_types.at(selectedIndex)); }
    void InstantAllClick();
    void PressInfoButton();

private:
    void Created() override;
    void Hidden() override;
    void Frame() override;
    void UpdateCost();
    void InitQueueElements();
    void selectRecipie();
    void validateRecipies() const;
    void ShowCosts(const CostModul& cost);
    void CraftNewUseable(const std::string& type);
    void CallOff(int index);
    bool TellWhyNot(const std::string& type, const CostModul& cost) const;
    CraftingJobs Jobs() const { return {m_selectedRoom, RoomProcess::CraftingUseable}; }

    engine::Shared<Building> m_selectedRoom;
    std::vector<std::string> m_types;
    int selectedIndex = 0;

    engine::Ref<engine::Text> BluePrintName, m_words, m_level, WoolCostText, GoldCostText, WoodCostText, MetalCostText,
        m_time, InstantAllCostText;
    engine::Ref<engine::Image> CurrentSelected;
    engine::Ref<engine::Button> CraftingButton;
    engine::Ref<engine::Object> InstantAllButton, m_lock;
    engine::Ref<UI_CraftingQueue> m_queue;
    engine::Ref<UI_UseableSmallInventoryBehavior> m_bag;
    std::vector<engine::Ref<engine::Object>> m_recipes;

    BOOST_DESCRIBE_CLASS(UI_UseableCrafting, (UIPanel), (), (),
                         (BluePrintName, m_words, m_level, WoolCostText, GoldCostText, WoodCostText, MetalCostText,
                          m_time, InstantAllCostText, CurrentSelected, CraftingButton, InstantAllButton, m_lock,
                          m_queue, m_bag, m_recipes))
};

}  // namespace tundrel
