#pragma once

#include <functional>
#include <utility>
#include <vector>

#include "core/event_bus.h"
#include "engine/scene/component.h"
#include "farm/jobs/job_table.h"

namespace tundrel {

class Alpaca;
class Building;
class Character;

/// All jobs that take time: each belongs to a room, a creature or a feature, and goes on while the game is closed.
class ProcessManager : public engine::Component {
public:
    static inline engine::Ref<ProcessManager> Instance;
    static constexpr const char* CallbackSaveN = "TCL";
    static constexpr const char* GrowUpKey = "grow_up_alpaca";
    static constexpr int MIN_SEC = 30;

    using RoomProcess = tundrel::RoomProcess;
    using DynamicProcess = tundrel::DynamicProcess;
    using ExternalProcess = tundrel::ExternalProcess;
    using IDRef = tundrel::IDRef;
    using TimeCallLockProcess = tundrel::TimeCallLockProcess;
    using TimeCallProcessTable = tundrel::TimeCallProcessTable;

    TimeCallProcessTable timeCallProcess;

    // Begin. A job waits for those of its kind that its room has already.
    /// The arguments say what is made: its type in valueString, its level or rarity in valueInt.
    void AddRoomEvent(RoomProcess process, GridId grid, RoomId room, const engine::Shared<Building>& building,
                      const EventArgs& eventArgs = {});
    void AddDynamicEvent(const IDRef& key, DynamicProcess process);  ///< once at a time
    void AddExternalEvent(ExternalProcess process, uint id, uint eventData);

    // End without a result
    void RemoveRoomEvent(RoomProcess process, GridId grid, RoomId room);                   ///< the first of them
    void RemoveRoomEventWithID(GridId grid, RoomId room, int place, RoomProcess process);  ///< the later ones move up
    void RemoveDynamicEvent(DynamicProcess process, UniqueId id);
    void RemoveExternalEvent(ExternalProcess process, uint id);
    void RemoveAllEventsFromRoom(GridId grid, RoomId room);  ///< but for what is being built or grows up
    void RemoveAllEventsDynamicID(UniqueId id);
    void ValidateDynamicEvent(const IDRef& key, DynamicProcess process, int targetCount);  ///< no more than these

    // Is it there?
    bool HasRoomEvent(RoomProcess process, RoomId room, GridId grid) const;
    bool HasDynamicEvent(DynamicProcess process, UniqueId id) const;
    bool HasDynamicEvent(UniqueId id) const;
    bool HasExternalEvent(ExternalProcess process, uint id) const;
    bool DynamicHasExternalEvent(ExternalProcess process, UniqueId id) const;    ///< it is away on a hike
    uint DynamicIndexExternalEvent(ExternalProcess process, UniqueId id) const;  ///< on which one
    bool DynamicHasEventLock(uint uniqueID, bool ignoreBaseEmote) const;
    bool CheckUpgradingState(const Building& building) const;
    bool CheckExhaustedState(UniqueId id) const;
    bool RoomIslocked(GridId grid, RoomId room) const;
    bool RoomHasEventRunning(GridId grid, RoomId room) const;
    int GetRoomEventCount(GridId grid, RoomId room) const;
    static bool RoomHasTimer(RoomProcess process);
    static bool DynamicHasTimer(DynamicProcess process);

    // Is it ready? What isn't there is; only a creature without a job is not.
    bool IsReady(const IDRef& key) const;
    bool IsReady(const IDRef& key, int index) const;
    bool IsReady(const IDRef& key, int index, int elementCount) const;
    bool IsReady(ExternalProcess process, uint id) const { return IsReady(IDRef::Feature(process, id)); }
    bool IsReady(UniqueId id) const;
    bool IsReady(UniqueId id, int index, int elementCount) const;  ///< so much wool has grown
    bool HasEarned(UniqueId id) const;                             ///< wool, or a lesson
    int CompletedQueueElements(const IDRef& key) const;

    // How long?
    int CompleteQueueTime(const IDRef& key) const;  ///< seconds until the last job of the key ends
    int GetProcessFullTime(const IDRef& key) const;
    int GetElementTimeByIndex(const IDRef& key, int eventType, int index) const;  ///< below 0 once it has ended
    std::int64_t GetEndingTimeStamp(DynamicProcess process, UniqueId id) const;   ///< ticks; 0 without one
    std::int64_t GetEndingTimeStamp(ExternalProcess process, uint id) const;

    // Which ones?
    std::vector<IDRef> GetProcessesByRoom(GridId grid, RoomId room, bool JustBuildAndUpgrade) const;
    std::vector<engine::Shared<Building>> GetProcessesByType(RoomProcess process) const;
    Jobs GetTimeCallLockQueueElements(const IDRef& key, int eventType) const;
    Jobs GetRoomProccessByType(RoomProcess process) const;
    Jobs GetDynamicProccessByType(DynamicProcess process) const;
    Jobs GetExternalProccessByType(ExternalProcess process) const;
    std::vector<TimeCallLockItEvent> GetListOfCall() const;

    // Finish now, for diamonds or for an advert
    void FinishRoomEvent(const IDRef& key, bool payDiamonds);
    void FinishElementsInQueue(const IDRef& key, int count);
    bool CheckIDCost(const IDRef& key, bool isBuilding, bool isOffice);  ///< pays, or leads to the diamond shop
    bool CheckCost(int neededSecs, bool isBuilding, bool isOffice);
    bool CheckCostByCoin(int neededCoins);
    void ReduceRelativPercentage(const IDRef& key, float percentage);  ///< of what remains
    void ChangeTimeIntervall(const IDRef& key, int seconds);
    void ResetStartTime(RoomProcess process, GridId grid, RoomId room);

    // A room stands, or has grown
    void BuildingRoomEvent(const engine::Shared<Building>& building);
    void UpgradeRoomEvent(const engine::Shared<Building>& building);
    void CompleteWithoutSubmit(const IDRef& key, RoomProcess process);

    // Tickets and wool, which count up
    void RemoveCounterExternal(uint counter, ExternalProcess process, bool refreshTimer);
    void ResetCounterExternal(ExternalProcess process, int setValue);  ///< -1 fills it
    uint ResetStack(UniqueId id, DynamicProcess process);              ///< what had gathered
    int GetTimeTillLastReset(UniqueId id, DynamicProcess process) const;
    /// The first value of a feature's job; of a hike: the alpaca. 0 without one.
    uint GetExternalEventData(ExternalProcess process, uint id) const;

    // Rooms move: take their jobs out, and put them back under the new places
    std::vector<SwitchedEvents> SwitchEvents(GridId originGrid, RoomId originRoom, GridId newGrid, RoomId newRoom);
    void ApplySwitchingEvents(std::vector<SwitchedEvents> switches);
    /// Rooms that were built anew elsewhere are other items now: (old, new).
    void SwitchRoomID(const std::vector<std::pair<uint, uint>>& oldAndNew);
    void FollowLeader(const Building& room);  ///< another one leads its group now: its crafts go there
    void SanityChecks();                      ///< jobs without their room or creature go

    void OfflineEvaluation(std::int64_t secsBetweenSessions, std::int64_t offlineStartTick);
    void EnableViews();  ///< bubbles and timers
    void DisableViews();
    engine::Routine delayedSpawn(int order, engine::Shared<Alpaca> alpaca);  ///< back from a hike, one after the other

    void RemoveAllEvents(bool resetData);
    void SaveOnDestroy();

private:
    using Afterwards = std::vector<std::function<void()>>;  // what would change the table while it is walked

    void Created() override;
    void Frame() override;
    void ReadyWithLoading(bool init);
    void Save() const;
    void AddEvent(const IDRef& key, int eventType, uint eventData, uint eventData2, int seconds, bool saveData);
    void ProcessRoomEvents(const IDRef& key, TimeCallLockProcess& job, Afterwards& actions);
    void ProcessDynamicEvents(const IDRef& key, TimeCallLockProcess& job, Afterwards& actions);
    void ProcessExternalEvents(TimeCallLockProcess& job);
    void HandOutUseables(const IDRef& key, RoomProcess process);
    void EndRest(const engine::Shared<Character>& creature);
    void PutIntoUse(const engine::Shared<Building>& building);
    void FinishCreature(const IDRef& key, int price, int left);
    void FinishRoom(const IDRef& key, int price, int left);
    void SetleftTime(const IDRef& key, int seconds);
    void FollowClock();
    void RemoveLostBabies();
    engine::Routine ValidateCrafts();
    engine::Routine EvaluateAbsence();

    std::int64_t m_lastFrame = 0;  // when it was
};

}  // namespace tundrel
