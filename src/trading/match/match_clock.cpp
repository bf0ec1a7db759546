#include "trading/match/match_clock.h"

#include <iterator>
#include <utility>

namespace tundrel {

void MatchClock::Later(float seconds, std::function<void()> call) {
    m_timers.push_back({m_now + double(seconds), std::move(call)});
}

void MatchClock::Each(std::function<bool()> step) { m_steps.push_back(std::move(step)); }

void MatchClock::CallWhatIsDue() {
    for (auto timer = m_timers.begin(); timer != m_timers.end();) {
        if (timer->due > m_now) {
            ++timer;
            continue;
        }
        const auto call = std::move(timer->call);
        timer = m_timers.erase(timer);
        call();
    }
    for (auto step = m_steps.begin(); step != m_steps.end();) step = (*step)() ? std::next(step) : m_steps.erase(step);
}

}  // namespace tundrel
