#include "shop/offers/ui_special_offer_farmskin.h"

#include <functional>

#include "core/calls.h"
#include "core/event_bus.h"
#include "core/loca_helper.h"
#include "core/tell_player.h"
#include "core/texts.h"
#include "engine/scene/type.h"
#include "farm/dress/style_factory.h"
#include "looks/base_skinning_button.h"
#include "shop/offers/ui_special_offer_panel.h"

namespace tundrel {

using namespace engine;

namespace {

const KnownType<SpecialOfferSkinButton> knownButton;
const auto known = KnownType<UI_SpecialOffer_Farmskin>()
                       .Call<&UI_SpecialOffer_Farmskin::StartButton>()
                       .Call<&UI_SpecialOffer_Farmskin::PreviewSkin>();

constexpr Vec3 OfferBlendPos(10, 4, -13);

std::string CategoryOf(const std::string& skin) {
    return LocaHelper::GetBaseSkinningCategory(StyleFactory::Instance->GetCategoryBySkinKey(skin));
}

void Celebrate() {
    const std::function<void()> feast = [] { Bus::TriggerEvent(EventName::OfferUI_TriggerSkinUnlockAnim); };
    LookAt(OfferBlendPos, feast);
}

void WireAnew(Button& button, std::function<void()> click) {
    button.OnClick.RemoveAll();
    button.OnClick.Add(std::move(click));
}

}  // namespace

void UI_SpecialOffer_Farmskin::init() {
    const auto& looks = *StyleFactory::Instance;
    for (const auto* buttons : {&skinButton, &skinButtonPreview})
        for (std::size_t i = 0; i < Pack().skins.size(); ++i) {
            const auto& button = buttons->at(i);
            const std::string skin = Pack().skins[i];
            button->IconImage->SetSprite(looks.GetIconBySkinKey(skin));
            button->CategoryText->SetText(CategoryOf(skin));
            WireAnew(*button->ClickButton, [this, skin] { onSkinButtonClick(skin); });
        }
    WireAnew(*CancelPreviewButton, [this] { CancelPreview(); });
    WireAnew(*m_takeInPreview, [this] { StartButton(); });
    ShowPrice(m_takeInPreview->object());
    PreviewPanel->SetActive(isOnPrewview);
}

std::string UI_SpecialOffer_Farmskin::Title() const { return LocaHelper::GetIAPLoca(Product()); }

void UI_SpecialOffer_Farmskin::onSkinButtonClick(const std::string& skin) {
    if (isOnPrewview) return BaseSkinningCategory::ShowPart(StyleFactory::Instance->GetCategoryBySkinKey(skin));
    const auto words = texts::Insert(texts::Get("Offers/WouldUnlock"), {CategoryOf(skin), Title()});
    TellGladly(words);
}

// --- On the farm

void UI_SpecialOffer_Farmskin::Shown() {
    auto& looks = *StyleFactory::Instance;
    looks.ActivateChanging();
    for (const char* skin : Pack().skins)
        Bus::TriggerEventGeneric(EventName::SetBaseSkin, {EventArg{.valueString = looks.GetCategoryBySkinKey(skin)},
                                                          EventArg{.valueString = skin}});
}

void UI_SpecialOffer_Farmskin::Hidden() {
    CancelPreview();
    if (const auto looks = StyleFactory::Instance) looks->CancelStyling();
}

void UI_SpecialOffer_Farmskin::PreviewSkin() {
    isOnPrewview = true;
    Panel().ShowSheet(false);
    PreviewPanel->SetActive(true);
    LookAt(OfferBlendPos);
}

void UI_SpecialOffer_Farmskin::CancelPreview() {
    if (!std::exchange(isOnPrewview, false)) return;
    PreviewPanel->SetActive(false);
    if (object().IsActive()) Panel().ShowSheet(true);
}

void UI_SpecialOffer_Farmskin::StartButton() { HandOut(&Celebrate); }

}  // namespace tundrel
