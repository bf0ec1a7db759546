#include "trading/outcome/paid_match.h"

#include <algorithm>
#include <utility>

#include "core/file_based_prefs.h"
#include "economy/base_ressources_manager.h"
#include "economy/process_manager.h"

namespace tundrel {

void PaidMatch::Begin(const std::string& market, int food, int tickets) {
    auto match = FileBasedPrefs::LoadOrNew<PaidMatch>(SaveKey);
    match.running = market;
    match.food = food;
    match.tickets = tickets;
    FileBasedPrefs::Store(SaveKey, match, true);
}

void PaidMatch::End() { FileBasedPrefs::Store(SaveKey, PaidMatch(), true); }

void PaidMatch::GiveBack() {
    constexpr auto Tickets = ExternalProcess::EndlessTicketCounter;
    auto match = FileBasedPrefs::LoadOrNew<PaidMatch>(SaveKey);
    if (match.running.empty()) return;
    if (match.running != match.givenBack) {
        BaseRessourcesManager::Instance->AddFood(std::max(0, match.food), true, true);
        if (match.tickets > 0) {
            auto& jobs = *ProcessManager::Instance;
            const int held = int(jobs.GetExternalEventData(Tickets, 0));
            jobs.ResetCounterExternal(Tickets, std::min(held + match.tickets, EndlessTickets.MAX_TICKET_COUNTER));
        }
    }
    match.givenBack = std::exchange(match.running, {});
    FileBasedPrefs::Store(SaveKey, match, true);
}

}  // namespace tundrel
