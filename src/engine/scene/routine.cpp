#include "engine/scene/routine.h"

#include "engine/base/clock.h"
#include "engine/scene/scheduler.h"

namespace engine {

using Phase = RoutineState::Phase;

namespace {
/// Frames of 1/60 s do not add up to whole seconds; a wait must not last a frame longer for that.
constexpr double Tolerance = 1e-6;

/// What stopped a routine or took its owner away ends it at the next co_await, whatever that waits for.
bool MayGoOn(const RoutineState& driver) { return driver.phase == Phase::Running && driver.owner->IsAlive(); }
}  // namespace

bool RoutineHandle::IsRunning() const {
    return m_state && m_state->phase == Phase::Running && m_state->owner->IsAlive();
}

bool RoutineHandle::WasCancelled() const {
    return m_state && !IsRunning() && m_state->phase != Phase::Made && m_state->phase != Phase::Ended;
}

RoutineHandle Routine::Handle() const {
    return m_coroutine ? RoutineHandle(m_coroutine.promise().state) : RoutineHandle();
}

Routine::promise_type::promise_type() : state(std::make_shared<RoutineState>()) {}

Routine::promise_type::~promise_type() {
    if (state->phase != Phase::Ended) state->phase = Phase::Cancelled;
}

std::coroutine_handle<> AwaitRoutine::await_suspend(Routine::Coroutine outer) {
    auto& promise = inner.m_coroutine.promise();
    RoutineState& driver = *outer.promise().state->driver;
    if (!MayGoOn(driver) || outer.promise().state->phase != Phase::Running) return std::noop_coroutine();
    promise.outer = outer;
    promise.state->driver = &driver;
    promise.state->owner = driver.owner;
    promise.state->phase = Phase::Running;
    driver.current = inner.m_coroutine;
    return inner.m_coroutine;
}

void AwaitRoutine::await_resume() const {
    if (auto& error = inner.m_coroutine.promise().error) std::rethrow_exception(error);
}

std::coroutine_handle<> Routine::promise_type::Final::await_suspend(Coroutine finished) noexcept {
    auto& promise = finished.promise();
    if (promise.state->phase == Phase::Running && !promise.error) promise.state->phase = Phase::Ended;
    if (!promise.outer) return std::noop_coroutine();
    RoutineState& driver = *promise.state->driver;
    driver.current = promise.outer;
    if (MayGoOn(driver)) return promise.outer;
    if (promise.error) driver.root.promise().error = promise.error;  // told when the routine is put away
    return std::noop_coroutine();
}

Wait NextFrame() {
    return {[] { return true; }};
}

Wait Seconds(double gameSeconds) {
    return {[end = clock::Now() + gameSeconds - Tolerance] { return clock::Now() >= end; }};
}

Wait RealSeconds(double seconds) {
    return {[end = clock::UnscaledNow() + seconds - Tolerance] { return clock::UnscaledNow() >= end; }};
}

Wait NextFixedStep() {
    return {[] { return true; }, Wait::Step::Fixed};
}

Wait Until(std::function<bool()> condition) { return {std::move(condition)}; }

Wait Ended(const RoutineHandle& other) {
    const auto isOver = [state = other.m_state] {
        return !state || (state->phase != Phase::Made && !RoutineHandle(state).IsRunning());
    };
    return {isOver, Wait::Step::Frame, !isOver()};
}

}  // namespace engine
