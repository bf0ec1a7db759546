#pragma once

#include <string>
#include <vector>

#include "engine/base/shared.h"
#include "engine/render/sprite_renderer.h"
#include "engine/scene/object.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"
#include "farm/jobs/job_table.h"

namespace tundrel {

class Character;
class FollowObject;

/// The clock that hangs over a room or a character while something takes its time there. Panels have them, too.
class RoomTimer : public engine::Component {
public:
    virtual void SetTimer(const std::string& text, float share);
    virtual void StartBuilderSequence();  ///< the builders come

private:
    void Created() override;
    void Frame() override;

    engine::Ref<engine::WorldText> TimerText;
    engine::Ref<engine::SpriteRenderer> BarSprite;
    engine::Ref<engine::Text> UITimerText;
    engine::Ref<engine::Image> fillImg;

    BOOST_DESCRIBE_CLASS(RoomTimer, (engine::Component), (), (), (TimerText, BarSprite, UITimerText, fillImg))
};

/// Hangs up the clocks and takes them down again. Without a farm there is none.
class TimerDrawer : public engine::Component {
public:
    static inline engine::Ref<TimerDrawer> Instance;

    engine::Ref<RoomTimer> GetDrawerByIDRef(const IDRef& key) const;  ///< of a room's jobs
    void UpdateTimer();
    void RemoveRoomTimer(GridId grid, RoomId room);
    void ResetTimer();
    void EnableTimer() { SetShown(true); }
    void DisableTimer() { SetShown(false); }
    void HideBehindPaper(bool on);  ///< besides: those who stay away come back only when both allow it

    struct RoomTimerCombi {
        GridId GridID;
        RoomId RoomID;
        engine::Ref<RoomTimer> SpawnedTimer;
        int TimeTillReadyInSec = 0, MaxTime = 0;
    };
    std::vector<RoomTimerCombi> RoomtimerCombis;

private:
    void Created() override { Instance = this; }
    void Frame() override { UpdateTimer(); }
    bool FollowRoom(const IDRef& key, const Jobs& jobs);
    void FollowCreature(const IDRef& key, const Jobs& jobs);
    FollowObject& HangUp();
    void SetShown(bool on);
    void ShowNextOnes();

    struct DynamicTimerCombi {
        engine::Shared<Character> ReferenceObject;
        engine::Ref<RoomTimer> SpawnedTimer;
        int TimeTillReadyInSec = 0, MaxTime = 0;
    };
    std::vector<DynamicTimerCombi> timerCombis;
    bool m_isShown = true, m_isBehindPaper = false;
};

}  // namespace tundrel
