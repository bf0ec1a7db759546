#include "online/firebase_manager.h"

namespace tundrel {

engine::Ref<FirebaseManager> FirebaseManager::Instance;

void FirebaseManager::sendFirebaseAnalyticsEvents(const std::string& name, std::vector<ParameterElement> parameters) {
    if (Instance && Instance->SendEvent) Instance->SendEvent(name, parameters);
}

}  // namespace tundrel
