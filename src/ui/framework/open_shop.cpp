#include "ui/framework/open_shop.h"

#include "core/event_bus.h"
#include "ui/framework/opens_later.h"

namespace tundrel {

void OpenPremiumShop(std::vector<ShopLayer> layers, const std::string& source) {
    if (OpensLater(EventName::OpenPremiumShop)) return;
    KVREventManager::TriggerEventGeneric(EventName::OpenPremiumShop,
                                         {EventArgSpec(std::move(layers)), EventArg{.valueString = source}});
}

}  // namespace tundrel
