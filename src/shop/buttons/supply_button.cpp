#include "core/event_bus.h"
#include "core/kvr_utils.h"
#include "core/lessons.h"
#include "core/loca_helper.h"
#include "core/report.h"
#include "core/tell_player.h"
#include "core/unbiased_time.h"
#include "economy/base_ressources_manager.h"
#include "economy/gamedata_handler.h"
#include "economy/progress_manager.h"
#include "engine/scene/tween.h"
#include "engine/scene/type.h"
#include "engine/ui/button.h"
#include "engine/ui/controls.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"
#include "framework/ask_to_proceed.h"
#include "online/google_mobile_ads_manager.h"
#include "shop/storage_fill.h"
#include "shop/supply_shelf.h"
#include "shop/ui_premium_shop.h"
#include "ui/farm/fly_home.h"

namespace tundrel {

using namespace engine;
using Manager = BaseRessourcesManager;

namespace {

constexpr int Pieces = 11;

/// The player's storage has just been filled up.
void Celebrate(ResourceType type, FillState state, int price, Vec3 from) {
    const std::string name = Manager::MapResourceEnumToItemTypeName(type);
    Report("market_fill_storage", {{"fill_rate", NameOf(state)},
                                   {"resource_type", name},
                                   {"diamonds_used", price},
                                   {"diamonds_final", Manager::Instance->PlayerPurse().PremiumCoins}});
    const auto shop = UI_PremiumShop::Instance;
    FlyHome(from, name, Pieces, shop ? shop->CounterOf(name) : std::nullopt);
    if (shop) shop->Refresh();
}

}  // namespace

/// Fills up coins, food, wood or metal: for diamonds, or a little once a day for a film.
class UI_PremiumShop_Ressource : public UI_PremiumShop_Button {
public:
    void InitButton() override;
    PremiumState CheckPremiumState() const override {
        return StorageFill::Of(resourceType, m_fillState).limit > 0 && !IsLikeFull() ? PremiumState::Activ
                                                                                     : PremiumState::Disabled;
    }
    void ShowTime() override;
    void OnPremiumButtonDone();

private:
    void Created() override {
        Bus::StartListeningGeneric(EventName::PremiumShopFreeHint, this, &UI_PremiumShop_Ressource::SetHint);
    }
    void Hidden() override { PointAt(false); }
    /// So little is missing that two buttons would say the same.
    bool IsLikeFull() const {
        if (m_fillState != FillState::Perc10 && m_fillState != FillState::Perc50) return false;
        const auto amount = [this](FillState state) {
            return GamedataHandler::ConvertAmount(std::max(0, StorageFill::Of(resourceType, state).amount));
        };
        return amount(m_fillState) == amount(FillState::Full);
    }
    bool IsUsedToday() const {
        return !m_gateButtonKey.empty() && UI_PremiumShop::Instance->Gates().CheckAllreadyPressed(m_gateButtonKey);
    }
    void WatchFilm() const;
    void SetHint(const EventArgs& args);
    void PointAt(bool on);

    ResourceType resourceType = ResourceType::AlpacaCoin;
    FillState m_fillState = FillState::Full;
    std::string m_gateButtonKey;  // none: as often as one likes
    Tween m_sequence;

    Ref<Text> m_PriceText, m_RessourceRewardText, m_why;
    Ref<Object> PremiumCostElement, m_hintArrow, m_price;
    Ref<Button> m_Button;

    BOOST_DESCRIBE_CLASS(UI_PremiumShop_Ressource, (UI_PremiumShop_Button), (), (),
                         (resourceType, m_fillState, m_gateButtonKey, m_PriceText, m_RessourceRewardText, m_why,
                          PremiumCostElement, m_hintArrow, m_price, m_Button))
};

static const auto known = KnownType<UI_PremiumShop_Ressource>().Call<&UI_PremiumShop_Ressource::OnPremiumButtonDone>();

void UI_PremiumShop_Ressource::InitButton() {
    const auto fill = StorageFill::Of(resourceType, m_fillState);
    const bool isFree = m_fillState == FillState::Free;
    const std::string all = m_fillState == FillState::Full ? LocaHelper::GetSingleWord("Full") + " " : "";
    m_RessourceRewardText->SetText(all + "+" + GamedataHandler::ConvertAmount(std::max(0, fill.amount)));
    m_PriceText->object().SetActive(!isFree);  // the film says it all
    m_PriceText->SetText(fill.price == 0 ? LocaHelper::GetSingleWord("Free") : Manager::RessourceFormating(fill.price));
    PremiumCostElement->SetActive(isFree || fill.price > 0);
    if (m_why) {  // instead of what it takes
        m_price->SetActive(fill.isPossible);
        m_why->object().SetActive(!fill.isPossible);
        m_why->SetText(LocaHelper::GetSingleWord(fill.held >= fill.limit ? "Full" : "NoRoom"));
    }
    m_Button->SetNotYet(!fill.isPossible || IsUsedToday());
    ShowTime();
}

void UI_PremiumShop_Ressource::ShowTime() {
    if (!IsUsedToday()) return;
    PremiumCostElement->SetActive(false);  // the time needs its room
    m_PriceText->object().SetActive(true);
    const auto left =
        ToSeconds(UI_PremiumShop::Instance->Gates().ResetDailySaveTick - UnbiasedTime::GetNetworkTime().Ticks);
    m_PriceText->SetText(KVRUtils::ConvertSecToFormat(int(left), 2));
}

void UI_PremiumShop_Ressource::OnPremiumButtonDone() {
    Tell(HintStep::CLOSEPANEL);
    const auto fill = StorageFill::Of(resourceType, m_fillState);
    if (!fill.isPossible) return TellPlayer(LocaHelper::GetFeedbackMessageHeader("MaxStorageCapacityReached"));
    if (!Manager::Instance->CanPurchaseWithPremium(fill.price)) return UI_PremiumShop::Instance->LeadToDiamonds();
    if (IsUsedToday()) return TellPlayer(LocaHelper::GetFeedbackMessageHeader("PackageNotReady"));
    if (m_fillState == FillState::Free) return WatchFilm();

    const auto buy = [fill, type = resourceType, state = m_fillState, from = object().WorldPosition()] {
        if (StorageFill::Buy(type, fill)) Celebrate(type, state, fill.price, from);
    };
    fill.price == 0 ? buy()
                    : AskToProceed(LocaHelper::GetItemName(Manager::MapResourceEnumToItemTypeName(resourceType)) +
                                       " +" + Manager::RessourceFormating(fill.amount),
                                   fill.price, buy);
}

/// The shop may be closed when the film ends: then the reward comes all the same.
void UI_PremiumShop_Ressource::WatchFilm() const {
    const auto reward = [type = resourceType, gate = m_gateButtonKey, from = object().WorldPosition()] {
        StorageFill::Give(type, StorageFill::Of(type, FillState::Free).amount);
        ProgressManager::Instance->ChangeValue(FilterCategory::Amount, "CFRES", 1);
        PremiumShopSave::Change([&](auto& save) { save.AddActivated(gate); });
        Celebrate(type, FillState::Free, 0, from);
    };
    GoogleMobileAdsManager::Instance->ShowRewardedAd(reward, AdType::PremiumFreeRessource);
}

// --- The hint that shows where there is something for nothing

void UI_PremiumShop_Ressource::SetHint(const EventArgs& args) {
    const bool on = args[0].valueBool;
    if (m_fillState != FillState::Free) return;
    if (on && args[0].valueString != Manager::MapResourceEnumToItemTypeName(resourceType)) return;
    if (on) object().GetInParents<SupplyShelf>()->Look(*object().GetInParents<SupplyCard>());
    if (object().IsActive()) PointAt(on);
}

void UI_PremiumShop_Ressource::PointAt(bool on) {
    constexpr float Hop = 26, Seconds = 0.5f;
    if (m_sequence) m_sequence.Complete();  // back to where it rests
    m_sequence = {};
    m_hintArrow->SetActive(on);
    if (on) m_sequence = Tween::MoveY(*m_hintArrow, Hop, Seconds).Relative().Ease(Ease::InOutSine).LoopForthAndBack();
}

}  // namespace tundrel
