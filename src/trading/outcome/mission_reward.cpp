#include "trading/outcome/mission_reward.h"

#include <algorithm>
#include <utility>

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
int ExtraOf(const Item& reward, const InteractivTraidingManager& found) {
    constexpr float ShareOfBag = 0.02f;
    if (reward.ItemTypeName() == BaseRessourcesManager::ALPACACOINKEY)
        return int(float(reward.Level()) * ShareOfBag *
                   float(found.GetCollectableReward(TradingCollectableType::Gold)));
    return reward.ItemTypeName() == Scrolls ? found.GetCollectableReward(TradingCollectableType::Effort) : 0;
}

}  // namespace

MissionReward::MissionReward(const TradingSequence& mission, bool withFilm) : m_withFilm(withFilm) {
    for (const auto& reward : mission.Reward) Add(reward);
    if (const std::string& box = mission.fixedLootboxReward; !box.empty() && box != NoBox) {
        const auto piece = ItemFactory::Instance->GetLootboxItem(box, false, 0, -1, NotYetOwned, false);
        Add([&] { return piece; }, false);
    }
}

MissionReward MissionReward::OfBusRush(int points, int wave, bool withFilm) {
    MissionReward reward;
    reward.m_withFilm = withFilm;
    reward.CountPoints(points);
    const auto& row = GamedataHandler::GetBusRushInfoData(wave);
    if (engine::random::RangeInclusive(1, 100) <= row.AlpacaAccessorieDropChance) {
        const Rarity rarity =
            AlpacaAccessoirieItem::RollRarity({row.ToCommon, row.ToUnCommon, row.ToRare, row.ToEpic, row.ToLegendary});
        if (const auto found = AlpacaAccessoirieItem::MakeRandom(rarity, true, NotYetOwned))
            reward.Add([&] { return found->Clone(NotYetOwned, false); }, withFilm);
    }
    return reward;
}

void MissionReward::Add(const ItemResult& reward) {
    if (reward.CreatedType == RewardType::Worker) {
        bringsWorker = true;
        return;
    }
    const bool canDouble = reward.CreatedType == RewardType::Resource || reward.CreatedType == RewardType::Lootbox;
    Add([&] { return Make(reward); }, m_withFilm && canDouble);
}

/// What joins a stack when it is paid is shown as a thing of its own.
void MissionReward::Add(const std::function<Shared<Item>()>& make, bool withFilm) {
    const auto own = make();
    m_unpaid.push_back(own);
    lines.push_back({dynamic_cast<const IStackable*>(own.get()) ? make() : own, 0, withFilm});
    if (withFilm) m_lockedByAds.push_back(make());
}

void MissionReward::CountFound(const InteractivTraidingManager& found) {
    for (RewardLine& line : lines) {
        const int more = ExtraOf(*line.Item, found) - line.extra;
        if (more <= 0) continue;
        line.extra += more;
        m_unpaid.push_back(Resource(line.Item->ItemTypeName(), more));
        if (line.canDouble) m_lockedByAds.push_back(Resource(line.Item->ItemTypeName(), more));
    }
    CountUp(Tickets, m_tickets, found.GetCollectableReward(TradingCollectableType::Dollar), false);
}

void MissionReward::CountUp(const char* type, int& counted, int total, bool withFilm) {
    const int more = total - counted;
    if (more <= 0) return;
    counted = total;
    m_unpaid.push_back(Resource(type, more));
    if (withFilm) m_lockedByAds.push_back(Resource(type, more));
    const auto line =
        std::ranges::find(lines, type, [](const RewardLine& other) { return other.Item->ItemTypeName(); });
    if (line == lines.end())
        lines.push_back({Resource(type, more), 0, withFilm});
    else
        line->Item = Resource(type, int(line->Item->Level()) + more);
}

void MissionReward::Pay() { Grant(std::exchange(m_unpaid, {})); }
void MissionReward::PayForFilm() { Grant(std::exchange(m_lockedByAds, {})); }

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
