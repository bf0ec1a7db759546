/*
 * Keeps the replayable missions of the day in memory, backed by a file in the home folder. The
 * first call of TodaysReplays reads and filters the file, later calls use the copy in memory, and
 * SaveReplay replaces both. A world reset drops the copy, so the next call reads the file again,
 * and references handed out earlier must not be used after it.
 */
#include "items/mission_replay.h"

#include <algorithm>
#include <optional>

#include "engine/app/system.h"
#include "engine/base/log.h"
#include "engine/data/files.h"
#include "engine/data/nrbf.h"
#include "engine/scene/world.h"
#include "items/inventory.h"
#include "items/todays_replays.h"

namespace tundrel {

namespace {

std::optional<MissionReplaySave> s_today;  // none until somebody asks for it
const engine::world::OnReset s_onReset([] { s_today.reset(); });

std::filesystem::path ReplayFile() { return engine::app::HomeFolder() / "Replay.config"; }

// Both ends count as inside. All three arguments must have one type, which is why the team size
// below names std::size_t.
template <class Number>
bool IsBetween(Number value, Number least, Number most) {
    return value >= least && value <= most;
}

constexpr uint HighestLevel = 10'000;

// Type names can be checked only once the inventory is loaded; before that any name passes.
bool IsKnown(const SpawnElement& one) {
    return IsBetween(one.TradingElementType, TradingElementType::Wares, TradingElementType::AlpacaAccessorie) &&
           IsBetween(one.Rarity, Rarity::common, Rarity::unique) && IsBetween(one.ItemLevel, 1u, HighestLevel) &&
           (!Inventory::IsLoaded() || Inventory::Instance().IsAllowed(one.TypeName)) &&
           std::ranges::all_of(one.combatStats, [](const CombatStat& stat) {
               return IsBetween(stat.Key, StatType::None, StatType::Coolness);
           });
}

/// A file of a newer game may name what this one doesn't have; somebody else's may hold anything.
bool CanBePlayed(const ReplayElement& replay) {
    constexpr std::size_t Team = 6, Equipment = 10;
    return IsBetween(replay.EnemyLevel, 1u, HighestLevel) && replay.HumanHealth > 0 && replay.CustomerCount > 0 &&
           replay.FoodCost >= 0 && replay.BiomIndex >= 0 && replay.MissionIndex >= 0 &&
           IsBetween(replay.CustomerTrend, CustomerTrend::NoSpecial, CustomerTrend::Conscious) &&
           IsBetween<std::size_t>(replay.TradingSet.spawnElements.size(), 1, Team) &&
           std::ranges::all_of(replay.TradingSet.spawnElements, [](const EquippableSpawnElement& one) {
               return IsKnown(one) && one.equipedSpawnElements.size() <= Equipment &&
                      std::ranges::all_of(one.equipedSpawnElements, IsKnown);
           });
}

MissionReplaySave ReadReplays() {
    constexpr std::uintmax_t Largest = 1 << 20;
    const auto file = ReplayFile();
    std::error_code problem;
    const auto size = std::filesystem::file_size(file, problem);
    // A missing or empty file simply means no replays and gives no warning.
    if (problem || size == 0) return {};
    std::string reason = "it is too large";
    // The size is checked before loading, so nothing above 1,048,576 bytes gets into memory. The
    // reason set above stands unless the reader is called.
    if (size <= Largest)
        if (auto save = engine::nrbf::Read<MissionReplaySave>(engine::LoadFile(file), &reason)) {
            // One unplayable mission costs only itself; the others stay.
            std::erase_if(save->replayElements, [](const auto& replay) { return !CanBePlayed(replay); });
            save->GeneratedMission = std::max(0, save->GeneratedMission);
            return std::move(*save);
        }
    engine::log::Warning("the mission replays can't be read: " + reason);
    // Once moved aside, the bad file doesn't cause the same warning on the next read.
    engine::MoveAside(file);
    return {};
}

}  // namespace

const MissionReplaySave& TodaysReplays() {
    if (!s_today) s_today = ReadReplays();
    return *s_today;
}

MissionReplaySave Inventory::LoadReplay() { return TodaysReplays(); }

void Inventory::SaveReplay(const MissionReplaySave& save) {
    // Memory comes first, so TodaysReplays returns the new state without reading the file.
    s_today = save;
    engine::StoreFile(ReplayFile(), engine::nrbf::Write(save));
}

}  // namespace tundrel
