#pragma once

#include <functional>
#include <vector>

#include "data/ids.h"
#include "engine/base/shared.h"
#include "engine/render/sprite_renderer.h"
#include "engine/scene/component.h"
#include "farm/rooms/room_slot.h"

namespace tundrel {

class Alpaca;
class Building;
class PressButtonUI;
class RoomRoutine;
class SelectionBehaviour;
class Worker;
enum class SelectionState : int;

/// A room in the scene: who sits in it and what happens there. What is owned of it is a Building. Equal rooms side by
/// side work as one, led by their controller. Each type has its template: rooms/Kitchen and so on.
class BaseRoom : public engine::Component {
public:
    engine::Shared<Building> m_buildingData;
    GridId GridID;
    RoomId RoomID;

    // Places, each an object below the room's "AlpacaSlots", "WorkerSlots" and "SpecificSlots"; the last are for pets
    std::vector<engine::Ref<RoomSlot>> AlpacaSlots, workerSlots, specificSlots;
    std::vector<engine::Ref<RoomSlot>> GetAllRoomSlots() const;  ///< of all rooms that work together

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
    virtual void ExitRoom(const engine::Shared<Character>&) {}
    virtual void UseSubmitButton(const engine::Shared<Character>& character, PressButtonUI& bubble);
    virtual void ReassignEvents() {}  ///< its jobs begin anew
    virtual void RoomFunktionReady(GridId, RoomId, uint) {}

    // Who may come, and coming and going
    bool AssigningIsAllowed(const engine::Shared<Character>& character, bool cantChange) const;
    /// Seats an alpaca or a worker: at once, or he walks there. A dropped one gets the slot nearest to the position.
    void SetDynamicToRoom(const engine::Shared<Character>& character, bool InstantSetToRoom,
                          engine::Vec3 specificDragPos, std::function<void()> reachedAction, bool forceRoom = false);
    void RemoveWorkerFromRoom(const Worker& worker);
    void RemoveAlpacaFromRoom(const Alpaca& alpaca);
    void AssignRawWorker(const engine::Shared<Worker>& worker);
    void AssignRawAlpaca(const engine::Shared<Alpaca>& alpaca);
    void MakeSpaceInRoomForWorker();
    void MakeSpaceInRoomForAlpaca(bool destroy);
    void ChangeSlotState(RoomSlot& slot, bool hasArrived, bool init);
    void SortAlpaca();
    std::vector<engine::Vec3> GetFreerunTransformsForLeaving() const;

    // Its looks
    void SetMesh(bool checkNeighbours);  ///< shows the picture that fits the size of its group
    void UpdateBuildingState();          ///< puts up the building site, or takes it away
    void SelectBuilding(SelectionState state);
    void DeselectBuilding();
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

private:
    using Slots = std::vector<engine::Ref<RoomSlot>>;
    std::vector<engine::Ref<BaseRoom>> Group() const;  // all rooms that work together; itself when it stands alone
    engine::Shared<Character> Displaced(Slots BaseRoom::* slots, engine::Vec3 dragPos, const Character* newcomer) const;
    void Vacate(Slots& slots, const Character& character);

    engine::Ref<engine::SpriteRenderer> m_walls, m_front;  // behind and before everybody

    BOOST_DESCRIBE_CLASS(BaseRoom, (engine::Component),
                         (AlpacaSlots, workerSlots, specificSlots, selectionBehaviour, roomRoutine), (),
                         (m_walls, m_front))
};

}  // namespace tundrel
