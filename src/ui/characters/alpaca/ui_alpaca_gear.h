#pragma once

#include "engine/ui/image.h"
#include "framework/ui_panel.h"
#include "ui/characters/alpaca/sewn_patch.h"
#include "ui/characters/widgets/character_stage.h"
#include "ui/characters/widgets/rarity_card.h"
#include "ui/characters/widgets/stat_display_element.h"

namespace tundrel {

class AlpacaAccessoirieItem;
class EventArgs;

/// Magic fabric makes an outfit stronger: three pieces are a new level, and its stats count up one after the other.
class UI_AlpacaGear : public UIPanel {
public:
    void InitUI(const EventArgs& args);
    void InfuseItem();
    void onCloseClick();
    void OnInfoButtonClick();  ///< what magic fabric is, and where there is more

private:
    void ShowWearer();
    void ShowStep();
    engine::Routine LevelUp(std::vector<CombatStat> before);
    int MaxLevel() const;
    int Cost() const;

    engine::Shared<AlpacaAccessoirieItem> m_alpacaAccessoirieItemData;
    bool wasInEquiped = false;  // it was opened from the comparison

    engine::Ref<engine::Text> nameText, powerLevelText, m_stepText, m_surpriseText, m_costText;
    engine::Ref<RarityCard> m_rarityCard;
    engine::Ref<AlpacaUIRendererBehavior> m_wearer;
    std::vector<engine::Ref<SewnPatch>> m_patches;
    std::vector<engine::Ref<engine::Image>> m_stars;
    engine::Ref<StatList> m_stats;
    engine::Ref<engine::Button> InfusingButton;
    engine::Ref<engine::Object> MaxButton, UpgradeFx, m_surprise;
    engine::Ref<engine::Rect> m_ownFabric;

    BOOST_DESCRIBE_CLASS(UI_AlpacaGear, (UIPanel), (), (),
                         (nameText, powerLevelText, m_stepText, m_surpriseText, m_costText, m_rarityCard, m_wearer,
                          m_patches, m_stars, m_stats, InfusingButton, MaxButton, UpgradeFx, m_surprise, m_ownFabric))
};

}  // namespace tundrel
