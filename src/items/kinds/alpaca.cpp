#include "items/kinds/alpaca.h"

#include "core/event_bus.h"
#include "core/kvr_utils.h"
#include "engine/data/json.h"
#include "items/inventory.h"
#include "items/kinds/alpaca_accessory.h"
#include "items/kinds/building.h"
#include "items/kinds/slots.h"
#include "items/kinds/stored_text.h"

namespace tundrel {

static const Item::Kind kind{Item::ALPACATYPE, Item::TYPEALPACA, &Alpaca::Read, &Alpaca::Read};

Alpaca::Alpaca(uint level, const std::string& typeName, std::optional<tundrel::Customview> look, InventoryOwner owner)
    : Character(level, typeName, owner), m_customview(look) {}

engine::Shared<Alpaca> Alpaca::Create(uint uniqueID, uint level, const std::string& typeName, bool validate,
                                      std::optional<tundrel::Customview> look, InventoryOwner owner) {
    auto alpaca = std::make_shared<Alpaca>(level, typeName, look, owner);
    if (!alpaca->Store(uniqueID, validate)) return alpaca;
    if (owner == InventoryOwner::Me && validate) {
        Count(typeName, 1);
        KVREventManager::TriggerEvent(EventName::UpdateAlpacaCount);
    }
    auto& skill = alpaca->m_skillLevel;
    std::tie(skill.ProduceLevel, skill.CombatLevel) = RollSkillLevels(level);
    skill.SetProductionStat(skill.ProduceLevel, 0);
    Inventory::Instance().SaveInventory(false);
    return alpaca;
}

int Alpaca::GetStatID() const { return m_customview ? int(m_customview->LookStatsID) : 0; }

// --- Accessories

void Alpaca::EquipItem(const engine::Shared<Item>& item) {
    if (!engine::Cast<AlpacaAccessoirieItem>(item)) return;
    slots::EquipOneOfEachType(*this, m_Equipment, *item);
    KVREventManager::TriggerEventWithID(EventName::ChangeAlpacaAccessoire, int(UniqueID));
}

void Alpaca::UnequipItem(const engine::Shared<Item>& item) {
    if (!item) return;
    slots::Unequip(m_Equipment, *item);
    KVREventManager::TriggerEventWithID(EventName::ChangeAlpacaAccessoire, int(UniqueID));
}

void Alpaca::ResizeEquipment(int count) { slots::Resize(m_Equipment, count, SlotPosition::AlpacaAccessoirie); }

std::vector<engine::Shared<Item>> Alpaca::GetEquippedItem() const { return slots::Items(m_Equipment); }

std::vector<CombatStat> Alpaca::GetEquippedCombatStats() const {
    return slots::Stats(m_Equipment, m_combatStats).combatStats;
}

int Alpaca::GetBadestSlot(uint playerLevel, const std::string& checkedType) const {
    return slots::Weakest(m_Equipment, m_combatStats, playerLevel, checkedType);
}

// --- Saved games

namespace {

std::string EffectText(const std::optional<Alpaca::AlpacaEffect>& effect) {
    return effect ? engine::json::Write(*effect) : std::string();
}

std::optional<Alpaca::AlpacaEffect> ReadEffect(const std::string& text) {
    return text.empty() ? std::nullopt : engine::json::Read<Alpaca::AlpacaEffect>(text);
}

}  // namespace

std::vector<std::string> Alpaca::ItemToPairs() const {
    auto pairs = Item::ItemToPairs();
    pairs.push_back(Pair(ITEMTYPE, TYPEALPACA));
    pairs.push_back(Pair(LOOKSTATSID, GetStatID()));
    pairs.push_back(Pair(COMBATSTATS, JsonHelper::ToJson(m_combatStats)));
    pairs.push_back(Pair(SKILLLEVEL, m_skillLevel.ToString()));
    if (alpacaEffect) pairs.push_back(Pair(EFFECTKEY, EffectText(alpacaEffect)));
    pairs.push_back(Pair(GRIDID, GridID));
    pairs.push_back(Pair(GRIDINDEX, GridCellIndex));
    pairs.push_back(Pair(VIEWNAME, stored::Name(Name)));
    pairs.push_back(Pair(ITEMRARITY, int(m_Rarity)));
    pairs.push_back(Pair(EQUIPPMENTSLOTS, m_Equipment.ToJson()));
    pairs.push_back(PairFlag(INTANTGROWUP, InstantGrowup));
    return pairs;
}

IBM Alpaca::GetIBM() const {
    IBM record = Item::GetIBM();
    record.IT = ALPACATYPE;
    record.iD = {GetStatID(), GridID, GridCellIndex, int(m_Rarity), InstantGrowup, PowerInfused, HeroIndex};
    record.sD = {JsonHelper::ToJson(m_combatStats), m_skillLevel.ToString(), EffectText(alpacaEffect), "", Name,
                 m_Equipment.ToShortJson()};
    return record;
}

engine::Shared<Item> Alpaca::Read(const ItemInfo& pairs) {
    const stored::Head saved(pairs);
    auto alpaca = Create(saved.uniqueID, saved.level, saved.typeName, false,
                         tundrel::Customview{GetValue<uint>(LOOKSTATSID, pairs)}, saved.owner);
    alpaca->GridCellIndex = GetValue<int>(GRIDINDEX, pairs);
    alpaca->GridID = GetValue<int>(GRIDID, pairs);
    if (const auto text = GetValue(COMBATSTATS, pairs); !text.empty())
        alpaca->m_combatStats = JsonHelper::FromJson<CombatStat>(text);
    if (const auto text = GetValue(SKILLLEVEL_OLD, pairs); !text.empty())
        if (const auto skill = engine::json::Read<tundrel::SkillLevel>(text)) alpaca->m_skillLevel = *skill;
    if (const auto text = GetValue(SKILLLEVEL, pairs); !text.empty()) alpaca->m_skillLevel.SetData(text, 0);
    alpaca->InstantGrowup = GetValue<bool>(INTANTGROWUP, pairs);
    alpaca->alpacaEffect = ReadEffect(GetValue(EFFECTKEY, pairs));
    alpaca->m_Rarity = Rarity(GetValue<int>(ITEMRARITY, pairs));
    alpaca->Name = GetValue(VIEWNAME, pairs);
    alpaca->AssignedUniqueID = GetValue<uint>(ASSIGNEDUNIQUEID, pairs);
    alpaca->m_Equipment = EquippedItems::FromSaved(GetValue(EQUIPPMENTSLOTS, pairs), nullptr);
    return alpaca;
}

engine::Shared<Item> Alpaca::Read(const IBM& record, const std::string& typeName, bool) {
    auto alpaca = Create(record.UI, record.L, typeName, false, tundrel::Customview{uint(record.Int(0))}, record.O);
    alpaca->AssignedUniqueID = record.AI;
    alpaca->m_combatStats = JsonHelper::FromJson<CombatStat>(record.Text(0));
    alpaca->m_skillLevel.SetData(record.Text(1), 0);
    alpaca->alpacaEffect = ReadEffect(record.Text(2));
    alpaca->Name = record.Text(4);
    alpaca->m_Equipment = EquippedItems::FromSaved(record.Text(3), record.sD.size() > 5 ? &record.sD[5] : nullptr);
    alpaca->GridID = record.Int(1);
    alpaca->GridCellIndex = record.Int(2);
    alpaca->m_Rarity = Rarity(record.Int(3));
    alpaca->InstantGrowup = record.Int(4) == 1;
    alpaca->PowerInfused = record.Int(5);
    alpaca->HeroIndex = record.Int(6);
    return alpaca;
}

}  // namespace tundrel
