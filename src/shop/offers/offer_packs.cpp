#include "shop/offers/offer_packs.h"

#include <algorithm>
#include <vector>

#include "core/event_bus.h"
#include "core/file_based_prefs.h"
#include "data/goods.h"
#include "economy/gamedata_handler.h"
#include "engine/base/numbers.h"
#include "items/booth_table.h"
#include "items/combat_stats.h"
#include "items/inventory.h"
#include "items/kinds/booth.h"
#include "items/kinds/decoration.h"
#include "scenes/item_factory.h"
#include "shop/in_app_purchasing_store.h"
#include "shop/pack_goods.h"
#include "shop/special_offer_manager.h"

namespace tundrel {

using namespace offer_packs;
using namespace pack_goods;

namespace {

const PackGoods starter(StarterPack::Product, [] {
    GiveDiamonds(StarterPack::DiamondCount);
    GiveCounted(goods::Tickets, StarterPack::TicketCount);
});

const PackGoods berries(BerryPack::Product, [] {
    GiveDiamonds(BerryPack::DiamondCount);
    GiveCounted(goods::Tickets, BerryPack::TicketCount);
    GiveStack(goods::Berry, BerryPack::BerryCount);
    SpecialOfferManager::PurchaseBerryPack();
});

const PackGoods big(BigPack::Product, [] {
    GiveDiamonds(BigPack::DiamondCount);
    GiveCounted(goods::Key, BigPack::KeyCount);
    GiveCounted(goods::Fabric, BigPack::PatchesCount());
    GiveCounted(goods::Pigment, BigPack::PigmentCount);
    SpecialOfferManager::PurchaseBigPack();
});

const PackGoods love(AlpacaLove::Product, [] {
    GiveDiamonds(AlpacaLove::DiamondCount, 12);
    GiveCounted(goods::Tickets, AlpacaLove::TicketCount, 12);
});

/// A booth is rolled once for each offer: the player gets the one that he was shown.
struct RolledBooth {
    static constexpr const char* SaveKey = "GBRS";
    std::int64_t offer = 0;
    uint level = 0;
    std::vector<CombatStat> stats;
};
BOOST_DESCRIBE_STRUCT(RolledBooth, (), (offer, level, stats))

engine::Shared<DecorationItem> MakeGoldenBooth(bool isForPlayer) {
    const auto [strength, look, offer] = SpecialOfferManager::LastGoldenBooth();
    auto rolled = FileBasedPrefs::LoadOrNew<RolledBooth>(RolledBooth::SaveKey);
    const bool wasShown = rolled.offer == offer && !rolled.stats.empty();
    const auto booth =
        ItemFactory::Instance->GetLootboxItem(strength, isForPlayer, wasShown ? rolled.level : 0, -1,
                                              isForPlayer ? InventoryOwner::Me : InventoryOwner::TradingObjects, false);
    if (wasShown)
        booth->SetCombatStats(rolled.stats);
    else
        FileBasedPrefs::Store(RolledBooth::SaveKey, RolledBooth{offer, booth->Level(), booth->CombatStats()}, true);
    if (look != strength) booth->ChangeType(look, isForPlayer);
    return booth;
}

const PackGoods goldenBooth(GoldenBooth::Product, [] {
    const auto booth = MakeGoldenBooth(true);
    if (const auto own = Inventory::Instance().OwnBooth()) own->EquipItem(booth);
    Inventory::Instance().SaveInventory(false);
    SpecialOfferManager::PurchaseGoldenBooth();
    Bus::TriggerEventGeneric(EventName::SpawnBooth, {EventArgSpec(BoothTable::OfPlayer())});
});

/// All pieces together, at their mean level. None have no power.
float PowerOf(const std::vector<engine::Shared<Item>>& pieces) {
    if (pieces.empty()) return 0;
    uint levels = 0;
    for (const auto& piece : pieces) levels += piece->Level();
    return CombatStatContainer::GetTradingStats(pieces).getTradingPowerEstimate(levels / uint(pieces.size()));
}

}  // namespace

int BigPack::RoundedPatches(int cost) {
    constexpr int PatchesUpgradeCount = 45;
    const int patches = cost * PatchesUpgradeCount;
    const int step = patches <= 1000 ? 10 : patches <= 10000 ? 100 : 1000;
    return (patches + step - 1) / step * step;
}

int BigPack::PatchesCount() {
    return RoundedPatches(GamedataHandler::GetAlpacaAccessoireCost(uint(GamedataHandler::GetPlayerLevel().Level)));
}

engine::Shared<DecorationItem> GoldenBooth::Preview() { return MakeGoldenBooth(false); }

int GoldenBooth::PowerGain(const engine::Shared<DecorationItem>& booth) {
    const auto own = Inventory::Instance().OwnBooth();
    auto pieces = own ? own->GetEquippedItem() : std::vector<engine::Shared<Item>>();
    const float now = PowerOf(pieces) * (own && own->IsGolden() ? Booth::GoldenMultiplier : 1);
    std::erase_if(pieces, [](const auto& piece) {
        const auto decoration = engine::Cast<DecorationItem>(piece);
        return decoration && decoration->m_slotPosition == SlotPosition::Booth;
    });
    pieces.push_back(booth);
    return std::max(0, engine::ToInt(PowerOf(pieces) * Booth::GoldenMultiplier) - engine::ToInt(now));
}

}  // namespace tundrel
