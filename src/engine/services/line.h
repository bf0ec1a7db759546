#pragma once

#include <functional>
#include <memory>
#include <string>

#include "engine/scene/request.h"

namespace engine {

enum class Outcome { Done, Failed, Cancelled };

/// What became of a question to a service.
template <class T>
struct Answer {
    using State = Outcome;
    State state = State::Failed;
    T value{};
    std::string error;

    bool IsDone() const { return state == State::Done; }
    static Answer Done(T value) { return {State::Done, std::move(value), {}}; }
    static Answer Failed(std::string error) { return {State::Failed, {}, std::move(error)}; }
    static Answer Cancelled() { return {State::Cancelled, {}, {}}; }
};

/// The connection to a service. Answers come in a later frame, in the order of the questions. A test can make it
/// slow, let questions fail, lose answers or cut it off. What is on its way when the line ends is never answered.
class Line {
public:
    Line();

    void SetDelay(double seconds);  ///< from question to answer, also while the player is away; 0 is the next frame
    void FailNext(int questions = 1);
    void CancelNext(int questions = 1);  ///< as if the player had thought better of it
    void LoseNext(int answers = 1);      ///< what was asked is done, but the player hears of a failure
    void CutOff(bool on);                ///< nothing gets through; what is on its way fails too

    int Asked() const;  ///< so many questions until now

    /// `work` is done on the far side when the answer is due.
    template <class T>
    Request<Answer<T>> Ask(std::function<Answer<T>()> work, Request<Answer<T>> request = Request<Answer<T>>::Make()) {
        Send([request, work = std::move(work)](const Way& way) {
            auto answer = way.IsDone() ? Guard<T>(work) : Answer<T>{way.state, {}, way.error};
            request.Deliver(way.isAnswerLost ? Answer<T>::Failed("the connection broke") : std::move(answer));
        });
        return request;
    }
    /// The same for who answers otherwise; `way` tells whether the question got through.
    struct Way : Answer<bool> {
        bool isAnswerLost = false;  ///< do what was asked, and then fail
    };
    void Send(std::function<void(const Way& way)> reply);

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
