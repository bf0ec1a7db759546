#pragma once

#include <vector>

#include "engine/base/shared.h"
#include "farm/jobs/crafting_behavior.h"
#include "farm/jobs/job_table.h"

namespace tundrel {

class Building;

/// What is made in a room, one thing after the other: each is a job of the room and a record of what went into it.
class CraftingJobs {
public:
    CraftingJobs(const engine::Shared<Building>& room, RoomProcess process) : m_room(room), m_process(process) {}

    int Count() const;
    const CraftingData* At(int index) const;
    bool IsReady(int index) const;
    bool IsAnyRunning() const;
    int SecondsLeft(int index) const;    ///< until it is ready; the one before it may still be in work
    int SecondsNeeded(int index) const;  ///< of its own
    int InstantPrice() const;            ///< for all of them, as it is shown and taken

    /// Takes the ingredients and begins as soon as the others are done. Whether all is there is asked before.
    void Add(CraftingData craft, const EventArg& job);
    void Collect(int index);
    void CallOff(int index);  ///< gives the ingredients back
    bool FinishAll();         ///< for diamonds; false when there are too few

private:
    IDRef Key() const;
    engine::Shared<Building> m_room;
    RoomProcess m_process;
};

/// So much of a material from the player's stacks, the smallest ones first.
std::vector<CraftingLink> TakeFromStacks(const std::string& type, int amount);
/// So much from the purse.
CraftingLink TakeFromPurse(const std::string& resource, int amount);

}  // namespace tundrel
