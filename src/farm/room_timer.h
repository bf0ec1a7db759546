#pragma once

#include <string>
#include <vector>

#include "economy/jobs/job_table.h"
#include "engine/base/shared.h"
#include "engine/scene/component.h"

namespace tundrel {

class Character;

/// The clock that hangs over a room or a character while something takes its time there.
class RoomTimer : public engine::Component {
public:
    virtual void SetTimer(const std::string& text, float share) = 0;
    virtual void StartBuilderSequence() = 0;  ///< the builders come
};

/// Hangs up the clocks and takes them down again. Without a farm there is none.
class TimerDrawer : public engine::Component {
public:
    static engine::Ref<TimerDrawer> Instance;

    engine::Ref<RoomTimer> GetDrawerByIDRef(const IDRef& key) const;  ///< of a room's jobs
    void UpdateTimer();
    void RemoveRoomTimer(GridId grid, RoomId room);
    void ResetTimer();
    void EnableTimer() { Show(true); }
    void DisableTimer() { Show(false); }

    struct RoomTimerCombi {
        GridId GridID;
        RoomId RoomID;
        engine::Ref<RoomTimer> SpawnedTimer;
        int TimeTillReadyInSec = 0, MaxTime = 0;
    };
    std::vector<RoomTimerCombi> RoomtimerCombis;

private:
    void Created() override { Instance = this; }
    void Show(bool on);

    struct DynamicTimerCombi {
        engine::Shared<Character> ReferenceObject;
        engine::Ref<RoomTimer> SpawnedTimer;
        int TimeTillReadyInSec = 0, MaxTime = 0;
    };
    std::vector<DynamicTimerCombi> timerCombis;
};

}  // namespace tundrel
