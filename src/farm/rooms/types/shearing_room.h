#pragma once

#include "farm/rooms/types/working_room.h"

namespace tundrel {

/// Wool grows on every alpaca here, portion by portion, until its container is full. A tap shears it.
class ShearingRoom : public WorkingRoom {
public:
    static constexpr const char* COLLECTWOOL = "CollectWool";

    void EnterRoom(const engine::Shared<Character>& character) override;
    void ExitRoom(const engine::Shared<Character>& character) override;
    void UpdateExhaustedState(const engine::Shared<Character>& character) override;
    void ReassignEvents() override;
    void UseSubmitButton(const engine::Shared<Character>& character) override;
    engine::Shared<Alpaca> GetSwitchingAlpaca() const override;  ///< who gives least, if all places are taken
    engine::Shared<Alpaca> GetDependentAlpaca(engine::Vec3 specificDragPos,
                                              const engine::Shared<Alpaca>& alpaca) const override;
    std::vector<IDRef> GetProcesses() const override { return GetProcessesOfGroup(); }

    /// Somebody was on his way there when the farm was left.
    static void EnterRoomOnDestroy(const engine::Shared<Character>& character, ::tundrel::GridId grid, RoomId room);

private:
    BOOST_DESCRIBE_CLASS(ShearingRoom, (WorkingRoom), (), (), ())
};

}  // namespace tundrel
