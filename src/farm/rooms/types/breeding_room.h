#pragma once

#include <utility>

#include "farm/rooms/types/working_room.h"

namespace tundrel {

/// Two alpacas that live here together get a baby. It waits for the player, and its parents wait with the next one.
class BreedingRoom : public WorkingRoom {
public:
    void EnterRoom(const engine::Shared<Character>& character) override;
    void ExitRoom(const engine::Shared<Character>& character) override;
    void ReassignEvents() override;
    void UpdateExhaustedState(const engine::Shared<Character>& character) override;
    bool CheckForSubmit() override;  ///< there is room for one more on the farm
    void RoomFunktionReady(::tundrel::GridId grid, RoomId room, uint data) override;

    const RoomActionsData* GetProduceData() const override;
    bool CanRoomProduce() const override { return CheckBreeding(GridID, RoomID); }
    void StartProduce() override;

    static bool CheckBreeding(::tundrel::GridId grid, RoomId room);       ///< two may begin now
    static bool CanBreedingProcess(::tundrel::GridId grid, RoomId room);  ///< two rested parents and no child yet
    static std::pair<uint, uint> GetParentIDs(::tundrel::GridId grid, RoomId room);  ///< 0 where one is missing
    /// Rolled anew at every call.
    static uint GetCalculatedBabyLevel(::tundrel::GridId grid, RoomId room, uint breedingRoomLVL);
    /// Somebody was on his way there when the farm was left.
    static void EnterRoomOnDestroy(const engine::Shared<Character>& character, ::tundrel::GridId grid, RoomId room,
                                   const engine::Shared<Building>& building);

    bool NextBreedInstant = false;  // the next baby is grown up at once
    bool HasBaby() const { return bool(Baby()); }
    void BreedByRoom();  ///< the baby is there
    engine::Shared<Alpaca> Breed(const Alpaca& a, const Alpaca& b, uint itemLevel) const;

private:
    engine::Shared<Alpaca> Baby() const;
    static void Begin(::tundrel::GridId grid, RoomId room, const engine::Shared<Building>& building);

    BOOST_DESCRIBE_CLASS(BreedingRoom, (WorkingRoom), (), (), ())
};

}  // namespace tundrel
