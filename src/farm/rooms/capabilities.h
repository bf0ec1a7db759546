#pragma once

#include <string>
#include <vector>

#include "engine/scene/ref.h"
#include "farm/jobs/job_table.h"

/// What some rooms can do. Ask their object: `room.Get<IProduce>()`.
namespace tundrel {

class BaseRoom;

struct RoomInfo {
    engine::Ref<BaseRoom> baseRoom;
    std::string RoomInfoTitle;
};

/// A button of the room's action bar.
struct RoomActionsData {
    std::string ActionName, ActionIcon;
    bool isOpen = true;  ///< later: a tap tells which office it needs
};

struct IDetails {
    virtual ~IDetails() = default;
    virtual RoomInfo GetDetails() const = 0;
};

/// Makes a resource without end.
struct IGenerateable {
    virtual ~IGenerateable() = default;
    virtual std::string GetGeneratedType() const = 0;
    virtual bool ReachedMinPopup() const = 0;  ///< there is enough to collect
    virtual void StartGenerating() = 0;
    virtual void AddResources(bool wasPicked) = 0;  ///< to the purse
    virtual int GetGeneratedResource() const = 0;
    virtual void ResetSingleResourceCap(BaseRoom& room) = 0;
    virtual float GetCurrentPer30Sec() const = 0;
    virtual float GetDynamicMultiplier() const = 0;
};

/// Has jobs.
struct IProduce {
    virtual ~IProduce() = default;
    virtual const RoomActionsData* GetProduceData() const = 0;  ///< none: no button
    virtual void InstantFinished(const IDRef& job) = 0;         ///< for diamonds
    virtual std::vector<IDRef> GetProcesses() const = 0;
    virtual void StartProduce() = 0;
    virtual bool CanRoomProduce() const = 0;
};

struct IUpgradeable {
    virtual ~IUpgradeable() = default;
    virtual bool CanBeUpgrade() const = 0;
    virtual void Upgrade(bool InstantUpgrade) = 0;
};

/// Opens something when its button is pressed.
struct IUseableRoom {
    virtual ~IUseableRoom() = default;
    virtual std::vector<RoomActionsData> roomActionsData() const = 0;
    virtual void UseRoomFunction(int function) = 0;
};

}  // namespace tundrel
