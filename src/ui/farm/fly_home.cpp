#include "ui/farm/fly_home.h"

#include "core/event_bus.h"
#include "engine/scene/world.h"
#include "scenes/fx_collect_items.h"
#include "ui/farm/in_game_ui.h"
#include "ui/farm/purse_bar.h"

namespace tundrel {

using namespace engine;

void FlyHome(Vec3 from, const std::string& itemType, int pieces, std::optional<Vec3> target) {
    const auto purse = world::Find<PurseBar>();
    const auto buttons = world::Find<InGameUI>();
    if (!target && purse) target = purse->IconPosition(itemType);
    const bool goesIntoBag = !target && buttons;
    if (goesIntoBag) target = buttons->InventoryIconPosition();
    const auto arrives = [bag = goesIntoBag ? buttons : nullptr] {
        KVREventManager::TriggerEvent(EventName::UpdateResourceUI);
        if (bag) bag->AnimateInventoryIconScale();
    };
    if (!target || !FX_CollectItems::Fly(Vec3(Vec2(from), 0), *target, itemType, pieces, arrives))
        KVREventManager::TriggerEvent(EventName::UpdateResourceUI);
}

}  // namespace tundrel
