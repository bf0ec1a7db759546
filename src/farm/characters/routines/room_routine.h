#pragma once

#include <map>
#include <string>
#include <vector>

#include "farm/characters/navigation/nav_room_modul.h"
#include "farm/rooms/room_slot.h"

namespace tundrel {

class BaseRoom;

/// A place in a room where one does something for a while, with a RoomAnimationEndpoint that says what.
class WorkPlace : public PathRoute {
public:
    std::string Routine;  // that leads here: "cooking", "walknPack"
    int Rooms = 0;        // only when so many work as one; 0: always

    BOOST_DESCRIBE_CLASS(WorkPlace, (PathRoute), (Routine, Rooms), (), ())
};

/// Keeps everybody in a room busy: draws what each does next, and lends out the places for it, one to each.
/// The controller's serves all rooms of its group.
class RoomRoutine : public engine::Component {
public:
    void StartRoomRoutine(bool init);                 ///< somebody came or went; with init all begin anew
    void ReleaseCourtines();                          ///< all stop
    std::vector<engine::Vec3> RunFreePoints() const;  ///< on the way out

    // For what they do
    void freeCoroutine(RoomSlot& slot, bool stopCoroutine);
    void CheckCourtineState(engine::Ref<RoomSlot> slot);                            ///< he is done; what next?
    static engine::Routine WaitForSeconds(float time, engine::Ref<RoomSlot> slot);  ///< ends when he leaves

private:
    void CheckChangedSlots();
    void startRandomCoroutineSlot(engine::Ref<RoomSlot> slot);
    void StartCoroutineByType(engine::Ref<RoomSlot> slot, const std::string& pickedCoroutine);
    void InitCoroutines();
    std::string GetAvailableCoroutine(const Character& character);

    struct RoutineContainer {
        engine::RoutineHandle handle;
        std::string RoutineType;
        engine::Shared<Character> AssignedMoveable;
        engine::Ref<WorkPlace> lockedPath;
    };
    std::map<RoomSlot*, RoutineContainer> routineTable;
    std::vector<std::string> availableCoroutines, runningCoroutines;  // one for each that may run at the same time
    std::vector<engine::Ref<WorkPlace>> availablePositions;
    int InitSlotSize = -1;

    std::vector<engine::Ref<WorkPlace>> m_places;
    BOOST_DESCRIBE_CLASS(RoomRoutine, (engine::Component), (), (), (m_places))
};

}  // namespace tundrel
