#include "farm/rooms/types/waiting_goods.h"

#include <algorithm>

#include "farm/base_room.h"
#include "farm/rooms/types/generator_room.h"
#include "items/inventory.h"
#include "items/kinds/building.h"

namespace tundrel {

WaitingGoods WaitingGoods::In(const std::string& type) {
    WaitingGoods waiting;
    constexpr int UnderConstruction = -1;
    int most = UnderConstruction - 1;
    for (const auto& item : Inventory::Instance().GetItemByName(type)) {
        const auto building = engine::Cast<Building>(item);
        const auto body = BaseRoom::Of(building);
        const auto maker = body && body->IsController() ? body->object().Get<GeneratorRoom>() : nullptr;
        if (!maker) continue;
        const int ready = building->IsBuilded ? maker->GetCombinedGeneratedResource() : UnderConstruction;
        waiting.amount += std::max(0, ready), waiting.capacity += maker->StoreCapacity();
        if (ready > most) waiting.room = building, most = ready;
    }
    return waiting;
}

}  // namespace tundrel
