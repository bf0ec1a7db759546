#pragma once

#include <string>
#include <vector>

#include "data/enums.h"
#include "engine/ui/button.h"
#include "engine/ui/controls.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"
#include "farm/jobs/crafting_jobs.h"
#include "framework/ui_panel.h"
#include "ui/characters/widgets/rarity_card.h"

namespace tundrel {

class EventArgs;

/// Booth decorations from old parts: the player chooses what kind and how rare it becomes. One at a time is built.
class UI_DecorationCraftingPanel : public UIPanel {
public:
    enum class CraftingState { NotProducing, Producing, Ready };
    static constexpr int MIN_RARITY = 0, MAX_RARITY = 4;

    void Init(const EventArgs& args);
    void OnRecipeButtonClick(int index);
    void selectRarity(int direction);  ///< round in a circle

    void onCraftButtonClick();
    void onInstantButtonClick();
    void onInterruptButtonClick();
    void onPickButtonClick();

private:
    void Created() override;
    void Frame() override;
    void Open();
    void ConvertOldParts() const;
    void SetProducingInformation();
    void ShowProgress();
    void ShowPossible();  ///< what it can become
    int Cost() const;
    int SecondsFor(int rarity) const;
    std::string TypeName() const;
    CraftingJobs Jobs() const { return {m_selectedRoom, RoomProcess::CraftingDeco}; }

    engine::Shared<Building> m_selectedRoom;
    CraftingState m_craftingState{};
    int m_DecorationType = 0, m_currentSelectedRarity = 0;
    std::size_t m_firstShown = 0;  // of what it can become
    double m_nextTurn = 0;
    engine::MaterialRef m_shadow;  // of what one doesn't own yet

    engine::Ref<engine::Text> m_roomNameText, m_DecorationNameText, m_producingLevel, m_producingTime,
        costMaterialCountText, instantCostText;
    engine::Ref<RarityCard> m_rarityCard;
    engine::Ref<engine::Image> craftImage, m_rarityImage;
    engine::Ref<engine::ProgressBar> m_progress;
    engine::Ref<engine::Object> craftButton, instantSpeedButton, pickButton, interruptButton, m_hero, m_possible;
    std::vector<engine::Ref<engine::Image>> m_silhouettes;
    std::vector<engine::Ref<engine::Object>> recipeButtons;
    std::vector<engine::Ref<engine::Button>> raritySelectButtons;

    BOOST_DESCRIBE_CLASS(UI_DecorationCraftingPanel, (UIPanel), (), (),
                         (m_roomNameText, m_DecorationNameText, m_rarityCard, m_producingLevel, m_producingTime,
                          costMaterialCountText, instantCostText, craftImage, m_rarityImage, m_progress, craftButton,
                          instantSpeedButton, pickButton, interruptButton, m_hero, m_possible, m_silhouettes,
                          recipeButtons, raritySelectButtons))
};

}  // namespace tundrel
