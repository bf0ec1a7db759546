/*
 * Shows on how many hikes something can be claimed, counted anew at a steady interval and whenever
 * the object is shown.
 */
#include "world/hikes/hike_indicator.h"

#include "engine/scene/type.h"
#include "world/hikes/hike_map_behavior.h"

namespace tundrel {

static const engine::KnownType<HikeIndicator> known;

void HikeIndicator::Created() {
    constexpr float Often = 1;
    Every(
        Often,
        [this] {
            if (object().IsActive()) UpdateIndicator();
        },
        Often);
}

void HikeIndicator::UpdateIndicator() {
    // Without a HikeMapBehavior the count is 0, which hides the image.
    const int hikes = HikeMapBehavior::Instance ? HikeMapBehavior::Instance->GetAllHikeClaimable() : 0;
    m_indicatorImage->SetActive(hikes > 0);
    m_indicatorText->SetText(std::to_string(hikes));
}

}  // namespace tundrel
