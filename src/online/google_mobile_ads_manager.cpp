#include "online/google_mobile_ads_manager.h"

#include "core/game_data_manager.h"

namespace tundrel {

engine::Ref<GoogleMobileAdsManager> GoogleMobileAdsManager::Instance;

bool GoogleMobileAdsManager::CheckAdsState(AdType) const { return PlayFilm && GameDataManager::Use_Adds; }

void GoogleMobileAdsManager::ShowRewardedAd(std::function<void()> reward, AdType type) {
    if (CheckAdsState(type)) PlayFilm(type, std::move(reward));
}

}  // namespace tundrel
