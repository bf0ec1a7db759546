#include <algorithm>
#include <cstdint>
#include <limits>

#include "core/event_bus.h"
#include "core/lessons.h"
#include "economy/base_ressources_manager.h"
#include "economy/gamedata_handler.h"
#include "engine/base/numbers.h"
#include "items/inventory.h"
#include "items/kinds/goods.h"

namespace tundrel {

using Purse = BaseRessourcesManager::Purse;

namespace {

constexpr int NotForSale = std::numeric_limits<int>::max();
constexpr const char* Wool = "Wool";

/// The farm's resources as a price names them and as the purse holds them.
struct Resource {
    ResourceType type;
    int CostModul::* cost;
    int Purse::* held;
    bool (BaseRessourcesManager::*add)(int amount, bool clampOnMax, bool updateBarInstant);
};
constexpr Resource Resources[] = {
    {ResourceType::AlpacaCoin, &CostModul::AlpacaCoinCost, &Purse::AlpacaCoins, &BaseRessourcesManager::AddAlpacaCoins},
    {ResourceType::Food, &CostModul::FoodCost, &Purse::Food, &BaseRessourcesManager::AddFood},
    {ResourceType::Wood, &CostModul::WoodCost, &Purse::Wood, &BaseRessourcesManager::AddWood},
    {ResourceType::Metal, &CostModul::MetalCost, &Purse::Metal, &BaseRessourcesManager::AddMetal},
};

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
    for (const auto& resource : Resources)
        diamonds += GetPremiumCostForFillUpDifference(resource.type, cost.*resource.cost, justPayDiamonds);
    cost.GemCost = int(std::min<std::int64_t>(diamonds, NotForSale));
    return cost;
}

bool BaseRessourcesManager::CanPay(const CostModul& cost) const {
    const auto isThere = [&](const Resource& resource) { return m_purse.*resource.held >= cost.*resource.cost; };
    if (!std::ranges::all_of(Resources, isThere)) return false;
    int wool = 0;
    if (cost.WoolCost > 0)
        for (const auto& stack : OwnWool()) wool += stack->GetStackSize();
    return wool >= cost.WoolCost;
}

bool BaseRessourcesManager::Pay(const CostModul& cost) {
    if (!CanPay(cost)) return false;
    for (const auto& resource : Resources)
        if (cost.*resource.cost > 0) (this->*resource.add)(-(cost.*resource.cost), false, false);
    if (cost.WoolCost > 0) TakeWool(cost.WoolCost);
    KVREventManager::TriggerEvent(EventName::UpdateResourceUI);
    return true;
}

void BaseRessourcesManager::ApplyCostModul(const CostModul& cost) {
    AddAlpacaCoins(-cost.AlpacaCoinCost, false, true);
    AddWood(-cost.WoodCost, false, true);
    AddMetal(-cost.MetalCost, false, true);
}

bool BaseRessourcesManager::Purchase_WithPremium(int cost) {
    return CanPurchaseWithPremium(cost) && AddPremiumCoins(-cost, true);
}

int BaseRessourcesManager::GetPremiumCost(ResourceType type, int value) const {
    const auto& rates = GamedataHandler::GetPremiumTransferData(false, false);
    const auto worth = [value](float perDiamond) {
        if (value == 0) return 0;
        return perDiamond > 0 ? engine::ToInt(float(value) / perDiamond) : NotForSale;
    };
    switch (type) {
        case ResourceType::AlpacaCoin:
            return worth(rates.GoldDiamond);
        case ResourceType::Food:
            return worth(rates.FoodDiamond);
        case ResourceType::Wood:
            return worth(rates.WoodDiamond);
        case ResourceType::Metal:
            return worth(rates.MetalDiamond);
        default:
            return NotForSale;
    }
}

int BaseRessourcesManager::GetPremiumCostForFillUpDifference(ResourceType type, int valueToFill,
                                                             bool justPayDiamonds) const {
    const auto* resource = std::ranges::find(Resources, type, &Resource::type);
    if (resource == std::end(Resources)) return 0;
    if (valueToFill != 0 && justPayDiamonds) return GetPremiumCost(type, std::abs(valueToFill));
    return GetPremiumCost(type, std::max(0, valueToFill - m_purse.*resource->held));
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
