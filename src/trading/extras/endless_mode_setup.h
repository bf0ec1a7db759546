#pragma once

#include "engine/base/math.h"

namespace tundrel {

/// What the bus rush gives and asks for: a booth left to itself serves about half of what it serves with a quick hand
/// at the balloons. `./test 'BusRushBalance*'` prints both.
struct EndlessModeSetup {
    int StartTime = 150, MaxTimeCap = 300;  // seconds
    int BallonCap = 6;
    float TimeBallonPercentage = 0.166f, TrendBallonPercentage = 0.166f, GimickBallonPercentage = 0.2f;
    float DriveInTime = 1, DriveOutTime = 1;
    float TrendPercentage = 0;  // of buses with mixed guests
    int TimeBonus = 6;
    float TrendHintTime = 5;
    float PointPerHuman = 10, GoldenHumanMultiplierImprovement = 0.1f, MaxMultiplier = 2;
    float TimeMultiplierDecrease = 0.0001f, GoldenHumanPercentage = 0.1f;
    int BossMissionCounter = 5;  // every so many buses
    int BossLifes = 5;
    float BossWaveLifeMultiplier = 0.5f, BossBallonPercentage = 0.5f;
    int TrendBoostedTime = 15;
    // Later waves bring fewer time balloons.
    int WaveForTimeBallonReduce = 10;
    float BallonWaveReducePerentage = 0, MinTimeBallonPerentage = 0;
};

enum class BallonType : int {
    Time,
    TrendEntertainment,
    TrendGreen,
    TrendPrestige,
    GoldenHuman,
    UseableMegaphone,
    UseableTreats,
    UseableConfetti,
    BossBallon
};

/// Floats from a won guest to the edge of the boards and waits there to be popped.
struct CollectableBallon {
    BallonType m_ballonType{};
    engine::Vec3 from{0};
    int number = 0;  // in the whole match
};

}  // namespace tundrel
