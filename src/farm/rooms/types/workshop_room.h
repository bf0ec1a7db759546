#pragma once

#include "farm/rooms/types/working_room.h"

namespace tundrel {

/// A room where things are made by recipes. Which panel shows them, its type says.
class WorkshopRoom : public WorkingRoom {
public:
    const RoomActionsData* GetProduceData() const override;
    void StartProduce() override;
    bool CanRoomProduce() const override { return IsBuilt(); }

private:
    BOOST_DESCRIBE_CLASS(WorkshopRoom, (WorkingRoom), (), (), ())
};

/// Makes what helps at the booth. The set of them that one takes along grows with it.
class ResearchRoom : public WorkshopRoom {
public:
    std::vector<IDRef> GetProcesses() const override;
    void Upgrade(bool InstantUpgrade) override;

private:
    BOOST_DESCRIBE_CLASS(ResearchRoom, (WorkshopRoom), (), (), ())
};

}  // namespace tundrel
