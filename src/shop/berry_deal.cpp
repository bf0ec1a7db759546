#include "shop/berry_deal.h"

#include "core/loca_helper.h"
#include "core/report.h"
#include "data/goods.h"
#include "economy/base_ressources_manager.h"
#include "economy/gamedata_handler.h"
#include "framework/ask_to_proceed.h"
#include "items/inventory.h"
#include "items/kinds/goods.h"
#include "scenes/play_sound.h"
#include "ui/characters/widgets/counter_item.h"

namespace tundrel {

namespace {

using goods::Berry, goods::Tickets;

int Diamonds() { return BaseRessourcesManager::Instance->PlayerPurse().PremiumCoins; }

}  // namespace

const BonbonPricingInfoData& BerryDeal::Row() const { return GamedataHandler::GetBonbonPricingData(selector); }

int BerryDeal::Price() const { return currency == BerryCurrency::Tickets ? Row().TicketPrice : Row().DiamondPrice; }

bool BerryDeal::IsAffordable() const {
    return (currency == BerryCurrency::Tickets ? CounterAmount(Tickets) : Diamonds()) >= Price();
}

bool BerryDeal::Buy(std::function<void()> bought) const {
    if (!IsAffordable()) return false;
    const auto pay = [deal = *this, bought = std::move(bought)] {
        if (deal.Pay()) bought();
    };
    if (currency == BerryCurrency::Tickets)
        pay();
    else
        AskToProceed(LocaHelper::GetItemName(Berry) + " x" + std::to_string(Row().BonbonCount), Price(), pay);
    return true;
}

bool BerryDeal::Pay() const {
    if (!IsAffordable()) return false;
    const bool paysTickets = currency == BerryCurrency::Tickets;
    if (paysTickets)
        ChangeCounter(Tickets, -Price());
    else if (!BaseRessourcesManager::Instance->Purchase_WithPremium(Price()))
        return false;
    auto& inventory = Inventory::Instance();
    PremiumItem::Create(0, 1, Berry, Row().BonbonCount, true, InventoryOwner::Me);
    inventory.SaveInventory(false);
    Report("prem_berry_purchase", {{"ticket_cost", paysTickets ? Price() : 0},
                                   {"diamonds_used", paysTickets ? 0 : Price()},
                                   {"diamonds_final", Diamonds()},
                                   {"berry_get", Row().BonbonCount},
                                   {"berry_final", inventory.GetCountByType(Berry)}});
    PlaySound(SoundType::ItemCollect_Generic);
    return true;
}

int BerryDeal::Pieces() const { return selector == 1 ? 5 : selector == 2 ? 11 : 1; }

}  // namespace tundrel
