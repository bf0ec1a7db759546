#pragma once

#include <functional>
#include <optional>
#include <vector>

#include "data/ids.h"
#include "engine/base/shared.h"
#include "engine/render/sprite_renderer.h"
#include "engine/scene/component.h"
#include "farm/rooms/capabilities.h"
#include "farm/rooms/room_slot.h"

namespace tundrel {

class Alpaca;
class Building;
class ConstructionBuilding;
class RoomRoutine;
class SelectionBehaviour;
class Worker;
enum class SelectionState : int;

/// A room in the scene: who sits in it and what happens there. What is owned of it is a Building. Equal rooms side by
/// side work as one, led by their controller. Each type has its template: rooms/Kitchen and so on.
class BaseRoom : public engine::Component, public IDetails {
public:
    engine::Shared<Building> m_buildingData;
    GridId GridID;
    RoomId RoomID;
    /// In the scene; none while it isn't shown.
    static engine::Ref<BaseRoom> Of(const Building& building);
    static engine::Ref<BaseRoom> Of(const engine::Shared<Building>& building);
    bool IsController() const;                         ///< it leads its group
    std::vector<engine::Ref<BaseRoom>> Group() const;  ///< all rooms that work together; itself when it stands alone
    RoomInfo GetDetails() const override;

    // Places, each an object below the room's "AlpacaSlots", "WorkerSlots" and "SpecificSlots"; the last are for pets
    std::vector<engine::Ref<RoomSlot>> AlpacaSlots, workerSlots, specificSlots;
    std::vector<engine::Ref<RoomSlot>> GetAllRoomSlots() const;             ///< of all rooms that work together
    std::optional<engine::Vec3> PlaceOf(const Character& character) const;  ///< among them; none if he has none

    // What types of rooms do in their own way
    virtual bool CheckForSubmit() { return true; }  ///< the baby may be taken
    virtual void UpdateExhaustedState(const engine::Shared<Character>&) {}
    virtual void SetGridAndID(GridId grid, RoomId room, const engine::Shared<Building>& buildingData);
    /// Who has to go when one more is dropped there.
    virtual engine::Shared<Worker> GetDependentWorker(engine::Vec3 specificDragPos,
                                                      const engine::Shared<Worker>& worker) const;
    virtual engine::Shared<Worker> GetSwitchingWorker() const { return {}; }
    virtual engine::Shared<Alpaca> GetDependentAlpaca(engine::Vec3 specificDragPos,
                                                      const engine::Shared<Alpaca>& alpaca) const;
    virtual engine::Shared<Alpaca> GetSwitchingAlpaca() const { return {}; }
    virtual void EnterRoom(const engine::Shared<Character>& character);
    virtual void ExitRoom(const engine::Shared<Character>& character);
    virtual void UseSubmitButton(const engine::Shared<Character>& character);  ///< hands out what he has worked for
    virtual void ReassignEvents() {}                                           ///< its jobs begin anew
    virtual void RoomFunktionReady(GridId, RoomId, uint) {}

    // Who may come, and coming and going
    bool AssigningIsAllowed(const engine::Shared<Character>& character, bool cantChange) const;
    /// Seats an alpaca or a worker: at once, or he walks there. Where all is taken, the nearest one to the position
    /// makes room for who was dropped. With forceRoom also in places where nobody is sent by hand.
    void SetDynamicToRoom(const engine::Shared<Character>& character, bool InstantSetToRoom,
                          engine::Vec3 specificDragPos, std::function<void()> reachedAction, bool forceRoom = false);
    void RemoveWorkerFromRoom(const Worker& worker);
    void RemoveAlpacaFromRoom(const Alpaca& alpaca);
    void RemoveFromRoom(const Character& somebody);  ///< either of them
    void AssignRawWorker(const engine::Shared<Worker>& worker);
    void AssignRawAlpaca(const engine::Shared<Alpaca>& alpaca);
    // Somebody new comes: who has been here longest goes when all is taken
    void MakeSpaceInRoomForWorker() { MakeSpace(workerSlots); }
    void MakeSpaceInRoomForAlpaca(bool) { MakeSpace(AlpacaSlots); }
    void ChangeSlotState(RoomSlot& slot, bool hasArrived, bool init);
    void SortAlpaca();
    std::vector<engine::Vec3> GetFreerunTransformsForLeaving() const;

    // Its looks
    void SetMesh(bool checkNeighbours);  ///< shows the picture that fits the size of its group
    void UpdateBuildingState();          ///< puts up the building site, or takes it away
    void SelectBuilding(SelectionState state);
    void DeselectBuilding();
    void GiveWay();  ///< under a finger
    void DisplayConnection(bool ignoreController);
    engine::Ref<SelectionBehaviour> selectionBehaviour;

    // Neighbours and upgrades
    bool IsConnected() const;  ///< a path leads to the entrance
    bool ValidState() const;
    std::vector<engine::Ref<BaseRoom>> ConnectedBaseRooms() const;
    void PreUpgrade(bool InstantUpgrade);

    // What everybody in it does
    engine::Ref<RoomRoutine> roomRoutine;
    void CheckRoutineUpdate(bool init);
    void ResetRoomRoutine();  ///< before its object goes

protected:
    void Destroyed() override;

private:
    using Slots = std::vector<engine::Ref<RoomSlot>>;
    struct Place {
        engine::Ref<BaseRoom> room;
        engine::Ref<RoomSlot> slot;
        explicit operator bool() const { return bool(slot); }
    };
    static Slots BaseRoom::* SlotsFor(const Character& character);
    bool IsOpen(const RoomSlot& slot) const;
    Place FindPlace(const Character& character, const std::function<bool(const RoomSlot&)>& fits) const;
    engine::Shared<Character> Displaced(Slots BaseRoom::* slots, engine::Vec3 dragPos, const Character* newcomer) const;
    bool TakeFreePlace(const engine::Shared<Character>& character, bool isInstant,
                       const std::function<void()>& reachedAction, bool forceRoom);
    void Seat(const engine::Shared<Character>& character, const engine::Ref<RoomSlot>& slot);
    void Send(const engine::Shared<Character>& character, const engine::Ref<RoomSlot>& slot, bool isInstant,
              const std::function<void()>& reachedAction);
    static void AssignRaw(Slots& slots, const engine::Shared<Character>& character);
    void Vacate(Slots& slots, const Character& character);
    void MakeSpace(Slots& slots);

    void StopActivities() const;
    void HandOutWhatWaits() const;
    void BeginUpgrade();
    void FinishUpgrade();
    void RefreshNeighbours();
    void ValidateBuildingLevelState();

    engine::Ref<engine::SpriteRenderer> m_walls, m_front;  // behind and before everybody
    engine::Ref<engine::Object> m_notConnected;            // the sign of a room without a way to the gate
    engine::Ref<ConstructionBuilding> m_site;              // once it was built or upgraded here

    BOOST_DESCRIBE_CLASS(BaseRoom, (engine::Component),
                         (AlpacaSlots, workerSlots, specificSlots, selectionBehaviour, roomRoutine), (),
                         (m_walls, m_front, m_notConnected))
};

}  // namespace tundrel
