#include "shop/shop_gates.h"

#include <algorithm>
#include <cmath>
#include <cstdio>

#include "core/file_based_prefs.h"
#include "core/save_owners.h"
#include "core/unbiased_time.h"
#include "online/backend/records.h"

namespace tundrel {

// --- Once a day

bool PremiumShopSave::CheckAllreadyPressed(std::string_view gate) const {
    return std::ranges::count(DailyGated, gate) != 0;
}

void PremiumShopSave::AddActivated(const std::string& gate) {
    if (!CheckAllreadyPressed(gate)) DailyGated.push_back(gate);
}

bool PremiumShopSave::IsDayOver(DateTime now) const {
    const auto left = ToSeconds(ResetDailySaveTick - now.Ticks);
    return left < 0 || left > UnbiasedTime::SECS_PER_ONEANDHALF_DAY;
}

void PremiumShopSave::ResetTimeGated(DateTime nextDay) {
    DailyGated.clear();
    ResetDailySaveTick = nextDay.Ticks;
}

// --- Events

const TimeGateEvent* PremiumShopSave::GetTimeGateEvent(std::string_view gate) const {
    const auto found = std::ranges::find(TimeGateEvent, gate, &TimeGateEvent::EventKey);
    return found == TimeGateEvent.end() ? nullptr : &*found;
}

std::int64_t PremiumShopSave::GetEndTick(std::string_view gate) const {
    const auto* event = GetTimeGateEvent(gate);
    return event ? event->EndTick : 0;
}

bool PremiumShopSave::IsAvailable(std::string_view gate, DateTime now) const {
    const auto* event = GetTimeGateEvent(gate);
    return event && !event->IsPurchased && event->StartTick < now.Ticks && now.Ticks < event->EndTick;
}

void PremiumShopSave::PurchaseGatedEvent(std::string_view gate) {
    for (auto& event : TimeGateEvent)
        if (event.EventKey == gate) event.IsPurchased = true;
}

void PremiumShopSave::UpdateTimeGateEvent(const tundrel::TimeGateEvent& event, DateTime now) {
    if (event.EndTick < now.Ticks) return;
    const auto known = std::ranges::find(TimeGateEvent, event.EventKey, &TimeGateEvent::EventKey);
    if (known == TimeGateEvent.end()) return TimeGateEvent.push_back(event);
    known->IsPurchased = known->IsPurchased && known->StartTick == event.StartTick;
    known->StartTick = event.StartTick;
    known->EndTick = event.EndTick;
}

bool PremiumShopSave::HasEnded(DateTime now) const {
    return std::ranges::any_of(TimeGateEvent, [&](const auto& event) { return event.EndTick < now.Ticks; });
}

void PremiumShopSave::RemoveEnded(DateTime now) {
    std::erase_if(TimeGateEvent, [&](const auto& event) { return event.EndTick < now.Ticks; });
}

// --- The record

PremiumShopSave PremiumShopSave::Load() {
    auto save = FileBasedPrefs::LoadOrNew<PremiumShopSave>(PREMIUMSHOP_KEY);
    if (save.ResetDailySaveTick == 0) save.ResetDailySaveTick = UnbiasedTime::GetLocalResetTime(false).Ticks;
    return save;
}

void PremiumShopSave::Change(const std::function<void(PremiumShopSave&)>& change) {
    auto save = Load();
    change(save);
    FileBasedPrefs::Store(PREMIUMSHOP_KEY, save, true);
    SaveOwners::Call(PREMIUMSHOP_KEY, false);
}

void PremiumShopSave::AddRemoteEvent(const FireConfigPremiumEvent& announced) {
    constexpr float SecondsInAnHour = 3600;
    char text[64];
    std::snprintf(text, sizeof text, "%04d-%02d-%02d %02d:00:00", announced.Year, announced.Month, announced.Day,
                  announced.Hour);
    const auto start = DateTime::FromText(text);
    const float hours = announced.DurationHours;
    if (announced.EventName.empty() || !start || !std::isfinite(hours) || hours <= 0) return;

    const DateTime now = UnbiasedTime::GetNetworkTime();
    const DateTime end = start->AddSeconds(std::trunc(hours * SecondsInAnHour));
    if (end < now) return;
    Change([&](PremiumShopSave& save) {
        save.UpdateTimeGateEvent({.EventKey = announced.EventName, .StartTick = start->Ticks, .EndTick = end.Ticks},
                                 now);
    });
}

}  // namespace tundrel
