#include "items/kinds/alpaca_accessory.h"

#include <algorithm>

#include "core/lessons.h"
#include "data/goods.h"
#include "economy/gamedata_handler.h"
#include "engine/base/random.h"
#include "engine/data/json.h"
#include "items/inventory.h"
#include "items/kinds/goods.h"
#include "items/kinds/slots.h"
#include "items/saved_kind.h"

namespace tundrel {

AlpacaAccessoirieItem::AlpacaAccessoirieItem(uint level, const std::string& typeName, InventoryOwner owner)
    : Gear(level, typeName, owner) {}

engine::Shared<AlpacaAccessoirieItem> AlpacaAccessoirieItem::Create(uint uniqueID, uint level,
                                                                    const std::string& typeName, bool validate,
                                                                    InventoryOwner owner) {
    auto accessory = std::make_shared<AlpacaAccessoirieItem>(level, typeName, owner);
    if (accessory->Store(uniqueID, validate)) Inventory::Instance().SaveInventory(false);
    return accessory;
}

engine::Shared<Item> AlpacaAccessoirieItem::Clone(InventoryOwner owner, bool AddToInventory) const {
    auto copy = AddToInventory ? Create(0, Level(), ItemTypeName(), true, owner)
                               : std::make_shared<AlpacaAccessoirieItem>(Level(), ItemTypeName(), owner);
    copy->InfusedPower = InfusedPower;
    copy->m_Rarity = m_Rarity;
    copy->m_combatStats = m_combatStats;
    return copy;
}

// --- What is found

Rarity AlpacaAccessoirieItem::RollRarity(const std::array<int, 5>& weights) {
    const int drawn = engine::random::RangeInclusive(1, 100);
    int rarity = 0, sum = 0;
    for (int next = 1; next < int(weights.size()); ++next) {
        sum += weights[std::size_t(next - 1)];
        if (sum < drawn && weights[std::size_t(next)] != 0) rarity = next;
    }
    return Rarity(rarity);
}

engine::Shared<AlpacaAccessoirieItem> AlpacaAccessoirieItem::MakeRandom(Rarity rarity, bool justUnlocked,
                                                                        InventoryOwner owner) {
    const auto types = Inventory::Instance().GetAllPossibleAlpacaAccessory(justUnlocked);
    const auto* type = engine::random::Pick(types);
    if (!type) return nullptr;
    const uint level = uint(std::max(1, GamedataHandler::GetPlayerLevel().Level));
    const auto accessory = std::make_shared<AlpacaAccessoirieItem>(level, *type, owner);
    accessory->SetCombatStats(GetCombatValues(rarity, level, *type));
    accessory->SetRarity(rarity);
    return accessory;
}

// --- Stats

namespace {

int Draw(std::pair<int, int> span) { return engine::random::Range(span.first, span.second); }

bool DrawsTrend(Rarity rarity) {
    return GamedataHandler::GetAlpacaAccessoireTrendChance(rarity) >= engine::random::Range(0, 101);
}

/// Trends start at their own least value but reach as far as coolness does.
int DrawTrendValue(uint level, bool initial) {
    return Draw({GamedataHandler::GetAlpacaAccessoireMinMaxTrend(level, initial).first,
                 GamedataHandler::GetAlpacaAccessoireMinMax(level, initial).second});
}

CombatStat NewTrend(uint level) {
    constexpr std::array Trends{StatType::PrestigeAttraction, StatType::EntertainmentAttraction,
                                StatType::ConsciousAttraction};
    const int value = DrawTrendValue(level, true);
    return {*engine::random::Pick(Trends), value};
}

}  // namespace

std::vector<CombatStat> AlpacaAccessoirieItem::GetCombatValues(Rarity rarity, uint level, const std::string&) {
    std::vector<CombatStat> stats{{StatType::Coolness, Draw(GamedataHandler::GetAlpacaAccessoireMinMax(level, true))}};
    if (DrawsTrend(rarity)) stats.push_back(NewTrend(level));
    return stats;
}

std::vector<CombatStat> AlpacaAccessoirieItem::UpgradeStats() {
    std::vector<CombatStat> gains{
        {StatType::Coolness, Draw(GamedataHandler::GetAlpacaAccessoireMinMax(Level(), false))}};
    if (DrawsTrend(m_Rarity)) {
        const auto trend = std::ranges::find(m_combatStats, StatCategory::Trend, [](const CombatStat& stat) {
            return CombatStatContainer::GetStatCategory(stat.Key);
        });
        gains.push_back(trend == m_combatStats.end() ? NewTrend(Level())
                                                     : CombatStat{trend->Key, DrawTrendValue(Level(), false)});
    }
    CombatStatContainer sum;
    sum.AddCombatStat(m_combatStats);
    sum.AddCombatStat(gains);
    m_combatStats = sum.combatStats;
    return gains;
}

bool AlpacaAccessoirieItem::CheckItemImprovementOnSlot(const EquippedItems& equipment, uint playerLevel,
                                                       int ownerAttraction) const {
    return slots::Improves(equipment, *this, m_combatStats, playerLevel, ownerAttraction);
}

int AlpacaAccessoirieItem::GetCompareValue() const {
    const auto coolness = std::ranges::find(m_combatStats, StatType::Coolness, &CombatStat::Key);
    if (coolness != m_combatStats.end()) return coolness->Value;
    return GamedataHandler::GetGearScoreStats(Level(), m_Rarity) + InfusedPower.PowerLevel;
}

int AlpacaAccessoirieItem::CompareTo(const Item* other) const {
    const auto* accessory = dynamic_cast<const AlpacaAccessoirieItem*>(other);
    return accessory ? HighestFirst(GetCompareValue(), accessory->GetCompareValue()) : 1;
}

// --- Recycling

namespace {

using goods::Fabric;

int FabricIn(const AlpacaAccessoirieItem& accessory) {
    return GamedataHandler::GetAlpacaAccessoireRecyle(accessory.Level(), accessory.InfusedPower.PowerLevel);
}

}  // namespace

bool AlpacaAccessoirieItem::CanSalvage() const {
    return AssignedUniqueID == 0 && Owner() == InventoryOwner::Me && HasLearned(Lesson::AlpacaAccessoryUpgrade);
}

void AlpacaAccessoirieItem::SalvageObject() {
    auto fabric = Inventory::Instance().GetFirstItem(Fabric);
    if (!fabric) fabric = ResourceItem::Create(0, 0, Fabric, true, InventoryOwner::Me);
    fabric->ChangeLevel(fabric->Level() + uint(FabricIn(*this)));
    ShowAndRemove(GetSalvageResultItems());
}

std::vector<engine::Shared<Item>> AlpacaAccessoirieItem::GetSalvageResultItems() {
    return {std::make_shared<ResourceItem>(uint(FabricIn(*this)), Fabric, InventoryOwner::Me)};
}

// --- Saved games

static std::string ToSaved(const InfusedPower& power, SavedForm form) {
    if (form == SavedForm::Pairs) return engine::json::Write(power);
    return engine::json::Write(InfusedPowerShortData{power.PowerLevel, power.UpgradeStep});
}
static void FromSaved(InfusedPower& power, const std::string& text, SavedForm form) {
    if (form == SavedForm::Pairs)
        power = engine::json::Read<InfusedPower>(text).value_or(InfusedPower());
    else if (const auto brief = engine::json::Read<InfusedPowerShortData>(text))
        power = {brief->P, brief->U};
}

const SavedKind AlpacaAccessoirieItem::Saved{ALPACAACCESSFARMPRODUCTTYPE,
                                             TYPEALPACAACCESS,
                                             &SavedKind::New<AlpacaAccessoirieItem>,
                                             {{ITEMRARITY, iD[0], &AlpacaAccessoirieItem::m_Rarity},
                                              {COMBATSTATS, sD[0], &AlpacaAccessoirieItem::m_combatStats},
                                              SavedNewState(iD[1]),
                                              SavedField::Older("", sD[1], &AlpacaAccessoirieItem::InfusedPower),
                                              {ITEMPOWER, sD[2], &AlpacaAccessoirieItem::InfusedPower}}};

}  // namespace tundrel
