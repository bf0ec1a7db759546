#include "shop/alpaca_of_the_day.h"

#include <algorithm>
#include <string>
#include <vector>

#include "core/event_bus.h"
#include "economy/gamedata_handler.h"
#include "engine/base/random.h"
#include "engine/scene/world.h"
#include "farm/base_room.h"
#include "farm/character_model.h"
#include "farm/dynamic_manager.h"
#include "items/combat_stats.h"
#include "items/inventory.h"
#include "items/kinds/alpaca.h"
#include "items/kinds/building.h"
#include "shop/in_app_purchasing_store.h"
#include "ui/farm/in_game_ui.h"

namespace tundrel {

using namespace engine;

namespace {

constexpr int AlpacaSkillBuff = 1;

/// Coats that are worth a second look.
const std::vector<LookStats> coats{
    {.C0 = 0, .C0T = 2, .C1 = 1, .C1T = 1, .C2 = 2, .C2T = 3, .RC = 4, .G = 0, .GTY = 1, .P = 0, .PTY = 1, .PS = 3},
    {.C0 = 3, .C0T = 2, .C1 = 2, .C1T = 1, .C2 = 1, .C2T = 3, .RC = 4, .G = 1, .GTY = 1, .P = 1, .PTY = 1, .PS = 3},
};

/// The herd's best in trade, and a step more.
uint LevelOfTheBest() {
    int best = 0;
    const auto herd = Inventory::Instance().GetAllFarmAlpacas(false);
    for (const auto& alpaca : herd) best = std::max(best, alpaca->SkillLevel().CombatLevel);
    return uint(herd.empty() ? GamedataHandler::GetPlayerLevel().Level : best);
}

void RollBestOfTen(Alpaca& alpaca) {
    int best = -1;
    for (int draw = 0; draw < 10; ++draw) {
        auto stats =
            Alpaca::GetCombatValues(alpaca.alpacaEffect.has_value(), alpaca.ItemRarity(), alpaca.TradingPowerLevel(),
                                    GamedataHandler::GetAlpacaStatTemplateData(int(alpaca.Level())), true);
        const int power = CombatStatContainer::GetTradingPowerEstimateRounded(stats, alpaca.TradingPowerLevel());
        if (power <= best) continue;
        best = power;
        alpaca.SetCombatStats(std::move(stats));
    }
}

/// The farm shows who has come.
void Welcome(const Shared<Alpaca>& alpaca) {
    const auto farm = DynamicManager::Instance;
    if (!farm) return;
    if (const auto room = BaseRoom::Of(alpaca->GetPlacedBuilding())) room->MakeSpaceInRoomForAlpaca(false);
    alpaca->SetLoadedAction(*farm, [alpaca = alpaca.get()] {  // who keeps it himself
        if (!alpaca->SpawnedMesh) return;
        const std::function<void()> cheer = [body = alpaca->SpawnedMesh] {
            if (const auto model = body ? body->GetInChildren<CharacterModel>() : nullptr) model->Trigger("Salto");
        };
        KVREventManager::TriggerEventGeneric(
            EventName::BlendToPosition,
            {EventArgSpec(std::vector{alpaca->SpawnedMesh->WorldPosition() + Vec3(0, 1, -5)}), EventArgSpec(cheer)});
    });
    farm->SpawnDynamic(alpaca, true);
    if (const auto buttons = world::Find<InGameUI>()) buttons->UpdateAlpacaCount();
}

const PackGoods friendForMoney("com.quillmere.tundrel.woollyfriend", [] {
    if (!AlpacaOfTheDay::Get()) AlpacaOfTheDay::Renew();  // it is paid for
    AlpacaOfTheDay::TakeHome();
});

}  // namespace

Shared<Alpaca> AlpacaOfTheDay::Get() {
    const auto offered = Inventory::Instance().GetAlpacas(true, InventoryOwner::Offers);
    return offered.empty() ? nullptr : offered.front();
}

void AlpacaOfTheDay::Renew() {
    auto& inventory = Inventory::Instance();
    auto others = coats;
    for (const auto& yesterday : inventory.GetAlpacas(true, InventoryOwner::Offers)) {
        const auto worn = yesterday->GetCustomView();
        if (worn) std::erase(others, inventory.GetLookStat(worn->LookStatsID));
        yesterday->Delete();
    }
    const auto* coat = random::Pick(others.empty() ? coats : others);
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

bool AlpacaOfTheDay::HasPlace() {
    const auto& inventory = Inventory::Instance();
    return inventory.GetFarmAlpacaCount() < inventory.GetAlpacaSize();
}

bool AlpacaOfTheDay::TakeHome() {
    const auto alpaca = Get();
    if (!alpaca) return false;
    alpaca->ChangeOwner(InventoryOwner::Me, false);
    Welcome(alpaca);
    Inventory::Instance().SaveInventory(false);
    return true;
}

bool AlpacaOfTheDay::TakeForVoucher() {
    auto& inventory = Inventory::Instance();
    if (inventory.GetCountByType(Voucher) == 0 || !HasPlace() || !TakeHome()) return false;
    inventory.ReduceCount(Voucher, 1, true, 1, -1, InventoryOwner::Me);
    return true;
}

}  // namespace tundrel
