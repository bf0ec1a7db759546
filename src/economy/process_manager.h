#pragma once

#include <boost/describe.hpp>
#include <cstdint>
#include <functional>
#include <vector>

#include "core/serializable_dictionary.h"
#include "data/enums.h"
#include "engine/scene/component.h"

namespace tundrel {

class Building;

/// What a job belongs to: a room (RID, GID), a creature (DID) or a feature (EXTPID).
struct IDRef {
    uint DID = 0;
    int RID = 0, GID = 0, EXTPID = 0;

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

/// All jobs that take time: each belongs to a room, a creature or a feature, and goes on while the game is closed.
class ProcessManager : public engine::Component {
public:
    static engine::Ref<ProcessManager> Instance;
    static constexpr const char* CallbackSaveN = "TCL";
    static constexpr int MIN_SEC = 30;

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

    using IDRef = tundrel::IDRef;

    struct TimeCallLockProcess {
        std::int64_t ST = 0;  // start in ticks
        int MS = 0;           // seconds it takes
        int TI = 0;           // seconds taken off
        int ET = 0;           // which process, by the kind of the key
        uint ED = 0, ED2 = 0;
        bool REA = false;  // seen ready

        std::int64_t EndTicks() const;
        BOOST_DESCRIBE_CLASS(TimeCallLockProcess, (), (ST, MS, TI, ET, ED, ED2, REA), (), ())
    };

    struct TimeCallProcessTable {
        SerializableDictionary<IDRef, std::vector<TimeCallLockProcess>> timeCallProcess;
        BOOST_DESCRIBE_CLASS(TimeCallProcessTable, (), (timeCallProcess), (), ())
    };
    TimeCallProcessTable timeCallProcess;

    // Creatures
    void AddDynamicEvent(const IDRef& key, DynamicProcess process);  ///< once at a time
    void RemoveDynamicEvent(DynamicProcess process, uint uniqueID, int gridID = 0, int roomID = 0);
    bool HasDynamicEvent(DynamicProcess process, uint uniqueID) const;
    bool DynamicHasEventLock(uint uniqueID, bool ignoreBaseEmote) const;

    // Rooms
    bool CheckUpgradingState(const Building& building) const;
    int CompleteQueueTime(const IDRef& key) const;                     ///< seconds until the last job of the key ends
    void ReduceRelativPercentage(const IDRef& key, float percentage);  ///< of what remains

    /// The first value of a feature's job; of a hike: the alpaca. 0 without one.
    uint GetExternalEventData(ExternalProcess process, uint data) const;

    void RemoveAllEvents(bool resetData);
    void SaveOnDestroy();

private:
    void Created() override;
    void SetleftTime(const IDRef& key, int seconds);
};

}  // namespace tundrel
