#include <algorithm>

#include "core/kvr_utils.h"
#include "core/lessons.h"
#include "core/loca_helper.h"
#include "core/unbiased_time.h"
#include "economy/base_ressources_manager.h"
#include "engine/scene/type.h"
#include "engine/ui/button.h"
#include "engine/ui/text.h"
#include "shop/in_app_purchasing_store.h"
#include "shop/offers/offer_packs.h"
#include "shop/ui_premium_shop.h"

namespace tundrel {

using namespace engine;
using Store = InAppPurchasingStore;

namespace {

/// A pack that can't be had at all times. The gate shuts where packs are handed out, in the same save: some are paid
/// days later, and then there is no shop.
struct GatedPack {
    const char* pack;
    const char* gate;
    bool isDaily;  // else it has to wait for an event
};
constexpr GatedPack gatedPacks[] = {
    {"com.quillmere.tundrel.diamonduseablespackage1", "PremiumUseable", false},
};

const GatedPack* GateOf(const std::string& pack) {
    const auto found = std::ranges::find(gatedPacks, pack, &GatedPack::pack);
    return found == std::end(gatedPacks) ? nullptr : found;
}

const bool listens = [] {
    Store::OnHandOut([](const std::string& pack) {
        if (const auto* gated = GateOf(pack))
            PremiumShopSave::Change([gated](auto& save) {
                gated->isDaily ? save.AddActivated(gated->gate) : save.PurchaseGatedEvent(gated->gate);
            });
    });
    return true;
}();

}  // namespace

/// A pack from the store. What it costs is whatever the store says.
class UI_PremiumShop_IAP : public UI_PremiumShop_Button {
public:
    void InitButton() override;
    PremiumState CheckPremiumState() const override {
        return IsOffered() ? PremiumState::Activ : PremiumState::Disabled;
    }
    void ShowTime() override;
    void OnPremiumButtonDone();

private:
    bool IsOffered() const;
    bool IsUsedToday() const {
        const auto* gated = GateOf(m_pack);
        return gated && gated->isDaily && UI_PremiumShop::Instance->Gates().CheckAllreadyPressed(gated->gate);
    }

    std::string m_pack;
    bool OneTimePackage = false;
    int m_diamonds = 0;  // in it; a sale adds to them
    Ref<Button> VXIapButton;
    Ref<Object> SaleBonusPanel, m_clock;
    Ref<Text> m_nameText, m_diamondsText, m_priceText, m_TimeText;

    BOOST_DESCRIBE_CLASS(UI_PremiumShop_IAP, (UI_PremiumShop_Button), (), (),
                         (m_pack, OneTimePackage, m_diamonds, VXIapButton, SaleBonusPanel, m_clock, m_nameText,
                          m_diamondsText, m_priceText, m_TimeText))
};

static const auto known = KnownType<UI_PremiumShop_IAP>().Call<&UI_PremiumShop_IAP::OnPremiumButtonDone>();

bool UI_PremiumShop_IAP::IsOffered() const {
    const auto* gated = GateOf(m_pack);
    if (OneTimePackage)
        return HasLearned(Lesson::Breeding) && !Store::HadPackage(m_pack) &&
               !Store::HadPackage(offer_packs::StarterPack::OldProduct);
    if (!gated || gated->isDaily) return true;
    return HasLearned(Lesson::PremiumUseable) &&
           UI_PremiumShop::Instance->Gates().IsAvailable(gated->gate, UnbiasedTime::GetNetworkTime());
}

void UI_PremiumShop_IAP::InitButton() {
    m_nameText->SetText(LocaHelper::GetIAPLoca(m_pack));
    m_priceText->SetText(Store::PriceOf(m_pack));
    VXIapButton->SetNotYet(IsUsedToday());
    ShowTime();
}

void UI_PremiumShop_IAP::ShowTime() {
    const auto& gates = UI_PremiumShop::Instance->Gates();
    const auto* gated = GateOf(m_pack);
    const auto end = IsUsedToday() ? gates.ResetDailySaveTick : gated ? gates.GetEndTick(gated->gate) : 0;
    m_clock->SetActive(end != 0);
    if (end != 0)
        m_TimeText->SetText(
            KVRUtils::ConvertSecToFormat(int(ToSeconds(end - UnbiasedTime::GetNetworkTime().Ticks)), 2));

    const bool isMore = Store::IsInSale() && m_pack.starts_with("com.quillmere.tundrel.diamondpackage");
    SaleBonusPanel->SetActive(isMore);
    m_diamondsText->SetText(BaseRessourcesManager::RessourceFormating(isMore ? Store::InSale(m_diamonds) : m_diamonds));
}

void UI_PremiumShop_IAP::OnPremiumButtonDone() {
    const auto shop = UI_PremiumShop::Instance;
    if (IsUsedToday() || !Store::Instance) return;
    shop->SetBlockState(true);
    Store::Instance->Buy(m_pack, object().WorldPosition(), [shop](bool) {
        if (!shop || !shop->object().IsActive()) return;
        shop->SetBlockState(false);
        shop->Refresh();
    });
}

}  // namespace tundrel
