/*
 * Writes the state of one hike as text and refreshes it a little over every half second once init
 * has given an index.
 */
#include "world/hikes/hike_overlay_timer.h"

#include "core/kvr_utils.h"
#include "core/loca_helper.h"
#include "core/unbiased_time.h"
#include "engine/base/clock.h"
#include "engine/base/strings.h"
#include "engine/scene/type.h"
#include "world/hikes/hike_map_behavior.h"

namespace tundrel {

static const engine::KnownType<HikeOverlayTimer> known;

// IsOn is asked first: only a hike that has begun can be over or have time left.
std::string HikeOverlayTimer::TextOf(const HikeSaveElement& record) {
    const auto now = UnbiasedTime::GetNetworkTime();
    if (!record.IsOn()) return LocaHelper::GetSingleWord("Start");
    if (record.IsOver(now)) return LocaHelper::GetSingleWord("Ready");
    return std::string(engine::Trim(KVRUtils::ConvertSecToFormat(record.SecondsLeft(now), 2)));
}

// Needs a HikeMapBehavior, and creates the record if there is none.
void HikeOverlayTimer::UpdateTimer() { setText(TextOf(HikeMapBehavior::Instance->GetHikeSaveElement(m_hikeIndex))); }

void HikeOverlayTimer::Frame() {
    constexpr float Often = 0.5f;
    if (m_hikeIndex == -1 || (m_updateTimer += engine::clock::Delta()) <= Often) return;
    m_updateTimer = 0;
    UpdateTimer();
}

}  // namespace tundrel
