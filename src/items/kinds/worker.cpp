#include "items/kinds/worker.h"

#include <algorithm>
#include <array>

#include "core/kvr_utils.h"
#include "engine/data/json.h"
#include "items/inventory.h"
#include "items/kinds/building.h"
#include "items/kinds/farm_product.h"
#include "items/kinds/slots.h"
#include "items/kinds/stored_text.h"

namespace tundrel {

static const Item::Kind kind{Item::WORKERTYPE, Item::TYPEWORKER, &Worker::Read, &Worker::Read};

namespace {

constexpr int WorkerProducer = 1;

tundrel::SkillLevel RolledSkill(std::pair<int, int> produceAndCombat) {
    tundrel::SkillLevel skill;
    std::tie(skill.ProduceLevel, skill.CombatLevel) = produceAndCombat;
    return skill;
}

}  // namespace

Worker::Worker(uint level, const std::string& typeName, const HumanSkinning& look, InventoryOwner owner,
               bool rollSkills)
    : Character(level, typeName, owner), m_humanSkinning(look) {
    if (rollSkills) {
        m_skillLevel = RolledSkill(RollSkillLevels(level));
        m_skillLevel.SetProductionStat(m_skillLevel.ProduceLevel, WorkerProducer);
        m_combatStats = {{StatType::BaseAttraction, m_skillLevel.CombatLevel}};
    }
    if (level != 0) ResizeEquipment(m_skillLevel.CombatLevel);
}

engine::Shared<Worker> Worker::Create(uint uniqueID, uint level, const std::string& typeName, bool validate,
                                      const HumanSkinning& look, InventoryOwner owner, bool countStatistic) {
    auto worker = std::make_shared<Worker>(0, typeName, look, owner, false);
    worker->m_level = level;
    if (!worker->Store(uniqueID, validate)) return worker;
    if (owner == InventoryOwner::Me && validate && countStatistic) Count(typeName, 1);
    worker->m_skillLevel.CombatLevel = worker->m_skillLevel.ProduceLevel = 0;
    worker->ChangeSkillLevel(RolledSkill(RollSkillLevels(level)));
    if (validate) worker->ResizeEquipment(worker->m_skillLevel.CombatLevel);
    return worker;
}

void Worker::ChangeSkillLevel(tundrel::SkillLevel skill) {
    if (skill.CombatLevel != m_skillLevel.CombatLevel) m_combatStats = {{StatType::BaseAttraction, skill.CombatLevel}};
    if (skill.ProduceLevel != m_skillLevel.ProduceLevel) {
        if (skill.SubProductionStat)
            skill.SubProductionStat->LevelUp();
        else
            skill.SetProductionStat(skill.ProduceLevel, WorkerProducer);
    }
    m_skillLevel = std::move(skill);
    Inventory::Instance().SaveInventory(false);
}

void Worker::ChangeLevel(uint newLevel) {
    Item::ChangeLevel(newLevel);
    ResizeEquipment(m_skillLevel.CombatLevel);
}

// --- Gear

void Worker::EquipItem(const engine::Shared<Item>& item) {
    if (engine::Cast<FarmProduct>(item)) slots::EquipOneOfEachType(*this, m_Equipment, *item);
}

void Worker::UnequipItem(const engine::Shared<Item>& item) {
    if (item) slots::Unequip(m_Equipment, *item);
}

void Worker::ResizeEquipment(int combatLevel) {
    constexpr int MostSlots = 3, LevelsPerSlot = 10;
    slots::Resize(m_Equipment, std::min(MostSlots, combatLevel / LevelsPerSlot + 1), SlotPosition::Wares);
}

std::vector<engine::Shared<Item>> Worker::GetEquippedItem() const { return slots::Items(m_Equipment); }

std::vector<CombatStat> Worker::GetEquippedCombatStats() const {
    return slots::Stats(m_Equipment, m_combatStats).combatStats;
}

uint Worker::TradingPowerLevel() const { return slots::MeanLevel(m_Equipment); }

int Worker::GetBadestSlot(const std::string& checkedType) const {
    return slots::Weakest(m_Equipment, m_combatStats, TradingPowerLevel(), checkedType);
}

int Worker::GetBestSlotForSwap(const FarmProduct& product) const {
    const auto& all = m_Equipment.EquipSlots;
    if (std::ranges::count(all, 0u, &EquippmentSlot::DynID) > 0) return -1;
    const uint level = TradingPowerLevel();
    const float now = slots::Stats(m_Equipment, m_combatStats).getTradingPowerEstimate(level);
    int bestSlot = -1;
    float best = 0;
    for (int i = 0; i < int(all.size()); ++i) {
        const float then =
            slots::Stats(m_Equipment, m_combatStats, i, product.CombatStats()).getTradingPowerEstimate(level);
        if (bestSlot != -1 && then <= best) continue;
        bestSlot = i;
        best = then;
    }
    return best < now ? -1 : bestSlot;
}

// --- Saved games

std::vector<std::string> Worker::ItemToPairs() const {
    auto pairs = Item::ItemToPairs();
    pairs.push_back(Pair(ITEMTYPE, TYPEWORKER));
    pairs.push_back(Pair(GRIDID, GridID));
    pairs.push_back(Pair(GRIDINDEX, GridCellIndex));
    pairs.push_back(Pair(VIEWNAME, stored::Name(Name)));
    pairs.push_back(Pair(COMBATSTATS, JsonHelper::ToJson(m_combatStats)));
    pairs.push_back(Pair(SKILLLEVEL, m_skillLevel.ToString()));
    pairs.push_back(Pair(EQUIPPMENTSLOTS, m_Equipment.ToJson()));
    pairs.push_back(Pair(HUMANSKINNING, m_humanSkinning.ToString()));
    return pairs;
}

IBM Worker::GetIBM() const {
    IBM record = Item::GetIBM();
    record.IT = WORKERTYPE;
    record.iD = {GridID, GridCellIndex, ProfessionID};
    record.sD = {m_humanSkinning.ToString(), JsonHelper::ToJson(m_combatStats), m_skillLevel.ToString(), "", Name,
                 m_Equipment.ToShortJson()};
    return record;
}

engine::Shared<Item> Worker::Read(const ItemInfo& pairs) {
    const stored::Head saved(pairs);
    HumanSkinning look;
    if (const auto text = GetValue(ITEMSTATS_OLD, pairs); !text.empty())
        look = engine::json::Read<HumanSkinning>(text).value_or(HumanSkinning{});
    if (const auto text = GetValue(HUMANSKINNING, pairs); !text.empty()) look.SetData(text);

    auto worker = Create(saved.uniqueID, saved.level, saved.typeName, false, look, saved.owner, false);
    worker->GridCellIndex = GetValue<int>(GRIDINDEX, pairs);
    worker->GridID = GetValue<int>(GRIDID, pairs);
    if (const auto text = GetValue(COMBATSTATS, pairs); !text.empty())
        worker->m_combatStats = JsonHelper::FromJson<CombatStat>(text);
    if (const auto text = GetValue(SKILLLEVEL_OLD, pairs); !text.empty())
        if (const auto skill = engine::json::Read<tundrel::SkillLevel>(text)) worker->m_skillLevel = *skill;
    if (const auto text = GetValue(SKILLLEVEL, pairs); !text.empty())
        worker->m_skillLevel.SetData(text, WorkerProducer);
    worker->Name = GetValue(VIEWNAME, pairs);
    worker->m_Equipment = EquippedItems::FromSaved(GetValue(EQUIPPMENTSLOTS, pairs), nullptr);
    worker->AssignedUniqueID = GetValue<uint>(ASSIGNEDUNIQUEID, pairs);
    return worker;
}

engine::Shared<Item> Worker::Read(const IBM& record, const std::string& typeName, bool) {
    HumanSkinning look;
    look.SetData(record.Text(0));
    auto worker = Create(record.UI, record.L, typeName, false, look, record.O, false);
    worker->AssignedUniqueID = record.AI;
    worker->m_combatStats = JsonHelper::FromJson<CombatStat>(record.Text(1));
    worker->m_skillLevel.SetData(record.Text(2), WorkerProducer);
    worker->m_Equipment = EquippedItems::FromSaved(record.Text(3), record.sD.size() > 5 ? &record.sD[5] : nullptr);
    worker->Name = record.Text(4);
    worker->GridID = record.Int(0);
    worker->GridCellIndex = record.Int(1);
    worker->ProfessionID = record.Int(2);
    return worker;
}

}  // namespace tundrel
