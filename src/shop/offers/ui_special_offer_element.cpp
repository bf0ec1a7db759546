#include "shop/offers/ui_special_offer_element.h"

#include <algorithm>

#include "core/date_time.h"
#include "core/kvr_utils.h"
#include "core/loca_helper.h"
#include "core/unbiased_time.h"
#include "engine/base/clock.h"
#include "shop/in_app_purchasing_store.h"
#include "shop/offers/ui_special_offer_panel.h"

namespace tundrel {

using namespace engine;

static std::int64_t TicksUntil(std::int64_t end) { return end - UnbiasedTime::GetNetworkTime().Ticks; }

void UI_SpecialOffer_Element::UpdateTime() {
    const auto end = EndingTime();
    if (!end || !EndingTimeText) return;
    const auto left = std::max<std::int64_t>(0, ToSeconds(TicksUntil(*end)));
    EndingTimeText->SetText(left == 0 ? "0" + LocaHelper::GetSingleWord("Abbreviation_seconds")
                                      : KVRUtils::ConvertSecToFormat(int(left), 2));
}

bool UI_SpecialOffer_Element::IsOver() const {
    const auto end = EndingTime();
    return end && TicksUntil(*end) <= 0;
}

void UI_SpecialOffer_Element::Frame() {
    timeTick += clock::Delta();
    if (timeTick <= 1) return;
    timeTick = 0;
    UpdateTime();
}

UI_SpecialOfferPanel& UI_SpecialOffer_Element::Panel() const { return *object().GetInParents<UI_SpecialOfferPanel>(); }

void UI_SpecialOffer_Element::ShowPrice(Object& button) const {
    const std::string product = Product();
    button.Find("Cost")->SetActive(!product.empty());
    if (!product.empty()) button.Find("Amount")->Get<Text>()->SetText(InAppPurchasingStore::PriceOf(product));
}

void UI_SpecialOffer_Element::HandOut(std::function<void()> celebrate) {
    Panel().HandOut(Product(), std::move(celebrate));
}

}  // namespace tundrel
