#pragma once

#include <algorithm>
#include <ranges>

#include "engine/base/shared.h"
#include "farm/jobs/job_table.h"

/// Ways through the table of jobs, all in the order in which its keys came.
namespace tundrel {

class Building;

/// The keys of a creature, with their jobs: what it does in rooms, and what it does anywhere.
auto OfCreature(auto& table, UniqueId id) {
    return table.timeCallProcess.list |
           std::views::filter([id](auto& entry) { return entry.Key.IsCreature() && entry.Key.DID == id; });
}

/// The room's own key, and those of the creatures at work there.
auto OfRoom(auto& table, GridId grid, RoomId room) {
    return table.timeCallProcess.list | std::views::filter([grid, room](auto& entry) {
               return !entry.Key.IsFeature() && entry.Key.GID == grid && entry.Key.RID == room;
           });
}

/// All counters of a feature.
auto OfFeature(auto& table, ExternalProcess process) {
    return table.timeCallProcess.list |
           std::views::filter([process](auto& entry) { return entry.Key.EXTPID == int(process); });
}

/// The first job of a kind; none without one.
auto* FirstOf(auto& jobs, auto process) {
    const auto found = std::ranges::find(jobs, int(process), &TimeCallLockProcess::ET);
    return found == jobs.end() ? nullptr : &*found;
}

bool Holds(const Jobs& jobs, auto process) { return FirstOf(jobs, process) != nullptr; }

/// The room of the key; none when another one stands there or none at all. Its grid needn't be there.
engine::Shared<Building> RoomAt(const IDRef& key);

/// Whether such a job can be done in such a room.
bool MayHold(const std::string& roomType, RoomProcess process);

}  // namespace tundrel
