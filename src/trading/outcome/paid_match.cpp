#include "trading/outcome/paid_match.h"

#include <algorithm>
#include <utility>

#include "core/file_based_prefs.h"
#include "economy/base_ressources_manager.h"
#include "economy/overflow.h"
#include "farm/jobs/process_manager.h"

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
    FileBasedPrefs::Store(SaveKey, match, true);
}

void PaidMatch::End() { FileBasedPrefs::Store(SaveKey, PaidMatch(), true); }

void PaidMatch::Refund() const {
    Overflow::Note(ResourceType::Food, BaseRessourcesManager::Instance->Add(ResourceType::Food, food));
    GiveTickets(ExternalProcess::EndlessTicketCounter, tickets);
    GiveTickets(ExternalProcess::TalentTicketCounter, passes);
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
