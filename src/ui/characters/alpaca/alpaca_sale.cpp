#include "ui/characters/alpaca/alpaca_sale.h"

#include "core/event_bus.h"
#include "core/loca_helper.h"
#include "core/report.h"
#include "core/tell_player.h"
#include "data/goods.h"
#include "economy/gamedata_handler.h"
#include "economy/progress_manager.h"
#include "engine/base/strings.h"
#include "framework/panel_example.h"
#include "game/game_data_manager.h"
#include "items/inventory.h"
#include "items/kinds/alpaca.h"
#include "items/kinds/building.h"
#include "items/kinds/slots.h"
#include "scenes/play_sound.h"
#include "ui/characters/alpaca/example_alpaca.h"
#include "ui/characters/widgets/counter_item.h"

namespace tundrel {

using engine::Shared;

namespace {

constexpr int SmallestHerd = 2;
constexpr int OffersFilm = 1;

bool HerdIsSmall() {
    const auto& inventory = Inventory::Instance();
    return inventory.GetFarmAlpacaCount() <= SmallestHerd || inventory.GetAdultAlpacasCurrentlyOnFarm() <= SmallestHerd;
}

/// Whoever keeps the herd lets it go; where nobody does, such as at the market, it goes from the list.
void Leave(const Alpaca& alpaca) {
    const uint id = alpaca.UniqueID;
    Bus::TriggerEventWithID(EventName::removeAlpaca, int(id));
    if (Inventory::Instance().GetItemByID(id)) Inventory::Instance().RemoveDynamicID(id);
}

void Sell(const Shared<Alpaca>& alpaca, int tickets) {
    if (alpaca->IsDeleted || !Inventory::Instance().GetItemByID(alpaca->UniqueID) || HerdIsSmall()) return;
    if (GameDataManager::Instance->AdWatchedReward) tickets *= 2;
    for (auto& slot : alpaca->Equipment().EquipSlots) slots::Release(slot);
    ProgressManager::Instance->ChangeValue(FilterCategory::Amount, "Sell", 1);
    Report("alpaca_sold", {{"type", NameOf(alpaca->ItemRarity())},
                           {"ticket_reward", tickets},
                           {"skills", alpaca->SkillLevel().CombatLevel + alpaca->SkillLevel().ProduceLevel},
                           {"power", alpaca->GetTradingPower()}});
    PlaySound(SoundType::Alpaca_Sell);
    ChangeCounter(goods::Tickets, tickets);
    Leave(*alpaca);
}

void AskWhether(const Alpaca& alpaca, std::function<void()> confirmed, engine::Ref<engine::Object> counter) {
    const auto question = LocaHelper::GetFeedbackMessageText("AreYouSureSellAlpaca", engine::AsTyped(alpaca.Name));
    Bus::TriggerEventGeneric(EventName::OpenValidationPopupPanel,
                             {EventArgSpec(std::move(confirmed), {.ID = OffersFilm,
                                                                  .valueString = question,
                                                                  .valueInt = alpaca_sale::TicketsFor(alpaca),
                                                                  .valueGameObject = std::move(counter)})});
}

const PanelExample example("ValidationPopup", [] {  // over the sheet of whom it is about
    PanelExample::Find("Alpaca")->Open();
    PanelExample::Then([] { AskWhether(*ExampleAlpaca(), [] {}, nullptr); });
});

}  // namespace

bool alpaca_sale::IsForSale(const Alpaca& alpaca) {
    return alpaca.isAdult() && alpaca.Owner() == InventoryOwner::Me && !alpaca.IsHeroAlpaca() &&
           Inventory::Instance().GetFarmAlpacaCount() > SmallestHerd;
}

int alpaca_sale::TicketsFor(const Alpaca& alpaca) {
    return GamedataHandler::GetAuctionTicketSellValuebyRarity(alpaca.ItemRarity());
}

void alpaca_sale::Ask(const Shared<Alpaca>& alpaca, std::function<void()> sold, engine::Ref<engine::Object> counter) {
    if (HerdIsSmall()) return TellInPanel("CannotSellMoreAlpacas");
    if (alpaca->IsExpecting()) return TellInPanel("CannotSellBusyAlpacas");
    const int tickets = TicketsFor(*alpaca);
    const std::function<void()> confirmed = [alpaca, tickets, sold = std::move(sold)] {
        Sell(alpaca, tickets);
        sold();
    };
    AskWhether(*alpaca, confirmed, std::move(counter));
}

}  // namespace tundrel
