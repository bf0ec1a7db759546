#include <algorithm>
#include <cstdint>
#include <limits>

#include "core/event_bus.h"
#include "core/lessons.h"
#include "economy/base_ressources_manager.h"
#include "economy/gamedata_handler.h"
#include "economy/overflow.h"
#include "economy/resources.h"
#include "engine/base/numbers.h"
#include "items/inventory.h"
#include "items/kinds/goods.h"

namespace tundrel {

namespace {

constexpr int NotForSale = std::numeric_limits<int>::max();
constexpr const char* Wool = "Wool";

List<RawMaterial> OwnWool() {
    List<RawMaterial> stacks;
    for (const auto& item : Inventory::Instance().GetItemByName(Wool, InventoryOwner::Me))
        if (const auto stack = engine::Cast<RawMaterial>(item)) stacks.push_back(stack);
    return stacks;
}

/// The plainest wool goes first.
void TakeWool(int amount) {
    auto stacks = OwnWool();
    std::ranges::stable_sort(stacks, {}, [](const auto& stack) { return stack->Level(); });
    for (const auto& stack : stacks) {
        if (amount <= 0) return;
        const int taken = std::min(amount, stack->GetStackSize());
        Inventory::Instance().ReduceCount(Wool, taken, true, stack->Level(), stack->GetStatID(), InventoryOwner::Me);
        amount -= taken;
    }
}

int TimeInDiamonds(int seconds, float minutesPerDiamond) {
    if (BaseRessourcesManager::IsTutorialFree() || minutesPerDiamond <= 0) return 0;
    const float minutes = float(std::max(seconds, 0)) / 60.0f;
    return engine::ToInt(engine::RoundEven(minutes * (1 / minutesPerDiamond)));
}

}  // namespace

CostModul BaseRessourcesManager::GetCost(const BuildingInfoData& row, int combinedCount, bool justPayDiamonds,
                                         bool isOffice) const {
    CostModul cost(row.AlpacaCoinCost * combinedCount, 0, row.WoodCost * combinedCount, row.MetalCost * combinedCount,
                   0, row.BuildingTime * float(combinedCount));
    std::int64_t diamonds = PremiumBuildingTimeCost(engine::ToInt(cost.BuildingTime * 60), isOffice);
    for (const auto& kind : Resources)
        diamonds += GetPremiumCostForFillUpDifference(kind.type, cost.*kind.cost, justPayDiamonds);
    cost.GemCost = int(std::min<std::int64_t>(diamonds, NotForSale));
    return cost;
}

bool BaseRessourcesManager::CanPay(const CostModul& cost) const {
    const auto isThere = [&](const Resource& kind) { return kind.Held() >= cost.*kind.cost; };
    if (!std::ranges::all_of(Resources, isThere)) return false;
    int wool = 0;
    if (cost.WoolCost > 0)
        for (const auto& stack : OwnWool()) wool += stack->GetStackSize();
    return wool >= cost.WoolCost;
}

bool BaseRessourcesManager::FitsStorage(const CostModul& cost) {
    return std::ranges::all_of(Resources, [&](const Resource& kind) { return cost.*kind.cost <= kind.Limit(); });
}

bool BaseRessourcesManager::HasRoomFor(const CostModul& goods) {
    for (const auto& kind : Resources)
        if (const int lost = Overflow::WouldLose(kind.item, goods.*kind.cost); lost > 0)
            return Overflow::Say(kind.item, lost), false;
    return true;
}

void BaseRessourcesManager::Exchange(const CostModul& cost, const CostModul& goods) {
    for (const auto& kind : Resources)
        if (const int change = goods.*kind.cost - cost.*kind.cost; change != 0) Change(kind.type, change, false, false);
    Bus::TriggerEvent(EventName::UpdateResourceUI);
}

bool BaseRessourcesManager::Pay(const CostModul& cost, const CostModul& goods) {
    if (!CanPay(cost) || !HasRoomFor(goods)) return false;
    if (cost.WoolCost > 0) TakeWool(cost.WoolCost);
    Exchange(cost, goods);
    return true;
}

void BaseRessourcesManager::ApplyCostModul(const CostModul& cost) {
    Exchange(CostModul(cost.AlpacaCoinCost, 0, cost.WoodCost, cost.MetalCost, 0, 0), {});
}

bool BaseRessourcesManager::Purchase_WithPremium(int cost, const CostModul& goods) {
    if (!CanPurchaseWithPremium(cost) || !HasRoomFor(goods) || !AddPremiumCoins(-cost, true)) return false;
    Exchange({}, goods);
    return true;
}

int BaseRessourcesManager::GetPremiumCost(ResourceType type, int value) const {
    const auto& rates = GamedataHandler::GetPremiumTransferData(false, false);
    const auto* kind = Resource::Of(type);
    if (!kind) return NotForSale;
    if (value == 0) return 0;
    const float perDiamond = rates.*kind->perDiamond;
    return perDiamond > 0 ? engine::ToInt(float(value) / perDiamond) : NotForSale;
}

int BaseRessourcesManager::GetPremiumCostForFillUpDifference(ResourceType type, int valueToFill,
                                                             bool justPayDiamonds) const {
    const auto* kind = Resource::Of(type);
    if (!kind) return 0;
    if (valueToFill != 0 && justPayDiamonds) return GetPremiumCost(type, std::abs(valueToFill));
    return GetPremiumCost(type, std::max(0, valueToFill - kind->Held()));
}

std::pair<const char*, int> Resource::Payable(int amount) const {
    const auto& coins = Resources[0];
    const auto& rates = GamedataHandler::GetPremiumTransferData(false, false);
    const float each = rates.*perDiamond;
    if (amount == 0 || Limit() > 0 || coins.Limit() == 0 || each <= 0) return {item, amount};
    return {coins.item, engine::ToInt(engine::RoundEven(float(amount) * rates.*coins.perDiamond / each))};
}

int BaseRessourcesManager::PremiumTimeCost(int seconds) const {
    return TimeInDiamonds(seconds, GamedataHandler::GetPremiumTransferData(true, false).MinDiamond);
}

int BaseRessourcesManager::PremiumBuildingTimeCost(int seconds, bool isOffice) const {
    return TimeInDiamonds(seconds, GamedataHandler::GetPremiumTransferData(true, isOffice).BuildingTimeDiamond);
}

bool BaseRessourcesManager::IsTutorialFree() {
    return IsTaught() && !IsLearning(Lesson::UpgradeRoom) && !HasReached(LessonRow::TimeHasAPrice);
}

}  // namespace tundrel
