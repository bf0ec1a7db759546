#pragma once

#include <algorithm>
#include <deque>
#include <functional>
#include <memory>
#include <optional>
#include <stdexcept>
#include <utility>

#include "engine/base/log.h"
#include "engine/scene/component.h"
#include "engine/scene/routine.h"
#include "engine/scene/world.h"

namespace engine {

/// Something that was asked for and is answered exactly once, on the main thread, in a later frame. Copies mean the
/// same one. A routine waits for it, `auto bundle = co_await bundles::Open("kit");`, others leave a call behind:
/// `Services::Get().web->Get(address).Then(*this, [this](auto& page) { Show(page); });`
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

    /// Runs the call with the answer; if that is there already, in the next frame. Ends with its owner.
    const Request& Then(const Component& owner, std::function<void(const Answer&)> call,
                        std::source_location place = std::source_location::current()) const {
        return Add({std::move(call), place, Ref(&owner)});
    }
    const Request& Then(std::function<void(const Answer&)> call,
                        std::source_location place = std::source_location::current()) const {
        return Add({std::move(call), place, std::nullopt});
    }
    /// Nobody wants this answer any more, perhaps because of a newer question: no call of Then is made.
    void Forget() const {
        if (m_state) m_state->calls.clear();
    }

    /// For whoever answers. Only the first answer counts.
    void Report(float progress) const { m_state->progress = std::clamp(progress, m_state->progress, 1.0f); }
    void Deliver(Answer answer) const {
        if (IsDone()) return;
        m_state->answer = std::move(answer);
        const auto state = m_state;  // a call may let go of this request
        for (auto left = state->calls.size(); left > 0; --left) state->TellNext();
    }
    /// Whoever wanted the answer is gone: the routine has ended, or the owner was destroyed. What they gave along with
    /// the question may refer to them and must not be called any more.
    bool IsAbandoned() const {
        if (!m_state || !m_state->routines.expired()) return false;
        const auto isHere = [](const Listener& listener) { return !listener.owner || *listener.owner; };
        return (m_state->wasAwaited || !m_state->calls.empty()) && std::ranges::none_of(m_state->calls, isHere);
    }

    auto operator co_await() const {
        struct Waiting : Wait {
            Request request;
            std::shared_ptr<const void> routine;  // lives in its frame
            Answer await_resume() const { return request.Get(); }
        };
        return Waiting{{[request = *this] { return request.IsDone(); }}, *this, m_state ? m_state->Await() : nullptr};
    }

private:
    struct Listener {
        std::function<void(const Answer&)> call;
        std::source_location place;
        std::optional<Ref<const Component>> owner;
    };
    struct State {
        std::optional<Answer> answer;
        float progress = 0;
        std::deque<Listener> calls;
        std::weak_ptr<const void> routines;  // that wait for it
        bool wasAwaited = false;

        std::shared_ptr<const void> Await() {
            auto one = routines.lock();
            if (!one) routines = one = std::make_shared<char>();
            wasAwaited = true;
            return one;
        }
        void TellNext() {
            if (calls.empty()) return;
            const Listener next = std::move(calls.front());
            calls.pop_front();
            if (next.owner && !*next.owner) return;
            Guarded("an answer", [&] { next.call(*answer); }, next.place);
        }
    };
    const Request& Add(Listener listener) const {
        if (!m_state) return *this;
        m_state->calls.push_back(std::move(listener));
        if (IsDone()) world::Post([state = m_state] { state->TellNext(); });
        return *this;
    }
    std::shared_ptr<State> m_state;
};

}  // namespace engine
