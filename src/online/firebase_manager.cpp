#include "online/firebase_manager.h"

#include "core/game_data_manager.h"
#include "engine/base/log.h"
#include "engine/services/services.h"

namespace tundrel {

engine::Ref<FirebaseManager> FirebaseManager::Instance;

std::string FirebaseManager::GetFirebaseID() {
    const auto user = engine::Services::Get().backend->GetAccounts().Current();
    return user ? user->id : "no ID";
}

void FirebaseManager::sendFirebaseAnalyticsEvents(const std::string& name, std::vector<ParameterElement> parameters) {
    if (Instance && Instance->SendEvent) Instance->SendEvent(name, parameters);
}

bool FirebaseManager::CheckItemBundle(const std::string& itemTypeName, bool addItemTag) {
    return GameDataManager::Instance->AssetBundleExist(addItemTag ? "KVRItem_" + itemTypeName : itemTypeName, true);
}

engine::Routine FirebaseManager::CheckBundleItemWait(std::string itemTypeName, bool addItemTag) {
    engine::log::Warning(itemTypeName + " is waited for: its bundle is not on this device");
    CheckOnDemandBundles({itemTypeName}, itemTypeName);
    while (!CheckItemBundle(itemTypeName, addItemTag)) co_await engine::RealSeconds(0.5);
}

void FirebaseManager::CheckOnDemandBundles(const std::vector<std::string>& assets, const std::string&) {
    if (GameDataManager::RequestDownloads) GameDataManager::RequestDownloads(assets);
}

}  // namespace tundrel
