#include "farm/jobs/product_recipe.h"

#include <algorithm>

#include "core/loca_helper.h"
#include "core/report.h"
#include "economy/base_ressources_manager.h"
#include "economy/gamedata_handler.h"
#include "economy/openings.h"
#include "economy/progress_manager.h"
#include "farm/base_room.h"
#include "items/inventory.h"
#include "items/kinds/building.h"
#include "items/kinds/farm_product.h"
#include "items/kinds/worker.h"
#include "scenes/item_factory.h"

namespace tundrel {

using engine::Shared;
using Data = GamedataHandler;

namespace {

constexpr auto Recipe = InventoryOwner::RecipeLevel;

struct Quality {
    Rarity rarity;
    Customview look;
};

Quality NewQuality(const std::string& type, uint level) {
    const auto rarity = Data::GetItemProductCraftingInfo(type, level).ProductRarity;
    return {rarity, Customview{ItemFactory::Instance ? ItemFactory::Instance->GetFarmLookByRarity(rarity)
                                                     : Inventory::Instance().AddLookStat({})}};
}

void SetQuality(FarmProduct& product, const Quality& quality) {
    product.SetRarity(quality.rarity);
    product.SetStats(quality.look);
    product.SetCombatStats(Data::GetProductInfoDataStats(product.ItemTypeName(), product.Level()));
}

Shared<FarmProduct> Make(const std::string& type, uint level, const Quality& quality, InventoryOwner owner) {
    const auto product = FarmProduct::Create(0, level, type, true, quality.look, owner);
    SetQuality(*product, quality);
    return product;
}

void Take(const std::string& material, int amount) {
    if (amount <= 0) return;
    for (const auto& stack : Inventory::Instance().ReserveItem(material, amount))
        Inventory::Instance().ReduceCount(stack);
}

}  // namespace

ProductRecipe::ProductRecipe(std::string product, const Shared<Building>& workshop)
    : m_product(std::move(product)), m_workshop(workshop) {}

static Shared<FarmProduct> EntryOf(const std::string& product, std::size_t index) {
    const auto entries = Inventory::Instance().GetItemByName(product, Recipe);
    return index < entries.size() ? engine::Cast<FarmProduct>(entries[index]) : nullptr;
}

Shared<FarmProduct> ProductRecipe::Record() const { return EntryOf(m_product, 0); }

Shared<FarmProduct> ProductRecipe::Next() const {
    if (const auto next = EntryOf(m_product, 1)) return next;
    const uint level = Level() + 1;
    return Make(m_product, level, NewQuality(m_product, level), Recipe);
}

// --- Known or not

bool ProductRecipe::IsKnown() const { return bool(Record()); }

std::string ProductRecipe::MarketBefore(const std::string& product) {
    if (product != FarmProduct::GlovesKey || opens::Gloves.IsReached()) return {};
    return LocaHelper::GetPhrase("UnlockGloves", texts::Get(NameKeyOf(opens::Gloves.market)));
}

bool ProductRecipe::CanUnlock() const {
    if (m_product == FarmProduct::GlovesKey) return MarketBefore(m_product).empty();
    return int(m_workshop->Level()) >= Data::GetProductRecipeInfoDataLevel(m_workshop->ItemTypeName(), m_product);
}

std::string ProductRecipe::Requirement() const {
    if (CanUnlock()) return {};
    const auto& workshop = m_workshop->ItemTypeName();
    if (const auto market = MarketBefore(m_product); !market.empty()) return market;
    return LocaHelper::GetPhrase("RequiresLevel", Data::GetProductRecipeInfoDataLevel(workshop, m_product)) + " " +
           LocaHelper::GetRoomName(workshop);
}

Shared<FarmProduct> ProductRecipe::Unlock() const {
    if (IsKnown() || !CanUnlock()) return nullptr;
    const uint level = uint(Data::GetProductRecipeInfo(m_product).InitialLevel);
    const auto quality = NewQuality(m_product, level);
    Make(m_product, level, quality, Recipe);
    const auto product = Make(m_product, level, quality, InventoryOwner::Me);
    Inventory::Instance().SaveInventory(false);
    return product;
}

void ProductRecipe::Learn() const {
    if (IsKnown()) return;
    const uint level = uint(Data::GetProductRecipeInfo(m_product).InitialLevel);
    Make(m_product, level, NewQuality(m_product, level), Recipe);
    Inventory::Instance().SaveInventory(false);
}

void ProductRecipe::SetFirstLook(const LookStats& look) const {
    if (IsKnown() && Level() == 0) Next()->SetStats(Customview{Inventory::Instance().AddLookStat(look)});
}

// --- How far it has come

uint ProductRecipe::Level() const {
    const auto record = Record();
    return record ? record->Level() : 0;
}

uint ProductRecipe::LevelCap() const {
    return Data::GetProductLevelCap(int(m_workshop->Level()), m_workshop->ItemTypeName());
}

int ProductRecipe::Steps() const { return std::min(Next()->CurrentUpgradeStep, StepCount); }

std::vector<CombatStat> ProductRecipe::Stats(uint level) const {
    return Data::GetProductInfoDataStats(m_product, level);
}

// --- What it takes

/// Each helper in the workshop saves some wool and yarn.
int ProductRecipe::Cost(const char* material) const {
    const int whole = Data::GetItemRessouceCost(m_product, Level() + 1, material);
    const auto room = BaseRoom::Of(m_workshop);
    if (!room) return whole;
    const auto helpers =
        std::ranges::count_if(room->workerSlots, [](const auto& slot) { return bool(slot->assignedDynamic()); });
    return whole - int(float(helpers) * Worker::CostReduceImprovement * float(whole));
}

int ProductRecipe::Diamonds() const {
    const int whole = Data::GetItemRessouceCost(m_product, Level() + 1, "PremiumCoin");
    return std::max(1, whole / StepCount) * (StepCount - Steps());
}

ProductRecipe::Progress ProductRecipe::FillStep() const {
    auto& inventory = Inventory::Instance();
    const int wool = Wool(), yarn = Yarn();
    if (!IsKnown() || HasReachedCap() || inventory.GetCountByType("Wool") < wool ||
        inventory.GetCountByType("Yarn") < yarn)
        return {};
    Take("Wool", wool);
    Take("Yarn", yarn);
    return Complete(1, 0);
}

ProductRecipe::Progress ProductRecipe::FillAll() const {
    const int price = Diamonds();
    if (!IsKnown() || HasReachedCap() || !BaseRessourcesManager::Instance->Purchase_WithPremium(price)) return {};
    return Complete(StepCount - Steps(), price);
}

ProductRecipe::Progress ProductRecipe::Complete(int steps, int diamonds) const {
    const auto next = Next();
    next->CurrentUpgradeStep += steps;
    Inventory::Instance().SaveInventory(false);
    if (next->CurrentUpgradeStep < StepCount) return {.isPaid = true};

    Report("craft_product", {{"name_id", m_product},
                             {"item_level", next->Level() - 1},
                             {"rest_steps_product", steps},
                             {"diamonds_used", diamonds},
                             {"diamonds_final", BaseRessourcesManager::Instance->PlayerPurse().PremiumCoins}});
    const Quality reached{next->ItemRarity(), next->GetCustomView().value_or(Customview{})};
    const auto record = Record();
    record->ChangeLevel(next->Level());
    SetQuality(*record, reached);
    next->CurrentUpgradeStep = 0;
    next->ChangeLevel(next->Level() + 1);
    SetQuality(*next, NewQuality(m_product, next->Level()));
    return {.isPaid = true, .product = Make(m_product, record->Level(), reached, InventoryOwner::Me)};
}

}  // namespace tundrel
