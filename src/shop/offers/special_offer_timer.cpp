#include "shop/offers/special_offer_timer.h"

#include <utility>

#include "core/kvr_utils.h"
#include "core/loca_helper.h"
#include "engine/base/clock.h"
#include "engine/scene/type.h"
#include "shop/special_offer_manager.h"

namespace tundrel {

static const engine::KnownType<SpecialOfferTimer> known;

void SpecialOfferTimer::Frame() {
    m_tick += engine::clock::Delta();
    if (m_tick <= 1) return;
    m_tick = 0;
    Update();
}

void SpecialOfferTimer::Update() {
    const auto offers = SpecialOfferManager::Instance;
    const std::int64_t seconds = offers ? offers->GetRestGoldenTimeSec() : 0;
    Timer->SetText(seconds == 0 ? LocaHelper::GetSingleWord("Offer") : KVRUtils::ConvertSecToFormat(int(seconds), 2));
    const bool hasJustEnded = std::exchange(lastUpdate, seconds) != 0 && seconds == 0;
    if (hasJustEnded && offers->GetAvailableOffers().empty()) ParentToDeactivate->SetActive(false);
}

}  // namespace tundrel
