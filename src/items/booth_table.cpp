#include "items/booth_table.h"

#include <algorithm>

#include "engine/base/numbers.h"
#include "items/inventory.h"
#include "items/kinds/alpaca.h"
#include "items/kinds/alpaca_accessory.h"
#include "items/kinds/booth.h"
#include "items/kinds/decoration.h"
#include "items/kinds/farm_product.h"
#include "items/kinds/worker.h"

namespace tundrel {

// --- What they are worth

int GetTradingPower(const Item& member) {
    const auto estimate = [&](const auto& kind) {
        return CombatStatContainer::GetTradingPowerEstimateRounded(kind.GetEquippedCombatStats(),
                                                                   kind.TradingPowerLevel());
    };
    if (const auto* alpaca = dynamic_cast<const Alpaca*>(&member)) return estimate(*alpaca);
    if (const auto* worker = dynamic_cast<const Worker*>(&member)) return estimate(*worker);
    const auto& booth = dynamic_cast<const Booth&>(member);
    const bool shines = booth.Owner() == InventoryOwner::Me && booth.IsGolden();
    return shines ? engine::ToInt(float(estimate(booth)) * Booth::GoldenMultiplier) : estimate(booth);
}

std::vector<CombatStat> GetCombatStats(const EquippableSpawnElement& element) {
    CombatStatContainer sum;
    sum.AddCombatStat(element.combatStats);
    for (const auto& carried : element.equipedSpawnElements) sum.AddCombatStat(carried.combatStats);
    return sum.combatStats;
}

uint GetTradingPowerLevel(const EquippableSpawnElement& element) {
    const auto type = element.TradingElementType;
    const auto& carried = element.equipedSpawnElements;
    if (type == TradingElementType::Alpaca) return uint(element.skillLevel.CombatLevel);
    if ((type != TradingElementType::Booth && type != TradingElementType::Worker) || carried.empty()) return 1;
    uint levels = 0;
    for (const auto& item : carried) levels += item.ItemLevel;
    return levels / uint(carried.size());
}

int GetSumOfPowerEstimates(const TradingSet& set) {
    const auto isBooth = [](const auto& element) { return element.TradingElementType == TradingElementType::Booth; };
    const bool isGolden = std::ranges::any_of(set.spawnElements, [&](const auto& element) {
        return isBooth(element) && std::ranges::any_of(element.equipedSpawnElements, [](const auto& piece) {
                   return DecorationItem::IsPremium(piece.TypeName);
               });
    });
    int sum = 0;
    for (const auto& element : set.spawnElements) {
        const int power =
            CombatStatContainer::GetTradingPowerEstimateRounded(GetCombatStats(element), GetTradingPowerLevel(element));
        sum += isGolden && isBooth(element) ? engine::ToInt(float(power) * Booth::GoldenMultiplier) : power;
    }
    return sum;
}

int GetTrendAffinity(const TradingSet& set, CustomerTrend trend) {
    CombatStatContainer sum;
    for (const auto& element : set.spawnElements) sum.AddCombatStat(GetCombatStats(element));
    return CombatStatContainer::GetTrendDmg(trend, sum.combatStats);
}

// --- From elements to items

namespace {

template <class Kind>
engine::Shared<Kind> MakeGear(const SpawnElement& element, InventoryOwner owner) {
    auto gear = Kind::Create(0, element.ItemLevel, element.TypeName, true, owner);
    gear->SetCombatStats(element.combatStats);
    gear->SetRarity(element.Rarity);
    return gear;
}

Customview Register(const LookStats& look) { return {Inventory::Instance().AddLookStat(look)}; }

template <class Make>
void ForEach(const std::vector<EquippableSpawnElement>& elements, TradingElementType type, Make make) {
    for (const auto& element : elements)
        if (element.TradingElementType == type) make(element);
}

template <class Equip>
void ForCarried(const EquippableSpawnElement& element, TradingElementType type, Equip equip) {
    for (const auto& carried : element.equipedSpawnElements)
        if (carried.TradingElementType == type) equip(carried);
}

}  // namespace

BoothTable GetBoothTable(const TradingSet& set, InventoryOwner owner) {
    BoothTable table;
    table.Booth = GetBooth(set, owner);
    table.Alpacas = GetAlpacas(set, owner);
    table.Worker = GetWorker(set, owner);
    return table;
}

engine::Shared<Booth> GetBooth(const TradingSet& set, InventoryOwner owner) {
    const auto element =
        std::ranges::find(set.spawnElements, TradingElementType::Booth, &EquippableSpawnElement::TradingElementType);
    if (element == set.spawnElements.end()) return nullptr;
    auto booth = Booth::Create(0, element->ItemLevel, element->TypeName, true, owner);
    ForCarried(*element, TradingElementType::Deco,
               [&](const SpawnElement& piece) { booth->EquipItem(MakeGear<DecorationItem>(piece, owner)); });
    return booth;
}

std::vector<engine::Shared<Alpaca>> GetAlpacas(const TradingSet& set, InventoryOwner owner) {
    std::vector<engine::Shared<Alpaca>> alpacas;
    ForEach(set.spawnElements, TradingElementType::Alpaca, [&](const EquippableSpawnElement& element) {
        auto alpaca = Alpaca::Create(0, element.ItemLevel, element.TypeName, true, Register(element.lookStats), owner);
        alpaca->Name = element.Name;
        alpaca->SetCombatStats(element.combatStats);
        alpaca->SetRarity(element.Rarity);
        alpaca->HeroIndex = element.SpecialIndex;
        alpaca->SetSkillLevel(element.skillLevel);
        alpaca->ResizeEquipment(int(element.equipedSpawnElements.size()));
        ForCarried(element, TradingElementType::AlpacaAccessorie,
                   [&](const SpawnElement& worn) { alpaca->EquipItem(MakeGear<AlpacaAccessoirieItem>(worn, owner)); });
        alpacas.push_back(std::move(alpaca));
    });
    return alpacas;
}

std::vector<engine::Shared<Worker>> GetWorker(const TradingSet& set, InventoryOwner owner) {
    std::vector<engine::Shared<Worker>> workers;
    ForEach(set.spawnElements, TradingElementType::Worker, [&](const EquippableSpawnElement& element) {
        auto worker = Worker::Create(0, element.ItemLevel, element.TypeName, true, element.HumanSkinning, owner, true);
        worker->SetSkillLevel(element.skillLevel);
        worker->SetCombatStats({{StatType::BaseAttraction, element.skillLevel.CombatLevel}});
        worker->ResizeEquipment(element.skillLevel.CombatLevel);
        worker->ProfessionID = element.SpecialIndex;
        worker->Reynholm = element.Reynholm;
        worker->Name = element.Name;
        ForCarried(element, TradingElementType::Wares, [&](const SpawnElement& ware) {
            auto product = FarmProduct::Create(0, ware.ItemLevel, ware.TypeName, true, Register(ware.lookStats), owner);
            product->SetCombatStats(ware.combatStats);
            product->SetRarity(ware.Rarity);
            worker->EquipItem(product);
        });
        workers.push_back(std::move(worker));
    });
    return workers;
}

// --- From items to elements

namespace {

EquippableSpawnElement ElementOf(TradingElementType type, const Item& item) {
    EquippableSpawnElement element;
    element.TradingElementType = type;
    element.TypeName = item.ItemTypeName();
    element.ItemLevel = item.Level();
    return element;
}

SpawnElement ElementOf(TradingElementType type, const Gear& gear) {
    SpawnElement element = ElementOf(type, static_cast<const Item&>(gear));
    element.combatStats = gear.CombatStats();
    element.Rarity = gear.ItemRarity();
    return element;
}

LookStats LookOf(const ICustomviewed& item) { return Inventory::Instance().GetLookStat(uint(item.GetStatID())); }

}  // namespace

void setBooth(TradingSet& set, const Booth& booth) {
    auto element = ElementOf(TradingElementType::Booth, booth);
    for (const auto& piece : booth.GetEquippedItem())
        element.equipedSpawnElements.push_back(
            ElementOf(TradingElementType::Deco, *engine::Cast<DecorationItem>(piece)));
    set.spawnElements.push_back(std::move(element));
}

void setBoothByDecoration(TradingSet& set, const std::vector<engine::Shared<DecorationItem>>& pieces) {
    EquippableSpawnElement element;
    element.TradingElementType = TradingElementType::Booth;
    element.TypeName = Booth::BOOTH_KEY;
    element.ItemLevel = 1;
    for (const auto& piece : pieces)
        element.equipedSpawnElements.push_back(ElementOf(TradingElementType::Deco, *piece));
    set.spawnElements.push_back(std::move(element));
}

void setAlpaca(TradingSet& set, const std::vector<engine::Shared<Alpaca>>& alpacas) {
    for (const auto& alpaca : alpacas) {
        auto element = ElementOf(TradingElementType::Alpaca, *alpaca);
        element.Name = alpaca->Name;
        element.Rarity = alpaca->ItemRarity();
        element.lookStats = LookOf(*alpaca);
        element.SpecialIndex = alpaca->HeroIndex;
        element.skillLevel = alpaca->SkillLevel();
        element.combatStats = alpaca->CombatStats();
        for (const auto& worn : alpaca->GetEquippedItem())
            element.equipedSpawnElements.push_back(
                ElementOf(TradingElementType::AlpacaAccessorie, *engine::Cast<AlpacaAccessoirieItem>(worn)));
        set.spawnElements.push_back(std::move(element));
    }
}

void setWorker(TradingSet& set, const std::vector<engine::Shared<Worker>>& workers) {
    for (const auto& worker : workers) {
        auto element = ElementOf(TradingElementType::Worker, *worker);
        element.Name = worker->Name;
        element.HumanSkinning = worker->GetSkinning();
        element.combatStats = worker->CombatStats();
        element.skillLevel = worker->SkillLevel();
        element.SpecialIndex = worker->ProfessionID;
        element.Reynholm = worker->Reynholm;
        for (const auto& item : worker->GetEquippedItem()) {
            const auto product = engine::Cast<FarmProduct>(item);
            auto ware = ElementOf(TradingElementType::Wares, *product);
            ware.lookStats = LookOf(*product);
            element.equipedSpawnElements.push_back(std::move(ware));
        }
        set.spawnElements.push_back(std::move(element));
    }
}

engine::Shared<BoothTable> BoothTable::OfPlayer() {
    return std::make_shared<BoothTable>(BoothTable{tundrel::InventoryOwner::Me, Inventory::Instance().OwnBooth(),
                                                   tundrel::Booth::GetBoothAlpaca(), tundrel::Booth::GetBoothWorker()});
}

}  // namespace tundrel
