#include "engine/services/line.h"

#include <deque>

#include "engine/base/clock.h"
#include "engine/base/log.h"
#include "engine/scene/world.h"

namespace engine {

struct Line::State : std::enable_shared_from_this<State> {
    struct Letter {
        double due;
        const char* fault;
        std::function<void(const char*)> reply;
    };
    std::deque<Letter> letters;
    double delay = 0;
    int failing = 0;
    bool isCutOff = false;

    /// Once a frame while something is on its way.
    void Watch() {
        world::Post([self = weak_from_this()] {
            if (auto state = self.lock()) state->Deliver();
        });
    }

    void Deliver() {
        const auto waiting = letters.size();  // what is asked by an answer waits for the next frame
        for (std::size_t i = 0; i < waiting && !letters.empty() && letters.front().due <= clock::UnscaledNow(); ++i) {
            Letter letter = std::move(letters.front());
            letters.pop_front();
            Guarded("a service", [&] { letter.reply(isCutOff ? "no connection" : letter.fault); });
        }
        if (!letters.empty()) Watch();
    }
};

Line::Line() : m_state(std::make_shared<State>()) {}

void Line::SetDelay(double seconds) { m_state->delay = seconds; }
void Line::FailNext(int questions) { m_state->failing = questions; }
void Line::CutOff(bool on) { m_state->isCutOff = on; }

void Line::Send(std::function<void(const char*)> reply) {
    const char* fault = m_state->failing > 0 ? "the service refused" : nullptr;
    if (fault) --m_state->failing;
    m_state->letters.push_back({clock::UnscaledNow() + m_state->delay, fault, std::move(reply)});
    if (m_state->letters.size() == 1) m_state->Watch();
}

}  // namespace engine
