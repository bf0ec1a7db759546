/*
 * Spreads a production level at random over the resources open to a producer, and turns learnt
 * levels into saved text and back. What is unlocked is asked anew at each call, so a split can
 * gain entries later. SetData first draws a split through SetProductionStat, then writes saved
 * values over it where the text holds them.
 */
#include "items/skill_level.h"

#include <algorithm>

#include "economy/base_ressources_manager.h"
#include "economy/resources.h"
#include "engine/base/random.h"
#include "engine/base/strings.h"
#include "items/item.h"

namespace tundrel {

namespace {

constexpr int Worker = 1;

/// Wood and metal can be made once there is room to store them.
bool IsUnlocked(std::size_t resource) {
    // Entries 0 and 1 need no check; later ones stay locked while there is no manager or their
    // limit is 0.
    if (resource < 2) return true;
    return BaseRessourcesManager::Instance && Resources[resource].Limit() != 0;
}

std::vector<std::size_t> UnlockedEntries(std::size_t count) {
    std::vector<std::size_t> unlocked;
    for (std::size_t resource = 0; resource < count; ++resource)
        if (IsUnlocked(resource)) unlocked.push_back(resource);
    return unlocked;
}

}  // namespace

SubProductionStat::SubProductionStat(int produceLevel, int producerType)
    : SubStats(producerType == 0        ? 1
               : producerType == Worker ? 4
                                        : 3,
               -1) {
    auto left = UnlockedEntries(SubStats.size());
    for (const auto resource : left) SubStats[resource] = 0;
    int rest = produceLevel;
    // Each resource drawn takes a part below the rest and the last takes what is left, so the sum
    // stays the level: 7 may fall as 3, 2 and 2.
    while (!left.empty()) {
        if (left.size() == 1) {
            SubStats[left.front()] = rest;
            break;
        }
        const int part = engine::random::Range(0, rest);
        const int at = engine::random::Range(0, int(left.size()));
        SubStats[left[at]] = part;
        rest -= part;
        left.erase(left.begin() + at);
    }
    // A resource that drew 0 is lifted to 1 here, so the sum can end above the level.
    UpdateState();
}

void SubProductionStat::UpdateState() {
    for (const auto resource : UnlockedEntries(SubStats.size()))
        if (SubStats[resource] <= 0) SubStats[resource] = 1;
}

void SubProductionStat::LevelUp() {
    const auto unlocked = UnlockedEntries(SubStats.size());
    // A picked entry still at -1 becomes 0, which UpdateState then lifts to 1.
    if (const auto* resource = engine::random::Pick(unlocked)) ++SubStats[*resource];
    UpdateState();
}

int SkillLevel::Making(ResourceType resource) const {
    // Wool is read from entry 0, the only one that producer type 0 has.
    const std::size_t entry = resource == ResourceType::Wool ? 0 : std::size_t(resource);
    return SubProductionStat && entry < SubProductionStat->SubStats.size() ? SubProductionStat->SubStats[entry] : 0;
}

void SkillLevel::SetProductionStat(int produceLevel, int producerType) {
    SubProductionStat.emplace(produceLevel, producerType);
}

void SkillLevel::RollStatsByCombat(int objectLevel, int combatLevel, int producerType) {
    CombatLevel = combatLevel;
    SetProductionStat(objectLevel - combatLevel, producerType);
}

std::string SkillLevel::ToString() const {
    std::string text = std::to_string(CombatLevel) + Item::subDatasep + std::to_string(ProduceLevel);
    if (SubProductionStat)
        for (const int stat : SubProductionStat->SubStats) text += Item::subDatasep + std::to_string(stat);
    return text + Item::subDatasep + std::to_string(TrainingsStep);
}

void SkillLevel::SetData(const std::string& data, int type) {
    std::vector<int> parts;
    for (const auto part : engine::Split(data, Item::subDatasep))
        parts.push_back(engine::ToNumber<int>(part).value_or(0));
    if (parts.size() < 2) return;
    CombatLevel = parts[0];
    ProduceLevel = parts[1];
    // Gives SubStats the length for this type, which the counts below rely on.
    SetProductionStat(ProduceLevel, type);
    auto& stats = SubProductionStat->SubStats;
    if (type != 0 && type != Worker) return;
    if (parts.size() < 2 + stats.size()) return;
    // For a worker the parts 3, 7, 4, 3, -1, -1, 5 give combat 3, produce 7, the four stats and
    // training step 5.
    std::copy_n(parts.begin() + 2, stats.size(), stats.begin());
    if (parts.size() > 2 + stats.size()) TrainingsStep = parts[2 + stats.size()];
}

}  // namespace tundrel
