#pragma once

#include <boost/describe.hpp>
#include <cstdint>
#include <functional>
#include <vector>

#include "core/serializable_dictionary.h"
#include "data/ids.h"

namespace tundrel {

enum class RoomProcess : int {
    Breeding = 1,
    Building,
    Upgrade,
    Produce,
    GenerateResources,
    CraftingDeco,
    CraftingUseable,
    UpgradeUseable,
    CraftingSpindle
};
enum class DynamicProcess : int {
    GrowingUp = 1,
    Exhausted,
    Shearing,
    TrainingCombat,
    TrainingBreeding,
    TrainingProduce,
    BaseEmote
};
enum class ExternalProcess : int { AuctionEvent = 1, HikingEvent, EndlessTicketCounter, TalentTicketCounter };

/// What a job belongs to: a room (RID, GID), a creature (DID) or a feature (EXTPID).
struct IDRef {
    uint DID = 0;
    int RID = 0, GID = 0, EXTPID = 0;

    static IDRef Room(GridId grid, RoomId room) { return {0, room, grid, 0}; }
    /// Work is bound to a room; growing up, rest and emotes are not.
    static IDRef Creature(UniqueId id, GridId grid = {}, RoomId room = {}) { return {id, room, grid, 0}; }
    static IDRef Feature(ExternalProcess process, uint id) { return {id, 0, 0, int(process)}; }

    bool IsFeature() const { return EXTPID != 0; }
    bool IsCreature() const { return !IsFeature() && DID != 0; }
    bool IsRoom() const { return !IsFeature() && DID == 0; }

    bool operator==(const IDRef&) const = default;
};
BOOST_DESCRIBE_STRUCT(IDRef, (), (DID, RID, GID, EXTPID))

}  // namespace tundrel

template <>
struct std::hash<tundrel::IDRef> {
    std::size_t operator()(const tundrel::IDRef& id) const noexcept {
        std::uint64_t sum = id.DID;
        for (const int part : {id.RID, id.GID, id.EXTPID}) sum = sum * 0x9E3779B97F4A7C15u + std::uint32_t(part);
        return std::size_t(sum ^ sum >> 32);
    }
};

namespace tundrel {

struct TimeCallLockProcess {
    std::int64_t ST = 0;  // start in ticks
    int MS = 0;           // seconds it takes
    int TI = 0;           // seconds taken off
    int ET = 0;           // which process, by the kind of the key
    uint ED = 0, ED2 = 0;
    bool REA = false;  // seen ready

    std::int64_t EndTicks() const;
    bool IsReady() const;  ///< less than a second remains
    bool Is(auto process) const { return ET == int(process); }
    /// Begins as soon as the one before it ends.
    void Follow(const TimeCallLockProcess& before);
    void Finish();            ///< it has ended now
    void CountUp(uint most);  ///< in ED, all units that are complete by now; the next one grows from there
    BOOST_DESCRIBE_CLASS(TimeCallLockProcess, (), (ST, MS, TI, ET, ED, ED2, REA), (), ())
};
using Jobs = std::vector<TimeCallLockProcess>;  // of one key; those of one kind are its queue

/// Tickets of a mode come back one by one, up to its most.
struct TicketCounter {
    int MAX_TICKET_COUNTER, REFRESH_TICKET_MIN;

    static constexpr TicketCounter Of(ExternalProcess process);
};
constexpr TicketCounter EndlessTickets{3, 60}, TalentTickets{3, 45};
constexpr TicketCounter TicketCounter::Of(ExternalProcess process) {
    return process == ExternalProcess::EndlessTicketCounter ? EndlessTickets : TalentTickets;
}

struct TimeCallProcessTable {
    SerializableDictionary<IDRef, Jobs> timeCallProcess;
    BOOST_DESCRIBE_CLASS(TimeCallProcessTable, (), (timeCallProcess), (), ())
};

/// A job with the one it belongs to.
struct TimeCallLockItEvent {
    tundrel::IDRef IDRef;
    TimeCallLockProcess Job;
};

/// The jobs of a room that gets another place.
struct SwitchedEvents {
    IDRef from, to;
    Jobs jobs;
};

}  // namespace tundrel
