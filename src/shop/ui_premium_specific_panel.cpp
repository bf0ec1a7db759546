#include "shop/ui_premium_specific_panel.h"

#include <algorithm>

#include "core/event_bus.h"
#include "core/lessons.h"
#include "core/loca_helper.h"
#include "core/report.h"
#include "data/goods.h"
#include "economy/base_ressources_manager.h"
#include "economy/gamedata_handler.h"
#include "economy/open_shop.h"
#include "engine/scene/type.h"
#include "farm/jobs/process_manager.h"
#include "framework/ask_to_proceed.h"
#include "framework/cost_text.h"
#include "framework/panel_event.h"
#include "framework/panel_example.h"
#include "game/game_data_manager.h"
#include "items/inventory.h"
#include "items/kinds/goods.h"
#include "scenes/item_factory.h"
#include "scenes/play_sound.h"
#include "ui/ui_director.h"

namespace tundrel {

using namespace engine;
using Bus = KVREventManager;

namespace {

const auto known = KnownType<UI_PremiumSpecificPanel>("UI_PremiumSpecificPanel")
                       .Call<&UI_PremiumSpecificPanel::BuyPremiumSpecific>("BuyPremiumSpecific")
                       .Call<&UI_PremiumSpecificPanel::AdSpecificAdd>("AdSpecificAdd")
                       .Call<&UI_PremiumSpecificPanel::closePanel>("closePanel");

const PanelEvent<UI_Director> opens(EventName::OpenPremiumSpecific, [](UI_Director& ui, const EventArgs& args) {
    ui.PremiumSpecificPanel->InitPremiumPanel(args[0].valueString, args[0].valueBool);
    ui.Open(ui.PremiumSpecificPanel);
});

const PanelExample example("PremiumSpecific", [] {
    Bus::TriggerEventGeneric(EventName::OpenPremiumSpecific, {EventArg{.valueString = "EndlessModeTicket"}});
});

struct Offer {
    const char* type;
    bool isBigPack;
    int count;
    int PremiumTransferData::* price;
    const char* report;
    ExternalProcess tickets;  // 0 for things
};
constexpr Offer offers[] = {
    {goods::Key, false, 2, &PremiumTransferData::GoldenKeys, "prem_goldenkey_purchase", {}},
    {goods::Pigment, false, 40, &PremiumTransferData::PigmentSmall, "prem_colorpigment_purchase", {}},
    {goods::Pigment, true, 80, &PremiumTransferData::PigmentBig, "prem_colorpigment_purchase", {}},
    {"EndlessModeTicket", false, EndlessTickets.MAX_TICKET_COUNTER, &PremiumTransferData::TicketFill,
     "prem_ticket_refill", ExternalProcess::EndlessTicketCounter},
    {"TalentModeTicket", false, TalentTickets.MAX_TICKET_COUNTER, &PremiumTransferData::TicketFill,
     "prem_talent_ticket_refill", ExternalProcess::TalentTicketCounter},
};

const Offer* Find(const std::string& type) {
    const auto found = std::ranges::find(offers, type, &Offer::type);
    return found == std::end(offers) ? nullptr : found;
}

int Diamonds() { return BaseRessourcesManager::Instance->PlayerPurse().PremiumCoins; }

/// They come back by themselves, also while the player looks at their price.
bool AreAllThere(const std::string& type) {
    const auto* offer = Find(type);
    return offer && offer->tickets != ExternalProcess{} &&
           int(ProcessManager::Instance->GetExternalEventData(offer->tickets, 0)) >= offer->count;
}

}  // namespace

AdType UI_PremiumSpecificPanel::Film() const {
    return m_premiumType == "EndlessModeTicket" ? AdType::FillBusRushTicket : AdType::FillTalentTicket;
}

bool UI_PremiumSpecificPanel::IsTicket() const {
    const auto* offer = Find(m_premiumType);
    return offer && offer->tickets != ExternalProcess{};
}

void UI_PremiumSpecificPanel::InitPremiumPanel(const std::string& type, bool isBigPack) {
    m_premiumType = type;
    DiamondPrice = 0;
    for (const auto& offer : offers) {
        if (type != offer.type || (offer.isBigPack != isBigPack && type == goods::Pigment)) continue;
        PremiumPremiumCount = offer.count;
        DiamondPrice = GamedataHandler::GetPremiumTransferData(true, false).*offer.price;
    }
    if (IsTaught()) DiamondPrice = 0;
    ItemImage->SetSprite(ItemFactory::GetItemSprite(type));
    TitleText->SetText(LocaHelper::GetItemName(type));
    DescriptionText->SetText(LocaHelper::GetItemDescription(type));
    CountText->SetText("x" + std::to_string(PremiumPremiumCount));
    Badge->SetActive(!IsTicket());
    VerbText->SetText(LocaHelper::GetSingleWord(IsTicket() ? "Refill" : "TakeIt"));
    AdSpecialButton->SetActive(IsTicket() && GoogleMobileAdsManager::Offers(Film()));
    ShowPrice();
}

void UI_PremiumSpecificPanel::Shown() {
    Bus::StartListening(EventName::UpdateResourceUI, this, &UI_PremiumSpecificPanel::ShowPrice);
    ShowPrice();
}

void UI_PremiumSpecificPanel::Hidden() {
    Bus::StopListening(EventName::UpdateResourceUI, this, &UI_PremiumSpecificPanel::ShowPrice);
    Bus::TriggerEvent(EventName::UpdateUI);  // whoever had too few looks again
}

void UI_PremiumSpecificPanel::ShowPrice() {
    PremiumCoin_Bar->SetText(BaseRessourcesManager::RessourceFormating(Diamonds()));
    const bool isFree = IsTaught();
    ShowCost(*DiamondCostText, isFree ? LocaHelper::GetSingleWord("Free") : std::to_string(DiamondPrice),
             Diamonds() >= DiamondPrice);
}

void UI_PremiumSpecificPanel::BuyPremiumSpecific() {
    if (AreAllThere(m_premiumType)) return closePanel();
    if (Diamonds() < DiamondPrice) return OpenPremiumShop({ShopLayer::Diamonds}, "Premium Redirect");
    if (DiamondPrice == 0) return Give();
    AskToProceed(LocaHelper::GetItemName(m_premiumType) + " x" + std::to_string(PremiumPremiumCount), DiamondPrice,
                 [this] { Give(); });
}

void UI_PremiumSpecificPanel::Give() {
    const auto* offer = Find(m_premiumType);
    if (offer && !AreAllThere(m_premiumType) && BaseRessourcesManager::Instance->Purchase_WithPremium(DiamondPrice)) {
        if (IsTicket())
            ProcessManager::Instance->ResetCounterExternal(offer->tickets, -1);
        else
            BaseRessourcesManager::Instance->AddResource(
                ResourceItem(uint(PremiumPremiumCount), m_premiumType, InventoryOwner::Me));
        if (IsTicket() || DiamondPrice != 0)
            Report(offer->report, {{"diamonds_used", DiamondPrice}, {"diamonds_final", Diamonds()}});
        Inventory::Instance().SaveInventory(false);
        closePanel();
        Tell(Trigger::PREMIUMUNLOCKSLOTBUY);
        return PlaySound(SoundType::Buy_Diamonds);
    }
    closePanel();
}

/// One ticket more for each film.
void UI_PremiumSpecificPanel::AdSpecificAdd() {
    if (!IsTicket()) return;
    if (AreAllThere(m_premiumType)) return closePanel();
    const auto add = [type = m_premiumType, tickets = Find(m_premiumType)->tickets] {
        const auto jobs = ProcessManager::Instance;
        if (!jobs) return;
        if (!AreAllThere(type)) jobs->ResetCounterExternal(tickets, int(jobs->GetExternalEventData(tickets, 0)) + 1);
        Bus::TriggerEvent(EventName::ScreenCancel);
    };
    GoogleMobileAdsManager::Instance->ShowRewardedAd(add, Film());
}

void UI_PremiumSpecificPanel::closePanel() { Bus::TriggerEvent(EventName::ScreenCancel_Instant); }

}  // namespace tundrel
