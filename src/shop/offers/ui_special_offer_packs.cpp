#include "shop/offers/ui_special_offer_packs.h"

#include "core/event_bus.h"
#include "core/loca_helper.h"
#include "core/texts.h"
#include "economy/base_ressources_manager.h"
#include "economy/open_shop.h"
#include "engine/scene/template.h"
#include "engine/scene/type.h"
#include "engine/ui/image.h"
#include "scenes/item_factory.h"
#include "shop/in_app_purchasing_store.h"
#include "shop/special_offer_manager.h"

namespace tundrel {

using namespace engine;

namespace {

template <class Offer>
auto Known(const char* name) {
    return KnownType<Offer>(name).template Call<&Offer::StartButton>("StartButton");
}
const auto starter = Known<UI_SpecialOffer_Starterpack>("UI_SpecialOffer_Starterpack");
const auto berries = Known<UI_SpecialOffer_Berrypack>("UI_SpecialOffer_Berrypack");
const auto big = Known<UI_SpecialOffer_BigPack>("UI_SpecialOffer_BigPack");
const auto love = Known<UI_SpecialOffer_TrueAlpacaLove>("UI_SpecialOffer_TrueAlpacaLove");
const auto sale = Known<UI_SpecialOffer_SuperSale>("UI_SpecialOffer_SuperSale");

}  // namespace

std::string UI_SpecialOffer_Pack::Title() const { return LocaHelper::GetIAPLoca(Product()); }

/// Two stand side by side, more in two rows.
void UI_SpecialOffer_Pack::init() {
    for (const auto& row : {m_upper, m_lower})
        while (row->ChildCount() > 0) row->Child(0).DestroyNow();
    const auto goods = Goods();
    const std::size_t inFirstRow = goods.size() <= 2 ? goods.size() : (goods.size() + 1) / 2;
    m_lower->SetActive(goods.size() > inFirstRow);
    for (std::size_t i = 0; i < goods.size(); ++i) {
        Object& card = Template("panels/OfferGood").Copy(i < inFirstRow ? m_upper.Get() : m_lower.Get());
        card.Find("Thing")->Get<Image>()->SetSprite(ItemFactory::GetItemSprite(goods[i].type));
        card.Find("Amount")->Get<Text>()->SetText(BaseRessourcesManager::RessourceFormating(goods[i].amount));
        card.Find("Words")->Get<Text>()->SetText(LocaHelper::GetItemName(goods[i].type));
    }
}

void UI_SpecialOffer_Starterpack::init() {
    UI_SpecialOffer_Pack::init();
    m_valueText->SetText(LocaHelper::GetPhrase("PercentageValue", 500));
    m_valueText->object().Parent()->SetActive(!InAppPurchasingStore::IsFree(Product()));
}

std::optional<std::int64_t> UI_SpecialOffer_BigPack::EndingTime() const {
    return SpecialOfferManager::Instance->GetBigPackTimeStamp();
}

std::string UI_SpecialOffer_SuperSale::Title() const { return texts::Get("Offers/SuperSale"); }

std::optional<std::int64_t> UI_SpecialOffer_SuperSale::EndingTime() const {
    return SpecialOfferManager::Instance->GetSuperSaleTimeStamp();
}

void UI_SpecialOffer_SuperSale::GotoSaleShop() {
    Bus::TriggerEvent(EventName::CloseAllPanels);
    OpenPremiumShop({ShopLayer::Diamonds, ShopLayer::AllLayer}, "Shop Button");
}

}  // namespace tundrel
