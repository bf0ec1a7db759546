#pragma once

#include <string>
#include <vector>

#include "engine/ui/button.h"
#include "engine/ui/text.h"
#include "farm/dress/style_factory.h"
#include "framework/ui_panel.h"
#include "looks/base_skinning_button.h"

namespace tundrel {

/// The farm's wardrobe. A tapped look is tried on at once; only one that is owned and chosen stays.
class UI_BaseSkinning : public UIPanel {
public:
    void OnSubmitButtonClick();  ///< the look that was tapped last becomes the farm's own
    void OnBuyButtonClick();
    void OnBuyVoucherButtonClick();
    void OnCancelButtonClick();

    void setSkinsButtons(const std::string& category);  ///< the looks of this part of the farm

    // What lessons point at
    std::vector<engine::Ref<BaseSkinningCategory>> spawnedCategoryButtons;
    std::vector<engine::Ref<BaseSkinningButton>> spawnedSkinButtons;
    engine::Ref<engine::Button> BuyButton;

private:
    void Created() override;
    void Shown() override;
    void Hidden() override;
    void Frame() override;
    void ScreenCancel() override { OnCancelButtonClick(); }

    void SelectButton(const std::string& category, const std::string& skin);
    void CheckBundle(const std::string& category, const std::string& skin);
    void ShowSkinButtons();
    void ShowPrices();
    void updateConfirmButtonText();
    void Unlock();
    std::string NameOfChosen() const;  ///< paid for
    engine::Routine PurchaseSkinAnimation();

    std::string m_lastselectedCategory, m_lastselectedSkin;  // both stay when another panel comes in between
    int pressedSame = 0;                                     // so many taps in a row on the same look
    SkinningSave skinningSave;
    std::string m_missingStyle;  // is tried on as soon as it has come
    bool checkDownloadStart = false;
    bool isInteractionLocked = false;  // while a new look is celebrated

    engine::Ref<engine::Object> m_skins, m_friend, DownloadIcon, UnlockAnimation;
    engine::Ref<engine::Button> BuyVoucherButton, SubmitButton, CloseButton;
    engine::Ref<engine::Text> DiamondCost, SkinVoucherCost, SubmitButtonText;

    BOOST_DESCRIBE_CLASS(UI_BaseSkinning, (UIPanel), (spawnedCategoryButtons, BuyButton), (),
                         (m_skins, m_friend, DownloadIcon, UnlockAnimation, BuyVoucherButton, SubmitButton, CloseButton,
                          DiamondCost, SkinVoucherCost, SubmitButtonText))
};

}  // namespace tundrel
