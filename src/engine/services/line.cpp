#include "engine/services/line.h"

#include <deque>

#include "engine/base/clock.h"
#include "engine/base/log.h"
#include "engine/scene/world.h"

namespace engine {

namespace {
const Line::Way NoConnection{Answer<bool>::Failed("no connection")};
}

struct Line::State : std::enable_shared_from_this<State> {
    struct Letter {
        double due;
        Way way;
        std::function<void(const Way&)> reply;
    };
    std::deque<Letter> letters;
    double delay = 0;
    int asked = 0;
    int troubled = 0;  // so many of the next questions
    Way trouble;
    bool isCutOff = false;
    bool isWatched = false;

    /// Once a frame while something is on its way.
    void Watch() {
        if (letters.empty() || std::exchange(isWatched, true)) return;
        world::Post([self = weak_from_this()] {
            if (auto state = self.lock()) state->Deliver();
        });
    }

    void Deliver() {
        isWatched = false;
        const auto waiting = letters.size();  // what is asked by an answer waits for the next frame
        for (std::size_t i = 0; i < waiting && !letters.empty() && letters.front().due <= clock::SinceStart(); ++i) {
            Letter letter = std::move(letters.front());
            letters.pop_front();
            Guarded("a service", [&] { letter.reply(letter.way); });
        }
        Watch();
    }
};

Line::Line() : m_state(std::make_shared<State>()) {}

void Line::SetDelay(double seconds) { m_state->delay = seconds; }

void Line::FailNext(int questions) {
    m_state->troubled = questions;
    m_state->trouble = {Way::Failed("the service refused")};
}

void Line::CancelNext(int questions) {
    m_state->troubled = questions;
    m_state->trouble = {Way::Cancelled()};
}

void Line::LoseNext(int answers) {
    m_state->troubled = answers;
    m_state->trouble = {Way::Done(true), true};
}

void Line::CutOff(bool on) {
    m_state->isCutOff = on;
    if (!on) return;
    for (auto& letter : m_state->letters) letter.way = NoConnection;
}

int Line::Asked() const { return m_state->asked; }

void Line::Send(std::function<void(const Way&)> reply) {
    ++m_state->asked;
    Way way = m_state->isCutOff ? NoConnection : Way{Way::Done(true)};
    if (m_state->troubled > 0) {
        --m_state->troubled;
        way = m_state->trouble;
    }
    m_state->letters.push_back({clock::SinceStart() + m_state->delay, std::move(way), std::move(reply)});
    m_state->Watch();
}

}  // namespace engine
