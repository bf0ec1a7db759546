/*
 * Keeps one State that the getters read and BeginFrame moves on. Game time adds up the frame
 * lengths times the scale, played time the bare lengths. The date and the time since the start are
 * read from the device or, once Drive was called, advanced by the same frame lengths.
 */
#include "engine/base/clock.h"

#include <algorithm>
#include <chrono>
#include <ctime>
#include <utility>

namespace engine::clock {

namespace {

constexpr std::int64_t TicksAtUnixEpoch = 621'355'968'000'000'000;
constexpr double LongestFrame = 1.0 / 3;  // what a pause of the app may count for

struct State {
    float delta = 0, unscaledDelta = 0;
    double now = 0, unscaledNow = 0, sinceStart = 0;
    int frame = 0;
    bool isFrameOpen = false;
    float scale = 1;
    std::int64_t utc = 0, localOffset = 0;

    bool isDriven = false;
    std::int64_t moved = 0;  // by a player who changed the device's date
    double slept = 0;        // told by Sleep, on top of what the device knows
    double lastReal = 0;
};

/// Seconds on a clock that no one can set and that runs while the device sleeps.
double RealSeconds() {
#ifdef __APPLE__
    constexpr clockid_t source = CLOCK_MONOTONIC;
#else
    constexpr clockid_t source = CLOCK_BOOTTIME;
#endif
    timespec time{};
    clock_gettime(source, &time);
    return double(time.tv_sec) + double(time.tv_nsec) * 1e-9;
}

const double s_processStart = RealSeconds();

void ReadDevice(State& state) {
    using namespace std::chrono;
    auto sinceEpoch = duration_cast<nanoseconds>(system_clock::now().time_since_epoch()).count();
    // The device counts nanoseconds since 1970, 100 to a tick. What MoveWallClock and Sleep added
    // is put on top at each reading, or it would be lost with the next frame.
    state.utc = TicksAtUnixEpoch + sinceEpoch / 100 + state.moved + std::int64_t(state.slept * TicksPerSecond);
    std::time_t seconds = std::time_t(sinceEpoch / 1'000'000'000);
    std::tm local{};
    localtime_r(&seconds, &local);
    state.localOffset = local.tm_gmtoff * TicksPerSecond;
    state.sinceStart = RealSeconds() - s_processStart + state.slept;
}

State FreshState() {
    State state;
    state.lastReal = RealSeconds();
    ReadDevice(state);
    return state;
}

State& The() {
    static State state = FreshState();
    return state;
}

}  // namespace

float Delta() { return The().delta; }
float UnscaledDelta() { return The().unscaledDelta; }
double Now() { return The().now; }
double UnscaledNow() { return The().unscaledNow; }
double SinceStart() { return The().sinceStart; }
int Frame() { return The().frame; }
float Scale() { return The().scale; }
void SetScale(float scale) { The().scale = std::max(scale, 0.0f); }
std::int64_t UtcTicks() { return The().utc; }
std::int64_t LocalTicks() { return The().utc + The().localOffset; }

void Drive(std::int64_t utcTicks, std::int64_t localOffsetTicks) {
    State& state = The();
    state.isDriven = true;
    state.utc = utcTicks;
    state.localOffset = localOffsetTicks;
}

void MoveWallClock(std::int64_t ticks) {
    The().moved += ticks;
    The().utc += ticks;
}

void Sleep(double seconds) {
    State& state = The();
    state.slept += seconds;
    state.sinceStart += seconds;
    state.utc += std::int64_t(seconds * TicksPerSecond);
}

void OpenFrame() {
    // Counts a frame once, whether OpenFrame came before BeginFrame or not: the flag stays up
    // until BeginFrame takes it down.
    if (!std::exchange(The().isFrameOpen, true)) ++The().frame;
}

void BeginFrame(double seconds) {
    OpenFrame();
    State& state = The();
    double real = RealSeconds();
    // After a pause of 5 seconds the frame still lasts 1/3 second; at scale 2 that makes 2/3
    // second of game time.
    if (seconds < 0) seconds = std::min(real - state.lastReal, LongestFrame);
    state.lastReal = real;

    state.isFrameOpen = false;
    state.unscaledDelta = float(seconds);
    state.delta = float(seconds) * state.scale;
    state.unscaledNow += seconds;
    state.now += seconds * state.scale;
    if (state.isDriven) {
        state.sinceStart += seconds;
        // Rounded to the nearest tick: 1/60 second is 166,666.67 ticks and adds 166,667.
        state.utc += std::int64_t(seconds * TicksPerSecond + 0.5);
    } else {
        ReadDevice(state);
    }
}

void CatchUp() {
    // Leaves lastReal alone, so the next BeginFrame still measures the whole pause and clamps it.
    if (!The().isDriven) ReadDevice(The());
}

void Reset() { The() = FreshState(); }

}  // namespace engine::clock
