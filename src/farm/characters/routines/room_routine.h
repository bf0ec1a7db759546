#pragma once

#include <string>
#include <vector>

#include "farm/characters/navigation/nav_room_modul.h"
#include "farm/rooms/room_slot.h"

namespace tundrel {

struct Activity;

/// A place in a room where one does something for a while, with a RoomAnimationEndpoint that says what.
class WorkPlace : public PathRoute {
public:
    std::string Routine;  // that leads here: "cooking", "walknPack"
    /// Rooms that work as one are furnished differently. It is in the first one from the left, the second, the third;
    /// 0: in each.
    int Piece = 1;

    BOOST_DESCRIBE_CLASS(WorkPlace, (PathRoute), (Routine, Piece), (), ())
};

/// Keeps everybody in a room busy: draws what each does next, and lends out the places for it, one to each and none
/// where he would stand inside another. The controller's serves all rooms of its group.
class RoomRoutine : public engine::Component {
public:
    static constexpr float Apart = 0.8f;              ///< from one who stands to the next, at least
    void StartRoomRoutine(bool init);                 ///< somebody came or went; with init all begin anew
    void ReleaseCourtines();                          ///< all stop
    std::vector<engine::Vec3> RunFreePoints() const;  ///< on the way out

    struct Seat {
        engine::Ref<RoomRoutine> routine;
        engine::Ref<RoomSlot> slot;
    };
    static Seat Of(const Character& character);  ///< who keeps him busy, and where; none without a room
    bool MayLeave(const RoomSlot& slot) const;   ///< for a moment: he has arrived, and nothing keeps him
    /// He leaves what he does, is there after so many seconds, glad with all others, and comes back to do something
    /// else.
    void RunToCheer(const engine::Ref<RoomSlot>& slot, std::vector<engine::Vec3> way, float seconds);

    // For what they do
    void freeCoroutine(const RoomSlot& slot, bool stopCoroutine);
    void CheckCourtineState(const engine::Ref<RoomSlot>& slot);                  ///< he is done; what next?
    static engine::Wait WaitForSeconds(float time, engine::Ref<RoomSlot> slot);  ///< ends when he leaves

private:
    struct RoutineContainer {
        engine::Ref<RoomSlot> slot;
        const Activity* RoutineType = nullptr;  // none while he is out
        engine::Shared<Character> AssignedMoveable;
        engine::Ref<WorkPlace> lockedPath;
        engine::RoutineHandle handle;
    };

    void CheckChangedSlots();
    void startRandomCoroutineSlot(const engine::Ref<RoomSlot>& slot);
    void StartCoroutineByType(const engine::Ref<RoomSlot>& slot, const Activity& pickedCoroutine);
    void InitCoroutines();
    void MakeWay(const RoomSlot& newcomer);
    const Activity* GetAvailableCoroutine(const RoomSlot& slot);
    float AirAround(const WorkPlace& place, const RoomSlot& own) const;
    std::vector<engine::Ref<WorkPlace>> FreePlaces(const Activity& activity, const RoomSlot& own) const;
    std::vector<engine::Ref<WorkPlace>> FindPlaces() const;
    std::vector<engine::Ref<WorkPlace>> TourFrom(const RoomSlot& slot) const;
    std::vector<RoutineContainer>::iterator EntryOf(const RoomSlot& slot);

    std::vector<RoutineContainer> routineTable;        // one for each who is busy
    std::vector<const Activity*> availableCoroutines;  // once for each who may do it at the same time
    std::vector<engine::Ref<WorkPlace>> availablePositions;
    int InitSlotSize = -1;

    std::vector<engine::Ref<WorkPlace>> m_places;
    BOOST_DESCRIBE_CLASS(RoomRoutine, (engine::Component), (), (), (m_places))
};

}  // namespace tundrel
