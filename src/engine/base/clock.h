#pragma once

#include <cstdint>

/// Time as the running frame sees it. Everything here keeps its value for a whole frame and can be driven by a test.
namespace engine::clock {

/// Ticks are 100 ns; dates count them since 0001-01-01.
constexpr std::int64_t TicksPerSecond = 10'000'000;

float Delta();          ///< game seconds since the last frame, clamped after a pause
float UnscaledDelta();  ///< the same without the time scale
double Now();           ///< game seconds
double UnscaledNow();   ///< played seconds, whatever the time scale
double SinceStart();    ///< seconds since the start on a clock that also runs while the device sleeps
int Frame();            ///< counts them

constexpr float FixedSeconds = 0.02f;  ///< game time between two fixed steps

float Scale();               ///< as it was last set
void SetScale(float scale);  ///< times follow from the next frame on

std::int64_t LocalTicks();  ///< device date and time
std::int64_t UtcTicks();

/// From now on the caller moves the time: a headless game and all tests run like this.
void Drive(std::int64_t utcTicks, std::int64_t localOffsetTicks = 0);
void MoveWallClock(std::int64_t ticks);  ///< as a player who changes the device's date does
void Sleep(double seconds);              ///< the device slept: date and SinceStart go on, the frame time does not
/// The next frame is there, though not yet its time: what comes in now belongs to it. BeginFrame alone does it, too.
void OpenFrame();
/// Begins the next frame. Seconds < 0 reads the real clock, where a pause counts for a third of a second at most.
void BeginFrame(double seconds = -1);
void CatchUp();  ///< after a pause, before the next frame: date and SinceStart are those of now
void Reset();    ///< back to zero and to the device's own clock

}  // namespace engine::clock
