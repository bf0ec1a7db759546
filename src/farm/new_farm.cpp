#include "farm/new_farm.h"

#include "engine/assets/bundles.h"
#include "engine/base/log.h"
#include "engine/base/random.h"
#include "engine/data/json.h"
#include "items/inventory.h"
#include "items/item_factory.h"
#include "items/kinds/alpaca.h"
#include "items/kinds/building.h"
#include "items/kinds/worker.h"

namespace tundrel {

namespace {

template <class Record>
Record ReadStart(const std::string& name) {
    const auto text = engine::bundles::Text(name);
    const auto record = text ? engine::json::Read<Record>(*text) : std::nullopt;
    if (!record) engine::log::Error(name + " can't be read");
    return record.value_or(Record{});
}

/// The first helpers can be told apart from afar.
HumanSkinning LookOfHelper(int number) {
    return ItemFactory::GetRandomHumanLook(HumanType::Employee, number % 2,
                                           engine::random::Range(0, 2) + number % 2 * 2);
}

/// Newcomers stand at the entrance, which is the first cell of the first grid.
void Welcome(const InitBaseSpawn::ItemSpawn& item, std::vector<int>& coats) {
    auto& inventory = Inventory::Instance();
    const auto owner = InventoryOwner(item.inventoryOwner);
    engine::Shared<Character> newcomer;
    if (ItemType(item.itemType) == ItemType::Alpaca) {
        int coat = -1;
        if (const int* drawn = engine::random::Pick(coats)) std::erase(coats, coat = *drawn);
        const Customview look{ItemFactory::Instance->createLook({}, {}, Rarity(item.ItemRarity), 0, {}, coat)};
        const auto alpaca = Alpaca::Create(0, item.ItemLevel, item.TypeName, true, look, owner);
        alpaca->SetRarity(Rarity(item.ItemRarity));
        newcomer = alpaca;
    } else if (ItemType(item.itemType) == ItemType::Worker) {
        const auto worker = inventory.GetRandomHuman(item.ItemLevel, item.TypeName, true, owner, HumanType::Employee);
        worker->SetSkinning(LookOfHelper(int(inventory.GetWorker(InventoryOwner::All).size())));
        newcomer = worker;
    }
    if (!newcomer) return engine::log::Error("Nobody can begin a farm with " + item.TypeName);
    newcomer->SetGridID(BaseGridSystem::Instance->gridSystems.front()->GridID);
    newcomer->SetRoomIndex(0);
}

}  // namespace

InitBaseSpawn InitBaseSpawn::Load() { return ReadStart<InitBaseSpawn>("newgame/InitBaseSpawn"); }

std::vector<GridShape> LoadGrids() { return ReadStart<NewGrids>("newgame/Grids").Grids; }

void WelcomeFirstInhabitants(const InitBaseSpawn& start) {
    std::vector<int> coats{0, 1, 7};  // milk, honey and chestnut: the first ones are never mixed up
    for (const auto& item : start.StartItems) Welcome(item, coats);
}

}  // namespace tundrel
