#pragma once

#include <string>
#include <vector>

#include "engine/ui/button.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"
#include "farm/jobs/product_recipe.h"
#include "framework/ui_panel.h"

namespace tundrel {

/// The recipes of a workshop on the shelf, and the chosen one on the sheet, which takes five steps a level.
class UI_Crafting : public UIPanel {
public:
    void init(const engine::Shared<Building>& workshop);
    void PressedRecepieButton(int index);

    void CompleteOneFillStep();
    void CompleteProductWithDiamonds();
    void BuyDefaultLevelItem();  ///< learns a new recipe

private:
    void Created() override;
    void UpdateUI();
    void ShowShelf();
    void ShowRecipe();
    void ShowPiece(engine::Image& picture, const ProductRecipe& recipe);
    void ShowStats();
    void ShowLocked();
    void Reward(const engine::Shared<FarmProduct>& product);
    ProductRecipe Chosen() const { return {m_products.at(m_chosen), m_selectedBuilding}; }

    engine::Shared<Building> m_selectedBuilding;
    std::vector<std::string> m_products;
    std::size_t m_chosen = 0;

    engine::Ref<engine::Text> m_craftingTitleText, currentLevel, NextLevel, ProductLevelCap, woolCost, yarnCost,
        diamondCost, m_reason, m_craftWord, m_unlockWord;
    engine::Ref<engine::Image> NextProductImage;
    engine::Ref<engine::Button> CraftOneStepButton, CraftInstantAllStepButton, UnlockButton;
    engine::Ref<engine::Object> m_known, m_locked;
    engine::Ref<engine::Rect> m_statsView;
    std::vector<engine::Ref<engine::Object>> craftingRecipeButtons, m_steps, m_stats;

    BOOST_DESCRIBE_CLASS(UI_Crafting, (UIPanel), (), (),
                         (m_craftingTitleText, currentLevel, NextLevel, ProductLevelCap, woolCost, yarnCost,
                          diamondCost, m_reason, m_craftWord, m_unlockWord, NextProductImage, CraftOneStepButton,
                          CraftInstantAllStepButton, UnlockButton, m_known, m_locked, m_statsView,
                          craftingRecipeButtons, m_steps, m_stats))
};

}  // namespace tundrel
