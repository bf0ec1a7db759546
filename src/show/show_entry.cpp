#include "show/show_entry.h"

#include <memory>

#include "engine/base/random.h"
#include "farm/dynamic_manager.h"
#include "game/game_data_manager.h"
#include "items/booth_table.h"
#include "items/inventory.h"
#include "items/kinds/alpaca.h"
#include "scenes/item_factory.h"
#include "show/show_rules.h"
#include "trading/data/trading_sequence.h"

namespace tundrel::talent_show {

TradingSet RollRivals(uint level) {
    TradingSet rivals;
    for (int i = 0; i < TeamSize; ++i) {
        EquippableSpawnElement alpaca;
        alpaca.TradingElementType = TradingElementType::Alpaca;
        alpaca.TypeName = Alpaca::ADAULT_KEY;
        alpaca.ItemLevel = level;
        alpaca.Name = DynamicManager::PickRandomNameForAlpaca();
        alpaca.Rarity = Rarity(engine::random::RangeInclusive(int(Rarity::common), int(Rarity::legendary)));
        const uint look = ItemFactory::Instance->createLook({}, {}, alpaca.Rarity, 0);
        alpaca.lookStats = Inventory::Instance().GetLookStat(look);
        rivals.spawnElements.push_back(std::move(alpaca));
    }
    return rivals;
}

void Prepare(const std::vector<engine::Shared<Alpaca>>& team) {
    constexpr int NoMission = -2;
    auto& inventory = Inventory::Instance();
    for (const auto& item : inventory.GetItemsByOwner(InventoryOwner::TradingObjects)) inventory.Remove(item);
    auto show = std::make_shared<TradingSequence>();
    show->MissionName.clear();
    setAlpaca(show->PlayerTraidingSet, team);
    show->EnemyTraidingSet = RollRivals(team.front()->Level());
    auto& game = *GameDataManager::Instance;
    game.TradingType = TradingType::AlpacaShow;
    game.currentEnemyLevel = show->EnemyLevel;
    game.TriedMissionIndex = NoMission;
    game.CustomtradingSequenceToLoad = std::move(show);
}

}  // namespace tundrel::talent_show
