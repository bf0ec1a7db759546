#include "trading/data/trading_sequence.h"

#include "core/texts.h"
#include "economy/gamedata_handler.h"
#include "engine/base/numbers.h"
#include "items/kinds/farm_product.h"

namespace tundrel {

std::string TradingSequence::Name() const {
    const auto name = texts::Find(NameKey);
    return name ? *name : MissionName;
}

std::string TradingSequence::Boss() const {
    return IsBossMission() && !spawnSets.specialSpawns.empty() ? spawnSets.specialSpawns[0].SpecialCustomer : "";
}

int TradingSequence::GetItemValue(const TradingPoduct& product, const std::string& objectTrend) {
    constexpr float InFashion = 1.15f;
    if (product.Rarity > Rarity::legendary) return 0;
    const auto& row = GamedataHandler::GetProductInfoData(product.ProductName, product.ItemLevel);
    const int values[] = {row.CommonValue, row.UnCommonValue, row.RareValue, row.EpicValue, row.LegendValue};
    const int value = values[int(product.Rarity)];
    return product.ProductName == objectTrend ? engine::ToInt(float(value) * InFashion) : value;
}

int TradingSequence::GetItemValue(const FarmProduct& product, const std::string& objectTrend) {
    return GetItemValue(
        TradingPoduct{product.ItemTypeName(), product.Level(), product.ItemRarity(), uint(product.GetStatID())},
        objectTrend);
}

}  // namespace tundrel
