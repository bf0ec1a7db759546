#include "world/hikes/hike_pick_button.h"

#include "engine/scene/type.h"
#include "items/interfaces.h"
#include "items/item.h"
#include "scenes/item_factory.h"
#include "scenes/views/item_ui_element.h"
#include "ui/characters/widgets/rarity_card.h"

namespace tundrel {

using namespace engine;

static const KnownType<HikePickButton> known;

void HikePickButton::Pulse(bool on) {
    for (const auto& animator : {animateScale, animateBGScale}) animator->SetEnabled(on);
}

void HikePickButton::SetButton(const Shared<Item>& item, std::function<void()> clickAction) {
    constexpr auto Milk = Color::Hex(0xFFF9EE);
    m_item = item;
    object().SetActive(true);
    ClaimableObject->SetActive(false);
    AdventureObject->SetActive(false);
    Pin->SetColor(Milk);
    Pulse(false);
    ProxyImage->SetActive(true);
    IconImage->object().SetActive(false);
    IconImage->object().SetScale(Vec3(1));
    const auto* rare = dynamic_cast<const IRarity*>(item.get());
    RarityBG->SetColor(RarityCard::ColorOf(rare ? rare->ItemRarity() : Rarity::common));
    ClickButton->OnClick.RemoveAll();
    if (clickAction) ClickButton->OnClick.Add(std::move(clickAction));
    ItemFactory::Instance->SetSpriteFromIcon(item, this, [this](const ItemUIElement& icon) { SetImage(icon); });
}

void HikePickButton::SetImage(const ItemUIElement& itemUIElement) {
    IconImage->object().SetActive(true);
    ProxyImage->SetActive(false);
    ShowIcon(*IconImage, *m_item, itemUIElement.LoadedMemberSprite, itemUIElement.LoadedMemberMaterial);
}

void HikePickButton::SetRewardClaimAble(int rewardState) {
    constexpr auto Teal = Color::Hex(0x17898B);
    if (rewardState != 1 && rewardState != 2) return;
    const bool isClaimable = rewardState == 1;
    ClaimableObject->SetActive(isClaimable);
    if (isClaimable) Pin->SetColor(Teal);
    Pulse(isClaimable);
    if (!isClaimable) object().SetActive(false);
}

}  // namespace tundrel
