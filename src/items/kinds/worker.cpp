/*
 * Creates workers, rolls their skills and manages the farm products they wear. The combat level
 * drives two things, the base attraction among the worker's own stats and the number of gear
 * slots, while the production level drives the production stat. Create stores the worker first and
 * then passes the rolled skills through ChangeSkillLevel, which refreshes both stats and saves.
 * The slot queries hand the gear, the own stats and the mean gear level to the shared slot
 * functions.
 */
#include "items/kinds/worker.h"

#include <algorithm>

#include "core/kvr_utils.h"
#include "engine/data/json.h"
#include "items/inventory.h"
#include "items/kinds/building.h"
#include "items/kinds/farm_product.h"
#include "items/kinds/slots.h"
#include "items/saved_kind.h"

namespace tundrel {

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
    // Level 0 leaves the worker without slots; Create relies on this and sizes them once the
    // skills are known.
    if (level != 0) ResizeEquipment(m_skillLevel.CombatLevel);
}

engine::Shared<Worker> Worker::Create(uint uniqueID, uint level, const std::string& typeName, bool validate,
                                      const HumanSkinning& look, InventoryOwner owner, bool countStatistic) {
    auto worker = std::make_shared<Worker>(0, typeName, look, owner, false);
    worker->m_level = level;
    if (!worker->Store(uniqueID, validate)) return worker;
    if (owner == InventoryOwner::Me && validate && countStatistic) Count(typeName, 1);
    // Zeroed so that ChangeSkillLevel sees a difference for each rolled level above 0 and sets up
    // the stats that depend on it.
    worker->m_skillLevel.CombatLevel = worker->m_skillLevel.ProduceLevel = 0;
    worker->ChangeSkillLevel(RolledSkill(RollSkillLevels(level)));
    if (validate) worker->ResizeEquipment(worker->m_skillLevel.CombatLevel);
    return worker;
}

void Worker::ChangeSkillLevel(tundrel::SkillLevel skill) {
    // The comparisons need the old levels, so m_skillLevel is replaced only afterwards. An
    // unchanged level keeps its stats.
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
    // One slot to begin with and one more for every ten combat levels, up to the limit: level 9
    // gives 1, level 14 gives 2, level 20 and above gives 3.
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

// Tries the product in each slot and keeps the highest estimate, the first one on a tie. The level
// stays that of the present gear, so both sides are measured alike. A swap that only equals the
// present estimate is still offered; -1 means that a slot is empty or every swap would lose.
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

const SavedKind Worker::Saved{
    WORKERTYPE,
    TYPEWORKER,
    [](uint level, const std::string& typeName, InventoryOwner owner) {
        // Built directly and not through Create, so this step neither calls Store nor counts the
        // worker.
        return engine::Shared<Worker>(std::make_shared<Worker>(level, typeName, HumanSkinning{}, owner, true));
    },
    {{GRIDID, iD[0], &Worker::GridID},
     {GRIDINDEX, iD[1], &Worker::GridCellIndex},
     {VIEWNAME, sD[4], &Worker::Name},
     {COMBATSTATS, sD[1], &Worker::m_combatStats},
     SavedField::Older(SKILLLEVEL_OLD, NoPlace, &Worker::m_skillLevel),
     SavedField::Of<Worker>(
         SKILLLEVEL, sD[2], [](const Worker& worker) { return worker.m_skillLevel.ToString(); },
         [](Worker& worker, const std::string& text) { worker.m_skillLevel.SetData(text, WorkerProducer); }),
     SavedField::Older("", sD[3], &Worker::m_Equipment),
     {EQUIPPMENTSLOTS, sD[5], &Worker::m_Equipment},
     SavedField::Older(ITEMSTATS_OLD, NoPlace, &Worker::m_humanSkinning),
     {HUMANSKINNING, sD[0], &Worker::m_humanSkinning},
     {"", iD[2], &Worker::ProfessionID}}};

}  // namespace tundrel
