#include "farm/characters/booth_helpers.h"

#include "core/event_bus.h"
#include "core/lessons.h"
#include "farm/base_room.h"
#include "items/inventory.h"
#include "items/kinds/alpaca.h"
#include "items/kinds/booth.h"
#include "items/kinds/building.h"
#include "items/kinds/worker.h"

namespace tundrel {

void FillEmptyBooth() {
    auto& inventory = Inventory::Instance();
    const auto showcase = Booth::GetShowcase();
    const auto room = BaseRoom::Of(showcase);
    if (!room || IsTaught()) return;
    const auto bring = [&](const auto& team, const auto& waiting, bool hasHome) {
        if (!team.empty() || waiting.empty() || !hasHome) return;
        room->SetDynamicToRoom(waiting.front(), false, engine::Vec3(0), nullptr);
        waiting.front()->ChangeOwner(InventoryOwner::Me, true);
        Bus::TriggerEvent(EventName::UpdateAlpacaCount);
    };
    bring(Booth::GetBoothAlpaca(), inventory.GetAlpacas(true, InventoryOwner::Init),
          inventory.GetFarmAlpacaCount() < inventory.GetAlpacaSize());
    bring(Booth::GetBoothWorker(), inventory.GetWorker(InventoryOwner::Init),
          int(inventory.GetWorker(InventoryOwner::Me).size()) < inventory.GetWorkerSize());
}

}  // namespace tundrel
