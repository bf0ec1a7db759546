#pragma once

#include <functional>
#include <list>

namespace tundrel {

/// Counts game seconds, and calls what is due. It stands still while nobody moves it on.
class MatchClock {
public:
    double Now() const { return m_now; }
    void Later(float seconds, std::function<void()> call);
    void Each(std::function<bool()> step);  ///< at every call, until it answers false
    void MoveOn(float seconds) { m_now += double(seconds); }
    void CallWhatIsDue();
    void Forget() { m_timers.clear(); }  ///< what would be called later

private:
    struct Timer {
        double due;
        std::function<void()> call;
    };
    double m_now = 0;
    std::list<Timer> m_timers;
    std::list<std::function<bool()>> m_steps;
};

}  // namespace tundrel
