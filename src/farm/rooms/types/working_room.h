#pragma once

#include <vector>

#include "farm/base_room.h"
#include "farm/characters/routines/room_routine.h"
#include "farm/rooms/selection_behaviour.h"

namespace tundrel {

/// A room with levels and jobs, as nearly all are.
class WorkingRoom : public BaseRoom, public IProduce, public IUpgradeable {
public:
    bool CanBeUpgrade() const override;
    bool HasReachedMaxLevel() const;
    virtual bool HasSubupgrades() const;
    void Upgrade(bool InstantUpgrade) override;

    const RoomActionsData* GetProduceData() const override { return nullptr; }
    void InstantFinished(const IDRef& job) override;
    std::vector<IDRef> GetProcesses() const override;
    void StartProduce() override {}
    bool CanRoomProduce() const override { return false; }

protected:
    bool IsBuilt() const;
    static bool IsFree(const Alpaca& alpaca);        ///< neither tired nor still on its way
    std::vector<IDRef> GetProcessesOfGroup() const;  ///< all of them at the controller, while nothing is upgraded

    BOOST_DESCRIBE_CLASS(WorkingRoom, (BaseRoom), (), (), ())
};

}  // namespace tundrel
