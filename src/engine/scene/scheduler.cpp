#include "engine/scene/scheduler.h"

#include <algorithm>

#include "engine/base/clock.h"
#include "engine/base/log.h"
#include "engine/base/meanwhile.h"
#include "engine/scene/lifecycle.h"
#include "engine/scene/world.h"

namespace engine {

using Phase = RoutineState::Phase;

namespace {

struct DelayedCall {
    int id;
    Component* owner;  // none: the engine's own
    double due;
    double interval;  // below 0: once
    std::function<void()> call;
    std::string name;
    unsigned pass;  // what is added while calls run waits for the next frame
};

struct Due {
    double time;
    int id;
    auto operator<=>(const Due&) const = default;
};

std::vector<std::shared_ptr<RoutineState>> s_routines;
bool s_hasEnded = false;
unsigned s_fixedSteps = 0;

std::vector<DelayedCall> s_delayed;
std::vector<Due> s_due;
unsigned s_pass = 0;
int s_lastId = 0;

constexpr double Tolerance = 1e-6;

unsigned Count(Wait::Step step) { return step == Wait::Step::Fixed ? s_fixedSteps : unsigned(clock::Frame()); }

/// Whoever awaited a part that was stopped goes on in its place.
bool DropStoppedParts(RoutineState& state) {
    if (!state.hasStoppedPart) return false;
    state.hasStoppedPart = false;
    Routine::Coroutine next;
    for (auto at = state.current; at != state.root; at = at.promise().outer)
        if (at.promise().state->phase == Phase::Cancelled) next = at.promise().outer;
    if (next) state.current = next;
    return bool(next);
}

}  // namespace

void Wait::await_suspend(Routine::Coroutine routine) {
    RoutineState& driver = *routine.promise().state->driver;
    driver.since = Count(step);
    driver.wait = std::move(*this);
}

RoutineHandle Scheduler::Start(Component& owner, Routine routine) {
    RoutineHandle handle = routine.Handle();
    if (!handle) return handle;
    if (!owner.IsAlive() || !owner.object().IsActive()) {
        // Whoever ends his work while the scene goes can't know who is still there.
        if (!world::IsTearingDown()) log::Error(Describe(owner) + " can't start a routine while hidden");
        return handle;
    }
    RoutineState& state = *handle.m_state;
    state.root = state.current = std::exchange(routine.m_coroutine, {});
    state.owner = &owner;
    state.driver = &state;
    state.phase = Phase::Running;
    ++owner.m_routines;
    s_routines.push_back(handle.m_state);
    Step(handle.m_state);
    return handle;
}

void Scheduler::Step(std::shared_ptr<RoutineState> state) {
    state->isStepping = true;
    state->wait = {};  // lets go of what it waited for, such as an answer
    state->current.resume();
    state->isStepping = false;
    if (state->phase != Phase::Running)
        Finish(*state, state->phase);  // through, or stopped by its own step
    else if (state->root.done())
        Finish(*state, Phase::Cancelled);  // it threw
}

void Scheduler::Finish(RoutineState& state, Phase phase) {
    state.phase = phase;
    s_hasEnded = true;
    if (state.isStepping || !state.root) return;
    --state.owner->m_routines;
    auto frame = std::exchange(state.root, {});
    state.wait = {};
    if (frame.promise().error) {
        try {
            std::rethrow_exception(frame.promise().error);
        } catch (...) {
            LogThrown("a routine of " + Describe(*state.owner));
        }
    }
    frame.destroy();
}

void Scheduler::Stop(const RoutineHandle& routine) {
    RoutineState* state = routine.m_state.get();
    if (!state || state->phase != Phase::Running) return;
    if (state->driver == state) return Finish(*state, Phase::Cancelled);
    state->phase = Phase::Cancelled;
    state->driver->hasStoppedPart = true;
    s_hasEnded = true;
}

void Scheduler::StopAll(Component& owner) {
    // What ends may begin something new, which goes on.
    for (std::size_t i = 0, count = s_routines.size(); i < count && owner.m_routines > 0; ++i) {
        auto state = s_routines[i];
        if (state->root && state->owner == &owner) Finish(*state, Phase::Cancelled);
    }
}

void Scheduler::RunRoutines(Wait::Step step) {
    if (step == Wait::Step::Fixed) ++s_fixedSteps;
    unsigned now = Count(step);

    auto ask = [&](std::size_t index, bool again) {
        RoutineState& state = *s_routines[index];
        if (state.phase != Phase::Running || state.isStepping || !state.owner->IsAlive()) return;
        bool isOver = DropStoppedParts(state);
        if (!isOver) {
            if (state.wait.step != step || (again ? !state.wait.followsRoutine : state.since == now)) return;
            try {
                // The question may end its own routine, but not before it is answered.
                Meanwhile asking(state.isStepping);
                isOver = state.wait.isOver();
            } catch (...) {
                LogThrown("the wait of a routine of " + Describe(*state.owner));
                state.phase = Phase::Cancelled;
            }
        }
        if (state.phase != Phase::Running) return Finish(state, state.phase);
        if (isOver && state.owner->IsAlive()) Step(s_routines[index]);
    };

    for (std::size_t i = 0, count = s_routines.size(); i < count; ++i) ask(i, false);
    while (std::exchange(s_hasEnded, false))
        for (std::size_t i = 0, count = s_routines.size(); i < count; ++i) ask(i, true);
    std::erase_if(s_routines, [](auto& state) { return !state->root; });
}

void Scheduler::After(Component& owner, double seconds, double interval, std::function<void()> call,
                      const std::string& name) {
    ++owner.m_delayedCalls;
    s_delayed.push_back(
        {++s_lastId, &owner, clock::Now() + seconds - Tolerance, interval, std::move(call), name, s_pass});
}

void Scheduler::DestroyLater(Object& object, double seconds) {
    auto call = [target = Ref<Object>(&object)] {
        if (target) target->Destroy();
    };
    s_delayed.push_back({++s_lastId, nullptr, clock::Now() + seconds - Tolerance, -1, call, {}, s_pass});
}

void Scheduler::Cancel(Component& owner, const std::string* name) {
    if (owner.m_delayedCalls == 0) return;
    owner.m_delayedCalls -= int(
        std::erase_if(s_delayed, [&](auto& call) { return call.owner == &owner && (!name || call.name == *name); }));
}

bool Scheduler::IsWaiting(const Component& owner, const std::string& name) {
    return owner.m_delayedCalls > 0 &&
           std::ranges::any_of(s_delayed, [&](auto& call) { return call.owner == &owner && call.name == name; });
}

void Scheduler::RunDelayedCalls() {
    ++s_pass;
    s_due.clear();
    for (auto& call : s_delayed)
        if (call.due <= clock::Now() && call.pass != s_pass) s_due.push_back({call.due, call.id});
    std::ranges::sort(s_due, std::less());
    for (std::size_t i = 0; i < s_due.size(); ++i) RunDue(s_due[i].id);
}

void Scheduler::RunDue(int id) {
    auto entry = std::ranges::find(s_delayed, id, &DelayedCall::id);
    if (entry == s_delayed.end()) return;
    Component* owner = entry->owner;
    if (owner && !owner->IsAlive()) return;

    auto call = std::move(entry->call);
    bool repeats = entry->interval >= 0;
    if (repeats) {
        entry->due += entry->interval;
    } else {
        s_delayed.erase(entry);
        if (owner) --owner->m_delayedCalls;
    }
    try {
        call();
    } catch (...) {
        LogThrown("a delayed call of " + (owner ? Describe(*owner) : "the scene"));
    }
    if (!repeats) return;
    entry = std::ranges::find(s_delayed, id, &DelayedCall::id);
    if (entry != s_delayed.end()) entry->call = std::move(call);
}

void Scheduler::Clear() {
    while (!s_routines.empty()) {
        auto state = std::move(s_routines.back());
        s_routines.pop_back();
        if (state->root) Finish(*state, Phase::Cancelled);
    }
    s_delayed.clear();
    s_hasEnded = false;
}

}  // namespace engine
