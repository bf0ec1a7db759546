#pragma once

#include <string>

#include "engine/scene/component.h"

namespace engine {

/// What all handles of one routine refer to, and the scheduler's entry while it runs.
struct RoutineState {
    enum class Phase { Made, Running, Ended, Cancelled };
    Phase phase = Phase::Made;
    Component* owner = nullptr;
    RoutineState* driver = nullptr;  // the started routine this one runs in: itself, or the outermost that awaits it

    // Only of the driver.
    Routine::Coroutine root;
    Routine::Coroutine current;  // the innermost, which goes on when the wait is over
    Wait wait;
    unsigned since = 0;  // the frame or fixed step in which the wait began
    bool isStepping = false;
    bool hasStoppedPart = false;
};

/// Routines, delayed calls and delayed destruction: all that waits.
struct Scheduler {
    static RoutineHandle Start(Component& owner, Routine routine);
    static void Stop(const RoutineHandle& routine);
    static void StopAll(Component& owner);

    static void After(Component& owner, double seconds, double interval, std::function<void()> call,
                      const std::string& name);
    static void Cancel(Component& owner, const std::string* name);  // no name: all of them
    static bool IsWaiting(const Component& owner, const std::string& name);
    static void DestroyLater(Object& object, double seconds);

    static void RunRoutines(Wait::Step step);
    static void RunDelayedCalls();
    static void Clear();

private:
    static void Step(std::shared_ptr<RoutineState> state);
    static void Finish(RoutineState& state, RoutineState::Phase phase);
    static void RunDue(int id);
};

}  // namespace engine
