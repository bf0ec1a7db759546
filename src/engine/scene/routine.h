#pragma once

#include <coroutine>
#include <exception>
#include <functional>
#include <memory>
#include <utility>

#include "engine/scene/ref.h"

namespace engine {

class Component;
struct Wait;
struct RoutineState;  // the scheduler's entry of one routine

/// Refers to a routine that was started, or will be. Copies mean the same one; an empty one means none.
class RoutineHandle {
public:
    RoutineHandle() = default;
    bool IsRunning() const;
    /// Ended before its last line: its owner was hidden or destroyed, somebody stopped it, or it threw.
    bool WasCancelled() const;
    explicit operator bool() const { return m_state != nullptr; }
    bool operator==(const RoutineHandle&) const = default;

private:
    friend class Routine;
    friend struct Scheduler;
    friend Wait Ended(const RoutineHandle& other);
    explicit RoutineHandle(std::shared_ptr<RoutineState> state) : m_state(std::move(state)) {}
    std::shared_ptr<RoutineState> m_state;
};

/// Staged work that waits in between: `co_await NextFrame();`, `co_await Seconds(2);`, `co_await OtherRoutine();`.
/// Nothing runs until Component::Start or a co_await inside another routine.
///
/// It outlives the call that made it, so it takes its parameters by value, and never is a lambda with captures. After
/// each wait the world has moved on: what may have gone meanwhile is held by a Ref and tested again.
class Routine {
public:
    struct promise_type;
    using Coroutine = std::coroutine_handle<promise_type>;

    Routine(Routine&& other) noexcept : m_coroutine(std::exchange(other.m_coroutine, {})) {}
    Routine& operator=(Routine&& other) noexcept {
        std::swap(m_coroutine, other.m_coroutine);
        return *this;
    }
    ~Routine() {
        if (m_coroutine) m_coroutine.destroy();
    }

    /// Valid before the start, so that another can start what this one made.
    RoutineHandle Handle() const;

private:
    friend struct Scheduler;
    friend struct AwaitRoutine;
    explicit Routine(Coroutine coroutine) : m_coroutine(coroutine) {}
    Coroutine m_coroutine;
};

/// Asked once a frame, from the next one on, whether the waiting routine goes on.
struct Wait {
    std::function<bool()> isOver;
    enum class Step { Frame, Fixed } step = Step::Frame;
    bool followsRoutine = false;  ///< asked again when routines have ended, so that it goes on in the same frame

    bool await_ready() const noexcept { return false; }
    void await_suspend(Routine::Coroutine routine);
    void await_resume() const noexcept {}
};

/// The waits of the game. `co_await` takes any Wait: an asset or an answer that loads gives one of its own.
Wait NextFrame();
Wait Seconds(double gameSeconds);  ///< ends at the first frame at or past it; 0 is the next frame
Wait RealSeconds(double seconds);  ///< goes on at time scale 0
Wait NextFixedStep();
Wait Until(std::function<bool()> condition);
Wait Ended(const RoutineHandle& other);  ///< in whichever way, see WasCancelled; waits for its start, too

/// Runs a routine inside the waiting one; its end resumes the outer one in the same frame.
struct AwaitRoutine {
    Routine inner;
    bool await_ready() const noexcept { return false; }
    std::coroutine_handle<> await_suspend(Routine::Coroutine outer);
    void await_resume() const;  // passes on what the inner one threw
};

struct Routine::promise_type {
    std::shared_ptr<RoutineState> state;  // what handles of this routine refer to
    Coroutine outer;                      // who waits for this nested one
    std::exception_ptr error;

    promise_type();
    ~promise_type();
    Routine get_return_object() { return Routine(Coroutine::from_promise(*this)); }
    std::suspend_always initial_suspend() noexcept { return {}; }
    struct Final {
        bool await_ready() const noexcept { return false; }
        std::coroutine_handle<> await_suspend(Coroutine finished) noexcept;
        void await_resume() const noexcept {}
    };
    Final final_suspend() noexcept { return {}; }
    void return_void() {}
    void unhandled_exception() { error = std::current_exception(); }

    AwaitRoutine await_transform(Routine inner) { return {std::move(inner)}; }
    void await_transform(Wait&) = delete;  // a wait counts from its making: make each one where it is awaited
    template <class Awaitable>
    Awaitable&& await_transform(Awaitable&& other) {
        return std::forward<Awaitable>(other);
    }
};

}  // namespace engine
