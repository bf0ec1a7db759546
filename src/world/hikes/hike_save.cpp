#include "world/hikes/hike_save.h"

#include <algorithm>

#include "engine/base/numbers.h"

namespace tundrel {

float HikeSaveElement::Percentage(DateTime now) const {
    const auto total = (HET - HST) / DateTime::PerMillisecond;
    const auto left = std::max<std::int64_t>(0, (HET - now.Ticks) / DateTime::PerMillisecond);
    return total > 0 ? 1 - float(left) / float(total) : 1;
}

int HikeSaveElement::SecondsLeft(DateTime now) const {
    return engine::ToInt(double(ToSeconds(std::max<std::int64_t>(0, HET - now.Ticks))));
}

int HikeSaveElement::ClaimableRewards(DateTime now) const {
    if (!IsOn()) return 0;
    const float walked = Percentage(now);
    return int(std::ranges::count_if(CRP, [&](float place) { return place <= walked; }));
}

void HikeSaveElement::Begin(std::uint32_t alpaca, DateTime now, double seconds) {
    AID = alpaca;
    HST = now.Ticks;
    HET = now.AddSeconds(seconds).Ticks;
    cR.clear();
}

void HikeSaveElement::End() {
    AID = 0;
    cR.clear();
}

bool HikeSaveElement::HoldToClock(DateTime now) {
    if (!IsOn() || HST <= now.Ticks) return false;
    HET -= HST - now.Ticks;
    HST = now.Ticks;
    return true;
}

HikeSaveElement* HikeSave::Find(int hike) {
    const auto found = std::ranges::find(hikeSaveElements, hike, &HikeSaveElement::HID);
    return found == hikeSaveElements.end() ? nullptr : &*found;
}

}  // namespace tundrel
