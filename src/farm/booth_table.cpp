#include "farm/booth_table.h"

#include "items/inventory.h"
#include "items/kinds/alpaca.h"
#include "items/kinds/booth.h"
#include "items/kinds/worker.h"

namespace tundrel {

engine::Shared<BoothTable> BoothTable::OfPlayer() {
    const auto booth = engine::Cast<Booth>(Inventory::Instance().GetFirstItem(std::string(Booth::BOOTH_KEY)));
    return std::make_shared<BoothTable>(
        BoothTable{booth, Booth::GetBoothAlpaca(), Booth::GetBoothWorker(), tundrel::InventoryOwner::Me});
}

}  // namespace tundrel
