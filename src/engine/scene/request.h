#pragma once

#include <algorithm>
#include <functional>
#include <memory>
#include <optional>
#include <stdexcept>
#include <utility>
#include <vector>

#include "engine/base/log.h"
#include "engine/scene/routine.h"
#include "engine/scene/world.h"

namespace engine {

/// Something that was asked for and is answered exactly once, on the main thread, in a later frame. Copies mean the
/// same one. A routine waits for it: `auto bundle = co_await bundles::Open("kit");`
template <class Answer>
class Request {
public:
    /// An empty one: nothing was asked for, nothing will come.
    Request() = default;
    static Request Make() {
        Request request;
        request.m_state = std::make_shared<State>();
        return request;
    }
    explicit operator bool() const { return m_state != nullptr; }

    bool IsDone() const { return m_state && m_state->answer; }
    /// 0 to 1; -1 when nothing was asked for.
    float Progress() const { return !m_state ? -1 : IsDone() ? 1 : m_state->progress; }
    /// Throws before it is there.
    const Answer& Get() const {
        if (!IsDone()) throw std::logic_error("an answer was read before it came");
        return *m_state->answer;
    }

    /// Runs the call with the answer; if it is there already, in the next frame.
    const Request& Then(std::function<void(const Answer&)> call,
                        std::source_location place = std::source_location::current()) const {
        if (!m_state) return *this;
        if (!IsDone())
            m_state->calls.push_back({std::move(call), place});
        else
            world::Post([state = m_state, call = std::move(call)] { call(*state->answer); }, place);
        return *this;
    }
    /// Nobody wants the answer any more: no call of Then is made.
    void Forget() const {
        if (m_state) m_state->calls.clear();
    }

    /// For whoever answers. Only the first answer counts.
    void Report(float progress) const { m_state->progress = std::clamp(progress, m_state->progress, 1.0f); }
    void Deliver(Answer answer) const {
        if (IsDone()) return;
        m_state->answer = std::move(answer);
        const auto state = m_state;  // a call may let go of this request
        for (auto& [call, place] : std::exchange(state->calls, {}))
            Guarded("an answer", [&] { call(*state->answer); }, place);
    }

    auto operator co_await() const {
        struct Waiting : Wait {
            Request request;
            Answer await_resume() const { return request.Get(); }
        };
        return Waiting{{[request = *this] { return request.IsDone(); }}, *this};
    }

private:
    struct Listener {
        std::function<void(const Answer&)> call;
        std::source_location place;
    };
    struct State {
        std::optional<Answer> answer;
        float progress = 0;
        std::vector<Listener> calls;
    };
    std::shared_ptr<State> m_state;
};

}  // namespace engine
