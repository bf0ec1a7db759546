#pragma once

#include <string>
#include <vector>

#include "engine/ui/controls.h"
#include "framework/ui_panel.h"
#include "ui/characters/widgets/character_stage.h"
#include "ui/characters/widgets/equip_choice.h"
#include "ui/characters/widgets/name_editor.h"
#include "ui/characters/widgets/rarity_card.h"
#include "ui/characters/widgets/skills_display_element.h"
#include "ui/characters/widgets/stat_display_element.h"
#include "ui/characters/widgets/ui_inventory_container.h"

namespace tundrel {

/// Everything about one alpaca: what it is good at, its outfit, berries for it, new colours, a new home. A young one
/// can be made to grow up at once.
class UI_Alpaca : public UIPanel {
public:
    void setAlpacaInformation(const engine::Shared<Alpaca>& alpaca, bool sellForbidden);
    const engine::Shared<Alpaca>& Shows() const { return m_alpacaData; }

    // What its buttons do
    void OnColorButtonClick();
    void OnInstantButtonClick();
    void OnSellButtonClick();
    void UnlockAlpacaSlot();
    void ClickOnEquipmentSlot();
    void OnPowerButtonClick();
    void OnAbilityButtonClick();
    void GiveAlpacaPowerToken();  ///< a berry, or more: they make it cooler
    void PressedMaxInfuse();

    static std::string GetFormatedTime(int seconds);  ///< "1d 2h", "5m": the last unit is rounded up

private:
    void Created() override;
    void Shown() override;
    void Hidden() override;
    void init();
    void UpdateElement(const EventArgs& args);
    void ChangeSelectionSlot(int slot);
    void OnItemButtonClick(const engine::Shared<Item>& item);

    void ShowWhoItIs();
    void ShowWhatItCan();
    void ShowAbility();
    void ShowOutfit();
    bool HasRoomForWardrobe() const;
    void ShowFoot();
    void ShowBerries();
    void updateBabyTimer();
    int SecondsToGrow() const;
    int EquippedPower() const;
    void Unlock();
    engine::Routine Eat(std::vector<CombatStat> before, int powerBefore);
    engine::Routine PowerTokenAnimationSequence(std::vector<CombatStat> before, int powerBefore);
    void GrowPower();
    void ShowPower(int power);
    void EndMeal();

    engine::Shared<Alpaca> m_alpacaData;
    bool m_sellForbidden = false;
    EquipChoice m_choice;
    int unlockSlotCost = 1;
    int m_currentBerryFeedStreak = 0;
    bool m_lockBerryButton = false;  // a berry is on its way
    int m_wantedMore = 0;            // how often the button was pressed meanwhile
    int m_shownPower = 0;
    engine::RoutineHandle m_joy, m_growth;
    engine::Tween m_countsUp;

    engine::Ref<CharacterStage> m_stage;
    engine::Ref<NameEditor> NameText;
    engine::Ref<RarityCard> m_rarityCard;
    engine::Ref<StatList> m_stats;
    engine::Ref<SkillsDisplayElement> Text_Skills_Trade, Text_Skills_Production;
    engine::Ref<UI_InventoryContainer> m_inventoryPanel;
    engine::Ref<UI_PickButton> m_accessorySlot;
    engine::Ref<engine::Image> m_TrendIcon, AbilityImage;
    engine::Ref<engine::Text> m_TrendWords, m_powerText, m_floatingText, m_abilityName, m_abilityText, m_growUpTimer,
        m_growUpCost, m_infusionCountText, m_keyCost;
    engine::Ref<engine::ProgressBar> m_growUpBarFill;
    engine::Ref<engine::Button> m_powerButton, m_instantGrowButton, InfusePowerButton;
    engine::Ref<engine::Object> m_ability, m_growing, m_wardrobe, m_low, m_freeSlot, m_unlockAlpacaSlot,
        m_heroAccAlpacaSlot, ColorButton, m_sellButton, MaxInfusePowerButton, m_foot, m_ownBerries, m_ownDiamonds,
        m_purse, m_guest;
    engine::Ref<engine::Rect> m_content;

    BOOST_DESCRIBE_CLASS(UI_Alpaca, (UIPanel), (), (),
                         (unlockSlotCost, NameText, m_rarityCard, m_stats, Text_Skills_Trade, Text_Skills_Production,
                          m_inventoryPanel, m_accessorySlot, m_TrendIcon, AbilityImage, m_TrendWords, m_powerText,
                          m_floatingText, m_abilityName, m_abilityText, m_growUpTimer, m_growUpCost,
                          m_infusionCountText, m_keyCost, m_growUpBarFill, m_powerButton, m_instantGrowButton,
                          InfusePowerButton, m_ability, m_growing, m_wardrobe, m_low, m_freeSlot, m_unlockAlpacaSlot,
                          m_heroAccAlpacaSlot, ColorButton, m_sellButton, MaxInfusePowerButton, m_foot, m_ownBerries,
                          m_ownDiamonds, m_purse, m_guest, m_stage, m_content))
};

}  // namespace tundrel
