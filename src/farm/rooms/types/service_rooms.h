#pragma once

#include <vector>

#include "farm/characters/navigation/nav_room_modul.h"
#include "farm/rooms/types/working_room.h"

namespace tundrel {

/// A room that opens something when it is asked to: the storage its shelves, the office the editor.
class UseableRoom : public WorkingRoom, public IUseableRoom {
public:
    std::vector<RoomActionsData> roomActionsData() const override;
    void UseRoomFunction(int function) override;

private:
    BOOST_DESCRIBE_CLASS(UseableRoom, (WorkingRoom), (), (), ())
};

/// The headquarters. Land and booth grow with it.
class OfficeRoom : public UseableRoom {
public:
    void SetGridAndID(::tundrel::GridId grid, RoomId room, const engine::Shared<Building>& buildingData) override;
    bool HasSubupgrades() const override { return CanBeUpgrade(); }
    void Upgrade(bool InstantUpgrade) override;

private:
    BOOST_DESCRIBE_CLASS(OfficeRoom, (UseableRoom), (), (), ())
};

/// The yard, where everybody comes to the farm and leaves it. During the first steps newcomers stand elsewhere.
/// Whom nobody shows to a room finds one by himself after a while.
class EntranceRoom : public BaseRoom {
public:
    void SetSpawnToInital() { Move(AlpacaSlots, InitialAlpacaSpawnOverride); }
    void SetSpawnToOrigin() { Move(AlpacaSlots, m_alpacaOrigins); }
    void SetHumanSlotToHouse() { Move(workerSlots, InitialHumanSpawnOverride); }
    void ResetHumanSlot() { Move(workerSlots, m_humanOrigins); }

    engine::Ref<PathRoute> PathToDoor;                  // from the middle of the yard out of the gate
    engine::Ref<engine::Object> SpecialEventSlotHuman;  // who wants to work here waits there

private:
    using Spots = std::vector<engine::Ref<engine::Object>>;  // one for each slot
    void Created() override;
    static void Move(const std::vector<engine::Ref<RoomSlot>>& slots, const Spots& spots);
    static void Move(const std::vector<engine::Ref<RoomSlot>>& slots, const std::vector<engine::Vec3>& places);
    Spots InitialAlpacaSpawnOverride, InitialHumanSpawnOverride;
    std::vector<engine::Vec3> m_alpacaOrigins, m_humanOrigins;

    BOOST_DESCRIBE_CLASS(EntranceRoom, (BaseRoom), (PathToDoor, SpecialEventSlotHuman), (),
                         (InitialAlpacaSpawnOverride, InitialHumanSpawnOverride))
};

/// A piece of grass. Who grazes there stands somewhere else each time the game begins.
class FieldRoom : public BaseRoom {
public:
    void SetGridAndID(::tundrel::GridId grid, RoomId room, const engine::Shared<Building>& buildingData) override;

    std::vector<engine::Vec3> GetAlpacaSlotTransforms() const;  ///< free points of the whole meadow
    std::vector<engine::Vec3> GetAlpacaSlotSpecifiTransforms() const;
    int GetCombinedSlotIndex(engine::Vec3 point) const;  ///< which piece of the meadow is nearest

private:
    std::vector<engine::Ref<engine::Object>> RandomRoomPoints;
    engine::Ref<engine::Object> m_chosen;

    BOOST_DESCRIBE_CLASS(FieldRoom, (BaseRoom), (), (), (RandomRoomPoints))
};

}  // namespace tundrel
