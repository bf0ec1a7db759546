#include "items/kinds/alpaca_accessory.h"

#include <algorithm>
#include <array>

#include "core/kvr_utils.h"
#include "core/lessons.h"
#include "economy/gamedata_handler.h"
#include "engine/base/random.h"
#include "engine/data/json.h"
#include "items/inventory.h"
#include "items/kinds/goods.h"
#include "items/kinds/slots.h"
#include "items/kinds/stored_text.h"

namespace tundrel {

static const Item::Kind kind{Item::ALPACAACCESSFARMPRODUCTTYPE, Item::TYPEALPACAACCESS, &AlpacaAccessoirieItem::Read,
                             &AlpacaAccessoirieItem::Read};

AlpacaAccessoirieItem::AlpacaAccessoirieItem(uint level, const std::string& typeName, InventoryOwner owner)
    : Gear(level, typeName, owner) {
    m_skillLevel.CombatLevel = int(level);
}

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

constexpr const char* Fabric = "Magic Fabric";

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

std::vector<std::string> AlpacaAccessoirieItem::ItemToPairs() const {
    auto pairs = Item::ItemToPairs();
    pairs.push_back(Pair(ITEMTYPE, TYPEALPACAACCESS));
    pairs.push_back(Pair(ITEMRARITY, int(m_Rarity)));
    pairs.push_back(Pair(COMBATSTATS, JsonHelper::ToJson(m_combatStats)));
    pairs.push_back(Pair(ITEMNEWSTATE, GetNewState()));
    pairs.push_back(Pair(ITEMPOWER, engine::json::Write(InfusedPower)));
    return pairs;
}

IBM AlpacaAccessoirieItem::GetIBM() const {
    IBM record = Item::GetIBM();
    record.IT = ALPACAACCESSFARMPRODUCTTYPE;
    record.iD = {int(m_Rarity), GetNewState()};
    record.sD = {JsonHelper::ToJson(m_combatStats), "",
                 engine::json::Write(InfusedPowerShortData{InfusedPower.PowerLevel, InfusedPower.UpgradeStep})};
    return record;
}

engine::Shared<Item> AlpacaAccessoirieItem::Read(const ItemInfo& pairs) {
    const stored::Head saved(pairs);
    auto accessory = Create(saved.uniqueID, saved.level, saved.typeName, false, saved.owner);
    accessory->AssignedUniqueID = GetValue<uint>(ASSIGNEDUNIQUEID, pairs);
    if (const auto text = GetValue(COMBATSTATS, pairs); !text.empty())
        accessory->m_combatStats = JsonHelper::FromJson<CombatStat>(text);
    accessory->m_Rarity = Rarity(GetValue<int>(ITEMRARITY, pairs));
    accessory->SetNewState(GetValue<int>(ITEMNEWSTATE, pairs) == 1, false);
    if (const auto text = GetValue(ITEMPOWER, pairs); !text.empty())
        accessory->InfusedPower = engine::json::Read<tundrel::InfusedPower>(text).value_or(tundrel::InfusedPower{});
    return accessory;
}

engine::Shared<Item> AlpacaAccessoirieItem::Read(const IBM& record, const std::string& typeName, bool) {
    auto accessory = Create(record.UI, record.L, typeName, false, record.O);
    accessory->AssignedUniqueID = record.AI;
    accessory->m_combatStats = JsonHelper::FromJson<CombatStat>(record.Text(0));
    if (!record.Text(1).empty()) {  // older games wrote the names out
        accessory->InfusedPower =
            engine::json::Read<tundrel::InfusedPower>(record.Text(1)).value_or(tundrel::InfusedPower{});
    } else if (!record.Text(2).empty()) {
        if (const auto power = engine::json::Read<InfusedPowerShortData>(record.Text(2)))
            accessory->InfusedPower = {power->P, power->U};
    }
    accessory->m_Rarity = Rarity(record.Int(0));
    accessory->SetNewState(record.Int(1) == 1, false);
    return accessory;
}

}  // namespace tundrel
