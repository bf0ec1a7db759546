#include "ui/trading/prep/mode_tickets.h"

#include <algorithm>

#include "core/event_bus.h"
#include "core/kvr_utils.h"
#include "core/loca_helper.h"
#include "core/unbiased_time.h"
#include "farm/jobs/process_manager.h"

namespace tundrel {

void ModeTickets::Begin() const {
    if (!ProcessManager::Instance->HasExternalEvent(m_counter, 0))
        ProcessManager::Instance->AddExternalEvent(m_counter, 0, 0);
}

int ModeTickets::Count() const { return int(ProcessManager::Instance->GetExternalEventData(m_counter, 0)); }

bool ModeTickets::IsFull() const { return Count() >= TicketCounter::Of(m_counter).MAX_TICKET_COUNTER; }

void ModeTickets::TakeOne() const { ProcessManager::Instance->RemoveCounterExternal(1, m_counter, true); }

void ModeTickets::Refill() const {
    const char* ware = m_counter == ExternalProcess::EndlessTicketCounter ? "EndlessModeTicket" : "TalentModeTicket";
    if (!IsFull()) Bus::TriggerEventGeneric(EventName::OpenPremiumSpecific, {EventArg{.valueString = ware}});
}

void ModeTickets::ShowNext(engine::Text& time, engine::Object& more) const {
    constexpr int AnHour = 3600;
    more.SetActive(!IsFull());
    if (IsFull()) return time.SetText(LocaHelper::GetPhrase("AllTicketsThere"));
    const auto ends = ProcessManager::Instance->GetEndingTimeStamp(m_counter, 0);
    const int left = int(std::max<std::int64_t>(0, ToSeconds(ends - UnbiasedTime::GetNetworkTime().Ticks)));
    time.SetText(KVRUtils::ConvertSecToFormat(left, left > AnHour ? 2 : 1));
}

}  // namespace tundrel
