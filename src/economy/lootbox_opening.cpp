#include <algorithm>
#include <array>

#include "core/calls.h"
#include "core/lessons.h"
#include "core/report.h"
#include "data/goods.h"
#include "economy/base_ressources_manager.h"
#include "economy/gamedata_handler.h"
#include "engine/base/numbers.h"
#include "engine/base/random.h"
#include "items/inventory.h"
#include "items/item_rolls.h"
#include "items/kinds/alpaca_accessory.h"
#include "items/kinds/decoration.h"
#include "items/kinds/goods.h"
#include "items/kinds/lootbox.h"

// What is in the box.
namespace tundrel {

namespace {

using Rewards = std::vector<engine::Shared<Item>>;
constexpr auto Me = InventoryOwner::Me;

int Percent() { return engine::random::RangeInclusive(1, 100); }

void GiveAmounts(const ILootboxable::Result& contents, Rewards& rewards) {
    for (const auto& [element, span] : contents) {
        const std::string& type = element.Type;
        if (type == "Deco") continue;
        const int amount = engine::random::RangeInclusive(span.first, span.second);
        if (type == goods::SkinVoucher || type == goods::Berry) {
            PremiumItem::Create(0, 1, type, amount, true, Me);
            rewards.push_back(std::make_shared<PremiumItem>(1, type, amount, Me));
        } else {
            // What the purse has no room for is lost, though the player sees all that was in the box.
            const auto found = std::make_shared<ResourceItem>(uint(amount), type, Me);
            BaseRessourcesManager::Instance->AddResource(*found);
            rewards.push_back(found);
        }
    }
}

engine::Shared<Item> RandomPiece(Rarity rarity) {
    return ItemRolls::Instance->GetLootboxItem("", true, 0, int(rarity), Me, true);
}

/// Each success halves the chance of the next roll.
void RollPieces(const DropChanceTable& table, int chance, int leagueRank, Rewards& rewards) {
    const std::array weights{table.percentageToCommon, table.percentageToUncommon, table.percentageToRare,
                             table.percentageToEpic, table.percentageToLegendary};
    for (int roll = 0; roll < table.rolledItemCount; ++roll) {
        if (chance < engine::random::RangeInclusive(0, 100)) continue;
        chance /= 2;
        const int drawn = Percent();
        int rarity = 0;
        for (int sum = weights[0]; sum < drawn && ++rarity < int(weights.size());) sum += weights[std::size_t(rarity)];
        if (rarity == int(weights.size())) continue;  // a blank
        if (leagueRank != 0)
            rewards.push_back(GamedataHandler::GenerateLeagueDecoReward(leagueRank));
        else
            rewards.push_back(RandomPiece(Rarity(rarity)));
    }
}

void RollAccessories(const DropChanceTable& table, int chance, Rewards& rewards) {
    const std::array weights{table.AlpacaAccToCommon, table.AlpacaAccToUncommon, table.AlpacaAccToRare,
                             table.AlpacaAccToEpic, table.AlpacaAccToLegendary};
    for (int roll = 0; roll < table.AlpacaAccRolls; ++roll) {
        if (chance < engine::random::RangeInclusive(0, 100)) continue;
        const auto accessory = AlpacaAccessoirieItem::MakeRandom(AlpacaAccessoirieItem::RollRarity(weights), true, Me);
        if (!accessory) return;
        accessory->ApplyToInventory();
        rewards.push_back(accessory);
        chance /= 2;
    }
}

void GiveSpecialRewards(const DropChanceTable& table, Rewards& rewards) {
    auto& inventory = Inventory::Instance();
    for (const auto& type : table.specialReward) {
        const auto shown = inventory.ConvertItemFromString(type, 1, 1, Rarity::common, false);
        if (!shown) continue;
        inventory.ConvertItemFromString(type, 1, 1, Rarity::common, true);
        rewards.push_back(shown);
    }
}

}  // namespace

ILootboxable::Result LootboxItem::GetLootboxResult() const {
    const auto [table, worth] = GamedataHandler::GetLootBoxTable(TableName());
    Result result;
    for (const Rarity rarity : table.fixItems) {
        const LootboxElement piece{"Deco", rarity};
        const auto known = std::ranges::find(result, piece, &Result::value_type::first);
        if (known == result.end())
            result.push_back({piece, {1, 1}});
        else
            ++known->second.first, ++known->second.second;
    }
    const int percentages[] = {table.percentageToCommon, table.percentageToUncommon, table.percentageToRare,
                               table.percentageToEpic, table.percentageToLegendary};
    for (int rarity = 0; rarity < int(std::size(percentages)); ++rarity)
        if (percentages[rarity] != 0) result.push_back({{"Deco", Rarity(rarity)}, {0, table.rolledItemCount}});

    const auto addResource = [&](const char* type, float units, int min, int max) {
        const std::pair span{engine::ToInt(units * float(min)), engine::ToInt(units * float(max))};
        if (span != std::pair(0, 0)) result.push_back({{type, Rarity::common}, span});
    };
    auto& purse = BaseRessourcesManager::Instance->PlayerPurse();
    addResource(BaseRessourcesManager::ALPACACOINKEY, table.CoinUnits, worth.CoinValueMin, worth.CoinValueMax);
    addResource(BaseRessourcesManager::FOODKEY, table.FoodUnits, worth.FoodValueMin, worth.FoodValueMax);
    if (purse.GetWoodLimit() != 0)
        addResource(BaseRessourcesManager::WOODKEY, table.WoodUnits, worth.WoodValueMin, worth.WoodValueMax);
    if (purse.GetMetalLimit() != 0)
        addResource(BaseRessourcesManager::METALKEY, table.MetalUnits, worth.MetalValueMin, worth.MetalValueMax);

    const std::pair<const char*, int> counts[] = {{goods::Tickets, table.TicketCount},
                                                  {BaseRessourcesManager::PREMIUMCOINKEY, table.DiamondCount},
                                                  {goods::Berry, table.BerryCount},
                                                  {goods::Pigment, table.PigmentCount},
                                                  {goods::SkinVoucher, table.SkinVoucherCount}};
    for (const auto& [type, count] : counts)
        if (count != 0) result.push_back({{type, Rarity::common}, {count, count}});
    return result;
}

std::vector<engine::Shared<Item>> LootboxItem::OpenObject(bool selfManaged) {
    const std::string tableName = TableName();
    Rewards rewards;
    GiveAmounts(GetLootboxResult(), rewards);
    if (IsTaught()) {
        rewards.push_back(ItemRolls::Instance->GetLootboxItem("Addon Table Sale", true, 0, -1, Me, true));
    } else {
        const bool isOfLeague = tableName.find("LeagueChest") != std::string::npos;
        const auto table = GamedataHandler::GetLootBoxTable(tableName).dropTable;
        for (const Rarity rarity : table.fixItems) rewards.push_back(RandomPiece(rarity));
        RollPieces(table, isOfLeague ? 100 : table.rollStartPercentage, LeagueRank(), rewards);
        if (HasLearned(Lesson::AlpacaAccessory))
            RollAccessories(table, isOfLeague ? 0 : table.AlpacaAccChance, rewards);
        GiveSpecialRewards(table, rewards);
    }
    std::erase(rewards, nullptr);
    Count("OPCH", 1);
    if (!selfManaged) return rewards;

    Report("box_opened", {{"name_id", ItemTypeName()}});
    ShowReward(rewards, tableName);
    auto& inventory = Inventory::Instance();
    inventory.ReduceCount(ItemTypeName(), 1, true, Level(), -1, Me);
    inventory.SaveInventory(false);
    return rewards;
}

}  // namespace tundrel
