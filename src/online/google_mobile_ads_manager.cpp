#include "online/google_mobile_ads_manager.h"

namespace tundrel {

engine::Ref<GoogleMobileAdsManager> GoogleMobileAdsManager::Instance;

}  // namespace tundrel
