#include "trading/outcome/paid_match.h"

#include <algorithm>
#include <utility>

#include "core/file_based_prefs.h"
#include "data/goods.h"
#include "economy/base_ressources_manager.h"
#include "economy/overflow.h"
#include "farm/jobs/process_manager.h"
#include "items/inventory.h"
#include "items/kinds/goods.h"
#include "items/kinds/slots.h"
#include "items/kinds/useables_loadout.h"

namespace tundrel {

static void GiveTickets(ExternalProcess kind, int count) {
    if (count <= 0) return;
    auto& jobs = *ProcessManager::Instance;
    const int held = int(jobs.GetExternalEventData(kind, 0));
    jobs.ResetCounterExternal(kind, std::min(held + count, TicketCounter::Of(kind).MAX_TICKET_COUNTER));
}

void PaidMatch::Begin(const std::string& market, int food, int tickets, int passes) {
    auto match = FileBasedPrefs::LoadOrNew<PaidMatch>(SaveKey);
    match.running = market;
    match.food = food;
    match.tickets = tickets;
    match.passes = passes;
    match.tricks.clear();
    FileBasedPrefs::Store(SaveKey, match, true);
}

void PaidMatch::Use(const TradingUseableElement& trick) {
    auto match = FileBasedPrefs::LoadOrNew<PaidMatch>(SaveKey);
    match.tricks.push_back(trick);
    FileBasedPrefs::Store(SaveKey, match, true);
}

void PaidMatch::End() { FileBasedPrefs::Store(SaveKey, PaidMatch(), true); }

void PaidMatch::Refund() const {
    Overflow::Note(ResourceType::Food, BaseRessourcesManager::Instance->Add(ResourceType::Food, food));
    GiveTickets(ExternalProcess::EndlessTicketCounter, tickets);
    GiveTickets(ExternalProcess::TalentTicketCounter, passes);
    if (tricks.empty()) return;
    auto& inventory = Inventory::Instance();
    const auto loadout = inventory.OwnLoadout();
    for (const auto& trick : tricks) {
        if (trick.Name == goods::GoldenMegaphone) {
            PremiumItem::Create(0, trick.ItemLevel, trick.Name, 1, true, InventoryOwner::Me);
            continue;
        }
        const auto back = UseableItem::Create(0, trick.ItemLevel, trick.Name, true, InventoryOwner::Me);
        if (loadout) slots::EquipOneOfEachType(*loadout, loadout->Equipment(), *back);  // packed for the next try
    }
    inventory.SaveInventory(false);
}

void PaidMatch::GiveBack() {
    auto match = FileBasedPrefs::LoadOrNew<PaidMatch>(SaveKey);
    if (match.running.empty()) return;
    if (match.running != match.givenBack) match.Refund();
    match.givenBack = std::exchange(match.running, {});
    FileBasedPrefs::Store(SaveKey, match, true);
}

void PaidMatch::NeverBegan() {
    auto match = FileBasedPrefs::LoadOrNew<PaidMatch>(SaveKey);
    if (match.running.empty()) return;
    match.Refund();
    match.running.clear();
    FileBasedPrefs::Store(SaveKey, match, true);
}

}  // namespace tundrel
