#include "shop/offers/alpaca_of_the_day.h"

#include <algorithm>
#include <iterator>
#include <string>
#include <vector>

#include "core/file_based_prefs.h"
#include "economy/gamedata_handler.h"
#include "engine/base/random.h"
#include "farm/base_room.h"
#include "farm/characters/newcomers.h"
#include "farm/dynamic_manager.h"
#include "items/combat_stats.h"
#include "items/factory_data.h"
#include "items/inventory.h"
#include "items/kinds/alpaca.h"
#include "items/kinds/booth.h"
#include "items/kinds/building.h"
#include "shop/in_app_purchasing_store.h"

namespace tundrel {

using namespace engine;

namespace {

constexpr int AlpacaSkillBuff = 1;

/// Three colours, each from a richer palette than the one before, run into each other below a pattern.
struct Coat {
    int colors[3];
    int gradient, pattern, tiling, offset;
    int head, face, ears, eyes;
};
LookStats LookOf(const Coat& coat) {
    return {.C0 = coat.colors[0],
            .C0T = int(ColorType::complex),
            .C1 = coat.colors[1],
            .C1T = int(ColorType::advanced),
            .C2 = coat.colors[2],
            .C2T = int(ColorType::special),
            .RC = int(Rarity::legendary),
            .G = coat.gradient,
            .GTY = 1,
            .P = coat.pattern,
            .PTY = 1,
            .PS = 3,
            .PO = coat.offset,
            .PT = coat.tiling,
            .PHI = coat.head,
            .PFI = coat.face,
            .PEAI = coat.ears,
            .PEI = coat.eyes};
}

/// Coats that are worth a second look.
constexpr Coat coats[] = {
    {{2, 2, 2}, 0, 0, 4, 2, 2, 4, 0, 1},  // lilac and plum, a moonlit night
    {{1, 0, 0}, 1, 1, 3, 5, 6, 9, 1, 0},  // sky and denim
    {{0, 3, 3}, 2, 2, 4, 1, 7, 1, 3, 2},  // rose and wine
    {{3, 1, 2}, 3, 3, 3, 4, 3, 8, 0, 3},  // a sunset
    {{5, 2, 1}, 1, 2, 5, 3, 4, 5, 2, 1},  // snow and lavender
    {{4, 3, 2}, 0, 1, 4, 6, 9, 0, 1, 5},  // coral and honey
};

/// The herd's best in trade, and a step more.
uint LevelOfTheBest() {
    int best = 0;
    const auto herd = Inventory::Instance().GetAllFarmAlpacas(false);
    for (const auto& alpaca : herd) best = std::max(best, alpaca->SkillLevel().CombatLevel);
    return uint(herd.empty() ? GamedataHandler::GetPlayerLevel().Level : best);
}

std::vector<CombatStat> RollStats(const Alpaca& alpaca) {
    return Alpaca::GetCombatValues(alpaca.alpacaEffect.has_value(), alpaca.ItemRarity(), alpaca.TradingPowerLevel(),
                                   GamedataHandler::GetAlpacaStatTemplateData(int(alpaca.Level())), true);
}

void RollBestOfTen(Alpaca& alpaca) {
    int best = -1;
    for (int draw = 0; draw < 10; ++draw) {
        auto stats = RollStats(alpaca);
        const int power = CombatStatContainer::GetTradingPowerEstimateRounded(stats, alpaca.TradingPowerLevel());
        if (power <= best) continue;
        best = power;
        alpaca.SetCombatStats(std::move(stats));
    }
}

/// A payment may come after three in the morning: the one that was shown waits for it.
struct AskedForAlpaca {
    static constexpr const char* SaveKey = "AOTA";
    uint id = 0;
    bool isFromEarlier = false;  // another one is on offer by now
};
BOOST_DESCRIBE_STRUCT(AskedForAlpaca, (), (id, isFromEarlier))

AskedForAlpaca Asked() { return FileBasedPrefs::LoadOrNew<AskedForAlpaca>(AskedForAlpaca::SaveKey); }
void Store(const AskedForAlpaca& asked) { FileBasedPrefs::Store(AskedForAlpaca::SaveKey, asked, true); }
bool WaitsForPayment(const Alpaca& alpaca, const AskedForAlpaca& asked) {
    return asked.isFromEarlier && alpaca.UniqueID == asked.id;
}

std::vector<Shared<Alpaca>> Offered() { return Inventory::Instance().GetAlpacas(true, InventoryOwner::Offers); }

void MoveIn(const Shared<Alpaca>& alpaca) {
    alpaca->ChangeOwner(InventoryOwner::Me, false);
    if (const auto farm = DynamicManager::Instance) {
        if (const auto room = BaseRoom::Of(alpaca->GetPlacedBuilding())) room->MakeSpaceInRoomForAlpaca(false);
        farm->SpawnDynamic(alpaca, true);
        WelcomeNewAlpaca(alpaca);
    }
    Inventory::Instance().SaveInventory(false);
}

const PackGoods friendForMoney(AlpacaOfTheDay::Product, [] {
    const auto offered = Offered();
    const auto asked = std::ranges::find(offered, Asked().id, &Alpaca::UniqueID);
    Store(AskedForAlpaca());
    if (asked != offered.end()) return MoveIn(*asked);
    if (!AlpacaOfTheDay::Get()) AlpacaOfTheDay::Renew();  // it is paid for
    AlpacaOfTheDay::TakeHome();
});

}  // namespace

Shared<Alpaca> AlpacaOfTheDay::Get() {
    for (const auto& alpaca : Offered())
        if (!WaitsForPayment(*alpaca, Asked())) return alpaca;
    return nullptr;
}

void AlpacaOfTheDay::AskedFor() {
    const auto alpaca = Get();
    if (!alpaca) return;
    for (const auto& other : Offered())
        if (other != alpaca) other->Delete();  // he has thought better of that one
    Store({.id = alpaca->UniqueID});
}

void AlpacaOfTheDay::Renew() {
    auto& inventory = Inventory::Instance();
    std::vector<LookStats> all, others;
    std::ranges::transform(coats, std::back_inserter(all), &LookOf);
    others = all;
    auto asked = Asked();
    for (const auto& yesterday : Offered()) {
        const auto worn = yesterday->GetCustomView();
        if (worn) std::erase(others, inventory.GetLookStat(worn->LookStatsID));
        if (yesterday->UniqueID != asked.id)
            yesterday->Delete();
        else if (!std::exchange(asked.isFromEarlier, true))
            Store(asked);
    }
    const auto* coat = random::Pick(others.empty() ? all : others);
    const auto alpaca = Alpaca::Create(0, LevelOfTheBest(), std::string(Alpaca::ADAULT_KEY), true,
                                       Customview{inventory.AddLookStat(*coat)}, InventoryOwner::Offers);
    alpaca->SetRarity(Rarity::legendary);
    if (const auto farm = DynamicManager::Instance) {
        alpaca->SetGridID(farm->EnterenceGrid);
        alpaca->SetRoomIndex(farm->EntranceCell);
    }
    alpaca->SetName(DynamicManager::PickRandomNameForAlpaca());
    alpaca->SetEffect(Alpaca::GetRandomEffect(Rarity::legendary, int(alpaca->Level())));
    alpaca->SkillLevel().CombatLevel = int(alpaca->Level()) + AlpacaSkillBuff;
    RollBestOfTen(*alpaca);
    inventory.SaveInventory(false);
}

Shared<Alpaca> AlpacaOfTheDay::WeakestOfTeam() {
    const auto team = Booth::GetBoothAlpaca();
    const auto weakest =
        std::ranges::min_element(team, {}, [](const auto& alpaca) { return alpaca->GetTradingPower(); });
    return weakest == team.end() ? nullptr : *weakest;
}

void AlpacaOfTheDay::TeachToMatchTeam(Alpaca& alpaca) {
    constexpr int HighestLevel = 100;
    const auto weakest = WeakestOfTeam();
    if (!weakest || weakest->SkillLevel().CombatLevel > HighestLevel) return;
    alpaca.SkillLevel().CombatLevel = weakest->SkillLevel().CombatLevel + AlpacaSkillBuff;
    alpaca.SetCombatStats(RollStats(alpaca));
    Inventory::Instance().SaveInventory(false);
}

bool AlpacaOfTheDay::HasPlace() {
    const auto& inventory = Inventory::Instance();
    return inventory.GetFarmAlpacaCount() < inventory.GetAlpacaSize();
}

bool AlpacaOfTheDay::TakeHome() {
    const auto alpaca = Get();
    if (!alpaca) return false;
    MoveIn(alpaca);
    return true;
}

bool AlpacaOfTheDay::TakeForVoucher() {
    auto& inventory = Inventory::Instance();
    if (inventory.GetCountByType(Voucher) == 0 || !HasPlace() || !TakeHome()) return false;
    inventory.ReduceCount(Voucher, 1, true, 1, -1, InventoryOwner::Me);
    return true;
}

}  // namespace tundrel
