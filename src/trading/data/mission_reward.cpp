/*
 * Turns what a mission or a bus rush brings into items, and into the lines that show them. Rewards
 * of both kinds run through Add, which calls a maker and files the results under granted, under
 * lines and, if a film can double them, under lockedByAds; tickets and the fixed box are filed
 * directly. Making a thing doesn't give it to the player: Grant takes a list of items and hands
 * them over to the inventory or the resources. Promised uses the same makers, but only for
 * showing.
 */
#include "trading/data/mission_reward.h"

#include <algorithm>

#include "economy/base_ressources_manager.h"
#include "economy/gamedata_handler.h"
#include "engine/base/random.h"
#include "items/inventory.h"
#include "items/item_factory.h"
#include "items/kinds/alpaca.h"
#include "items/kinds/alpaca_accessory.h"
#include "items/kinds/decoration.h"
#include "items/kinds/farm_product.h"
#include "items/kinds/goods.h"
#include "items/kinds/lootbox.h"
#include "trading/extras/interactiv_traiding_manager.h"

namespace tundrel {

using engine::Shared;

namespace {

constexpr auto NotYetOwned = InventoryOwner::TradingMission;
constexpr const char* Scrolls = "Quest Scrolls";
constexpr const char* Tickets = "Auction Tickets";
constexpr const char* NoBox = "No Reward";

Customview LookOf(const ItemResult& reward) { return {Inventory::Instance().AddLookStat(reward.LookStats)}; }

Shared<Item> MakeAlpaca(const ItemResult& reward) {
    // Belongs to Init, not to NotYetOwned, because Grant looks for waiting alpacas under that
    // owner.
    const auto alpaca =
        std::make_shared<Alpaca>(reward.itemLevel, reward.ItemType, LookOf(reward), InventoryOwner::Init);
    alpaca->SetRarity(reward.Rarity);
    alpaca->Name = reward.ObjectName;
    alpaca->SetCombatStats(Alpaca::GetCombatValues(false, reward.Rarity, uint(alpaca->SkillLevel().CombatLevel),
                                                   GamedataHandler::GetAlpacaStatTemplateData(int(alpaca->Level())),
                                                   false));
    return alpaca;
}

/// None for a worker.
Shared<Item> Make(const ItemResult& reward) {
    const std::string& type = reward.ItemType;
    switch (reward.CreatedType) {
        // For a resource itemLevel is an amount, not a level; the helper Resource fills the same
        // argument with its amount.
        case RewardType::Resource:
            if (type == "PowerBonbon")
                return std::make_shared<PremiumItem>(1, type, int(reward.itemLevel), NotYetOwned);
            return std::make_shared<ResourceItem>(reward.itemLevel, type, NotYetOwned);
        case RewardType::Deco:
            return ItemFactory::Instance->GetFixedDecoItem(type, false, reward.itemLevel, reward.Rarity, NotYetOwned);
        case RewardType::Alpaca:
            return MakeAlpaca(reward);
        case RewardType::Products: {
            const auto product = std::make_shared<FarmProduct>(reward.itemLevel, type, NotYetOwned);
            product->SetRarity(reward.Rarity);
            product->SetStats(LookOf(reward));
            return product;
        }
        case RewardType::Rawmaterial: {
            const auto material = std::make_shared<RawMaterial>(reward.itemLevel, type, reward.Stackcount, NotYetOwned);
            material->SetStats(LookOf(reward));
            return material;
        }
        case RewardType::Lootbox:
            return std::make_shared<LootboxItem>(1, type, NotYetOwned, std::max(1, reward.Stackcount));
        case RewardType::Worker:
            break;
    }
    return nullptr;
}

Shared<Item> Resource(const std::string& type, int amount) {
    return std::make_shared<ResourceItem>(uint(amount), type, NotYetOwned);
}

/// What was tapped on the boards: each bag is worth 2 % of the coins, each scroll is one more.
int ExtraOf(const ItemResult& reward, const InteractivTraidingManager& found) {
    constexpr float ShareOfBag = 0.02f;
    // 1000 coins and 3 bags give 1000 * 0.02 * 3 = 60 more. Fractions are dropped, so 120 coins
    // and one bag give 2.
    if (reward.ItemType == BaseRessourcesManager::ALPACACOINKEY)
        return int(float(reward.itemLevel) * ShareOfBag *
                   float(found.GetCollectableReward(TradingCollectableType::Gold)));
    return reward.ItemType == Scrolls ? found.GetCollectableReward(TradingCollectableType::Effort) : 0;
}

}  // namespace

MissionReward::MissionReward(const TradingSequence& mission, const InteractivTraidingManager& found, bool withFilm) {
    for (const auto& reward : mission.Reward) Add(reward, found, withFilm);
    if (const int tickets = found.GetCollectableReward(TradingCollectableType::Dollar)) {
        granted.push_back(Resource(Tickets, tickets));
        lines.push_back({Resource(Tickets, tickets)});
    }
    if (!mission.fixedLootboxReward.empty() && mission.fixedLootboxReward != NoBox) {
        // The same piece goes into both lists, so the one shown is the one granted.
        const auto piece =
            ItemFactory::Instance->GetLootboxItem(mission.fixedLootboxReward, false, 0, -1, NotYetOwned, false);
        granted.push_back(piece);
        lines.push_back({piece});
    }
    FilmsLast();
}

void MissionReward::FilmsLast() {
    // Stable, so that within both groups the lines keep the order in which they were added.
    std::ranges::stable_partition(lines, [](const RewardLine& line) { return !line.needsFilm; });
}

void MissionReward::Add(const ItemResult& reward, const InteractivTraidingManager& found, bool withFilm) {
    // Make gives null for a worker, and this return keeps that null out of granted, where Grant
    // would use it.
    if (reward.CreatedType == RewardType::Worker) {
        bringsWorker = true;
        return;
    }
    const int extra = reward.CreatedType == RewardType::Resource ? ExtraOf(reward, found) : 0;
    // Anything else is given once, with or without a film.
    const bool canDouble = reward.CreatedType == RewardType::Resource || reward.CreatedType == RewardType::Lootbox;
    Add([&] { return Make(reward); }, extra, withFilm && canDouble);
}

/// What joins a stack when it is granted is shown as a thing of its own.
void MissionReward::Add(const std::function<Shared<Item>()>& make, int extra, bool withFilm) {
    const auto give = [&](Items& items) {
        items.push_back(make());
        if (extra > 0) items.push_back(Resource(items.back()->ItemTypeName(), extra));
    };
    give(granted);
    // The extra lies behind its thing: with one, the thing is the second from the end, else the
    // last.
    const auto& own = granted[granted.size() - (extra > 0 ? 2 : 1)];
    lines.push_back({dynamic_cast<const IStackable*>(own.get()) ? make() : own, extra});
    if (!withFilm) return;
    // Calls the maker again, so the locked things are separate from those granted. The extra
    // counts twice too: 100 coins with 6 extra leave 106 in either list.
    give(lockedByAds);
    lines.push_back({make(), extra, true});
}

MissionReward MissionReward::OfBusRush(int points, int wave, bool withFilm) {
    MissionReward reward;
    if (points != 0) reward.Add([&] { return Resource("Magic Fabric", points); }, 0, withFilm);
    const auto& row = GamedataHandler::GetBusRushInfoData(wave);
    // A chance of 25 hits on 1 to 25; 0 never hits and 100 always does.
    if (engine::random::RangeInclusive(1, 100) <= row.AlpacaAccessorieDropChance) {
        const Rarity rarity =
            AlpacaAccessoirieItem::RollRarity({row.ToCommon, row.ToUnCommon, row.ToRare, row.ToEpic, row.ToLegendary});
        // The piece is drawn once and cloned each time Add asks for it, so the granted, shown and
        // locked copies come from the same draw. If none is found, there is no line.
        if (const auto found = AlpacaAccessoirieItem::MakeRandom(rarity, true, NotYetOwned))
            reward.Add([&] { return found->Clone(NotYetOwned, false); }, 0, withFilm);
    }
    reward.FilmsLast();
    return reward;
}

// The fixed box stands first here, and workers, for whom Make gives null, get no line.
std::vector<RewardLine> MissionReward::Promised(const TradingSequence& mission) {
    std::vector<RewardLine> lines;
    const std::string& box = mission.fixedLootboxReward;
    if (!box.empty() && box != NoBox)
        lines.push_back({ItemFactory::Instance->GetLootboxItem(box, false, 0, -1, NotYetOwned, false)});
    for (const auto& reward : mission.Reward)
        if (const auto item = Make(reward)) lines.push_back({item});
    return lines;
}

void MissionReward::Grant(const Items& items) {
    for (const auto& item : items) {
        if (const auto alpaca = engine::Cast<Alpaca>(item)) {  // waits at the gate; only one can
            // Those waiting are deleted before the new alpaca is applied, since it has the same
            // owner and would go with them. Of two alpacas in one list the later one stays. It
            // keeps its owner and skips the change to Me below.
            for (const auto& waiting : Inventory::Instance().GetAlpacas(false, InventoryOwner::Init)) waiting->Delete();
            alpaca->GridID = 1;
            alpaca->GridCellIndex = 0;
            alpaca->ApplyToInventory();
            continue;
        }
        item->ChangeOwner(InventoryOwner::Me, true);
        if (const auto resource = engine::Cast<ResourceItem>(item))
            BaseRessourcesManager::Instance->AddResource(*resource);
        else
            item->ApplyToInventory();
    }
}

}  // namespace tundrel
