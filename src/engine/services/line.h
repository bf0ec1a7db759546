#pragma once

#include <functional>
#include <memory>
#include <string>

#include "engine/scene/request.h"

namespace engine {

/// What became of a question to a service.
template <class T>
struct Answer {
    enum class State { Done, Failed, Cancelled };
    State state = State::Failed;
    T value{};
    std::string error;

    bool IsDone() const { return state == State::Done; }
    static Answer Done(T value) { return {State::Done, std::move(value), {}}; }
    static Answer Failed(std::string error) { return {State::Failed, {}, std::move(error)}; }
    static Answer Cancelled() { return {State::Cancelled, {}, {}}; }
};

/// The way to a service and back. Answers come in a later frame, in the order of the questions. A test can make it
/// slow, let questions fail or cut it off.
class Line {
public:
    Line();

    void SetDelay(double seconds);  ///< real seconds from question to answer; 0 is the next frame
    void FailNext(int questions = 1);
    void CutOff(bool on);  ///< nothing gets through; what is on its way fails too

    /// `work` is done on the far side when the answer is due.
    template <class T>
    Request<Answer<T>> Ask(std::function<Answer<T>()> work) {
        auto request = Request<Answer<T>>::Make();
        Send([request, work = std::move(work)](const char* fault) {
            request.Deliver(fault ? Answer<T>::Failed(fault) : Guard<T>(work));
        });
        return request;
    }
    /// The same for more than one reply; `fault` says why nothing came through, or is none.
    void Send(std::function<void(const char* fault)> reply);

private:
    template <class T>
    static Answer<T> Guard(const std::function<Answer<T>()>& work) {
        auto answer = Answer<T>::Failed("the service broke down");
        Guarded("a service", [&] { answer = work(); });
        return answer;
    }

    struct State;
    std::shared_ptr<State> m_state;
};

}  // namespace engine
