#include "economy/open_shop.h"

#include "core/event_bus.h"

namespace tundrel {

void OpenPremiumShop(std::vector<ShopLayer> layers, const std::string& source) {
    Bus::TriggerEventGeneric(EventName::OpenPremiumShop,
                             {EventArgSpec(std::move(layers)), EventArg{.valueString = source}});
}

}  // namespace tundrel
