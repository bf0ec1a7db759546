#include "trading/outcome/mission_reward.h"

#include <algorithm>
#include <utility>

#include "core/file_based_prefs.h"
#include "data/known_value.h"
#include "economy/base_ressources_manager.h"
#include "economy/gamedata_handler.h"
#include "economy/resources.h"
#include "engine/base/random.h"
#include "items/inventory.h"
#include "items/kinds/alpaca.h"
#include "items/kinds/alpaca_accessory.h"
#include "items/kinds/decoration.h"
#include "items/kinds/farm_product.h"
#include "items/kinds/goods.h"
#include "items/kinds/lootbox.h"
#include "scenes/item_factory.h"
#include "trading/extras/interactiv_traiding_manager.h"

namespace tundrel {

using engine::Shared;

namespace {

constexpr auto NotYetOwned = InventoryOwner::TradingMission;
using goods::Scrolls;
using goods::Tickets;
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
            if (type == goods::Berry) return std::make_shared<PremiumItem>(1, type, int(reward.itemLevel), NotYetOwned);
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

Shared<Item> Amount(const std::string& type, int amount) {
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

/// What each market's piece for the booth turned out to be when it was first shown.
struct PromisedPieces {
    static constexpr const char* SaveKey = "MPPS";
    struct Piece {
        std::string market, type;
        uint level = 0;
        tundrel::Rarity rarity{};
        std::vector<CombatStat> stats;
    };
    std::vector<Piece> pieces;
};
BOOST_DESCRIBE_STRUCT(PromisedPieces::Piece, (), (market, type, level, rarity, stats))
BOOST_DESCRIBE_STRUCT(PromisedPieces, (), (pieces))

/// None if the market has no piece.
Shared<DecorationItem> PieceOf(const TradingSequence& mission, bool isWon) {
    const std::string& type = mission.fixedLootboxReward;
    if (type.empty() || type == NoBox) return nullptr;
    const auto draw = [&](uint level, int rarity) {
        return ItemFactory::Instance->GetLootboxItem(type, false, level, rarity, NotYetOwned, false);
    };
    auto promised = FileBasedPrefs::LoadOrNew<PromisedPieces>(PromisedPieces::SaveKey);
    auto& pieces = promised.pieces;
    const auto known = std::ranges::find_if(pieces, [&](const auto& piece) {
        return piece.market == mission.NameKey && piece.type == type && IsKnown(piece.rarity);
    });
    const bool wasShown = known != pieces.end();
    const auto piece = wasShown ? draw(known->level, int(known->rarity)) : draw(0, -1);
    if (wasShown) piece->SetCombatStats(known->stats);
    if (wasShown != isWon) return piece;
    if (isWon)
        pieces.erase(known);
    else
        pieces.push_back({mission.NameKey, type, piece->Level(), piece->ItemRarity(), piece->CombatStats()});
    FileBasedPrefs::Store(PromisedPieces::SaveKey, promised, true);
    return piece;
}

/// Its lines as they are worth something to the player now.
std::vector<ItemResult> LinesOf(const TradingSequence& mission) {
    std::vector<ItemResult> lines;
    for (ItemResult line : mission.Reward) {
        const auto* kind = line.CreatedType == RewardType::Resource ? tundrel::Resource::Of(line.ItemType) : nullptr;
        if (kind) {
            const auto [item, amount] = kind->Payable(int(line.itemLevel));
            line.ItemType = item;
            line.itemLevel = uint(amount);
        }
        const auto same = std::ranges::find(lines, line.ItemType, &ItemResult::ItemType);
        if (kind && same != lines.end())
            same->itemLevel += line.itemLevel;
        else
            lines.push_back(std::move(line));
    }
    return lines;
}

}  // namespace

MissionReward::MissionReward(const TradingSequence& mission, bool withFilm) : m_withFilm(withFilm) {
    for (const auto& reward : LinesOf(mission)) Add(reward);
    if (const auto piece = PieceOf(mission, true)) Add([&] { return piece; }, false);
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
        m_unpaid.push_back(Amount(line.Item->ItemTypeName(), more));
        if (line.canDouble) m_lockedByAds.push_back(Amount(line.Item->ItemTypeName(), more));
    }
    CountUp(Tickets, m_tickets, found.GetCollectableReward(TradingCollectableType::Dollar), false);
}

void MissionReward::CountUp(const char* type, int& counted, int total, bool withFilm) {
    const int more = total - counted;
    if (more <= 0) return;
    counted = total;
    m_unpaid.push_back(Amount(type, more));
    if (withFilm) m_lockedByAds.push_back(Amount(type, more));
    const auto line =
        std::ranges::find(lines, type, [](const RewardLine& other) { return other.Item->ItemTypeName(); });
    if (line == lines.end())
        lines.push_back({Amount(type, more), 0, withFilm});
    else
        line->Item = Amount(type, int(line->Item->Level()) + more);
}

void MissionReward::Pay() { Grant(std::exchange(m_unpaid, {})); }
void MissionReward::PayForFilm() { Grant(std::exchange(m_lockedByAds, {})); }

std::vector<RewardLine> MissionReward::Promised(const TradingSequence& mission) {
    std::vector<RewardLine> lines;
    if (const auto piece = PieceOf(mission, false)) lines.push_back({piece});
    for (const auto& reward : LinesOf(mission))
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
