#pragma once

#include <string>
#include <vector>

#include "engine/ui/button.h"
#include "engine/ui/image.h"
#include "shop/offers/farm_look_pack.h"
#include "shop/offers/ui_special_offer_element.h"

namespace tundrel {

/// One look in a pack of them.
class SpecialOfferSkinButton : public engine::Component {
public:
    engine::Ref<engine::Image> IconImage;
    engine::Ref<engine::Button> ClickButton;
    engine::Ref<engine::Text> CategoryText;
    BOOST_DESCRIBE_CLASS(SpecialOfferSkinButton, (engine::Component), (IconImage, ClickButton, CategoryText), (), ())
};

/// Four looks for the farm in one pack. The farm wears them beside the sheet already; for a closer look the sheet
/// leaves, and a bar leads to its parts. Leaving by any way gives the farm its own clothes back.
class UI_SpecialOffer_Farmskin : public UI_SpecialOffer_Element {
public:
    tundrel::OfferType OfferType() const override { return OfferType::SkinPackage; }
    void init() override;
    std::string Title() const override;
    std::string Product() const override { return Pack().product; }
    bool IsAllowed() const override { return Pack().IsAllowed(); }
    bool IsLookedAtCloser() const override { return isOnPrewview; }
    void ScreenCancel() override { CancelPreview(); }

    void StartButton() override;
    void PreviewSkin();
    void CancelPreview();

private:
    void Shown() override;
    void Hidden() override;
    const FarmLookPack& Pack() const { return FarmLookPack::All().at(std::size_t(m_pack)); }
    void onSkinButtonClick(const std::string& skin);

    int m_pack = 0;
    bool isOnPrewview = false;
    std::vector<engine::Ref<SpecialOfferSkinButton>> skinButton, skinButtonPreview;
    engine::Ref<engine::Object> PreviewPanel;
    engine::Ref<engine::Button> CancelPreviewButton, m_takeInPreview;

    BOOST_DESCRIBE_CLASS(UI_SpecialOffer_Farmskin, (UI_SpecialOffer_Element), (), (),
                         (m_pack, skinButton, skinButtonPreview, PreviewPanel, CancelPreviewButton, m_takeInPreview))
};

}  // namespace tundrel
