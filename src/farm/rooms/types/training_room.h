#pragma once

#include "farm/rooms/types/working_room.h"

namespace tundrel {

/// Every alpaca here learns step by step: to trade in the barbershop, to grow wool in the fitness room. How far, the
/// level of the room says.
class TrainingRoom : public WorkingRoom {
public:
    void EnterRoom(const engine::Shared<Character>& character) override;
    void ExitRoom(const engine::Shared<Character>& character) override;
    void UpdateExhaustedState(const engine::Shared<Character>& character) override;
    void ReassignEvents() override;
    void UseSubmitButton(const engine::Shared<Character>& character) override;
    std::vector<IDRef> GetProcesses() const override { return GetProcessesOfGroup(); }

    static int TrainedLevelCap(const Building& building, uint level);
    /// Somebody was on his way there when the farm was left.
    static void EnterRoomOnDestroy(const engine::Shared<Character>& character, ::tundrel::GridId grid, RoomId room);

private:
    BOOST_DESCRIBE_CLASS(TrainingRoom, (WorkingRoom), (), (), ())
};

}  // namespace tundrel
