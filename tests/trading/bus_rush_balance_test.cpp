#include <gtest/gtest.h>

#include <cstdio>

#include "economy/gamedata_handler.h"
#include "engine/base/random.h"
#include "game.h"
#include "trading/expected_team.h"

namespace tundrel {

namespace {

/// How a run went, as the mean of several.
struct Rush {
    double served = 0, buses = 0, points = 0, seconds = 0, popped = 0;
};

/// A good hand pops what floats up as soon as it sees it, but leaves a clock until there is room for its seconds.
void Pop(TradingMatch& match) {
    for (std::size_t i = match.collectableBallons.size(); i-- > 0;) {
        const bool isTime = match.collectableBallons[i].m_ballonType == BallonType::Time;
        const int left = match.BusModeTime - match.passedSeconds;
        if (!isTime || left + match.endlessModeSetup.TimeBonus <= match.endlessModeSetup.MaxTimeCap) match.UseBallon(i);
    }
}

Rush Ride(const Traveller& traveller, bool hasGoodHand) {
    constexpr int Runs = 6, StepsToSee = 90;  // a balloon needs as long to be noticed
    const_cast<GamedataHandler::PlayerLevel&>(GamedataHandler::GetPlayerLevel()).Level = int(traveller.Level());
    Rush mean;
    for (int seed = 0; seed < Runs; ++seed) {
        engine::random::Seed(std::uint64_t(seed * 1000 + traveller.Number()));  // the same team, whoever plays
        auto line = std::make_shared<TradingSequence>(*traveller.Mission());
        line->PlayerTraidingSet = traveller.Team();
        TradingMatch match;
        match.highestArea = traveller.area;
        match.Begin(TradingType::Endless, line, std::uint64_t(seed));
        for (int step = 0; !match.runningSimulationComplete; ++step) {
            match.Step();
            if (!hasGoodHand || step % StepsToSee != 0) continue;
            const std::size_t waiting = match.collectableBallons.size();
            Pop(match);
            mean.popped += double(waiting - match.collectableBallons.size()) / Runs;
        }
        mean.served += double(match.PlayerBooth.WonCustomer) / Runs;
        mean.buses += double(match.waveCount - match.startWaveCount) / Runs;
        mean.points += double(match.GetEndlessPointValue()) / Runs;
        mean.seconds += double(match.passedSeconds) / Runs;
    }
    return mean;
}

}  // namespace

/// The booth works by itself, but whoever pops what floats up serves about twice as many.
TEST(BusRushBalance, AGoodHandServesAboutTwiceAsMany) {
    Game game;
    std::printf(
        "market   level   untouched: guests buses points seconds   well played: guests buses points seconds "
        "popped   share\n");
    double sum = 0;
    int count = 0;
    for (const Traveller& traveller :
         {Traveller{2, 2}, {3, 10}, {4, 10}, {5, 12}, {6, 25}, {7, 25}, {8, 25}, {9, 50}, {9, 95}}) {
        const Rush calm = Ride(traveller, false), good = Ride(traveller, true);
        const double share = calm.served / good.served;
        std::printf("%3d-%-4d %5u %18.0f %5.1f %6.0f %7.0f %20.0f %5.1f %6.0f %7.0f %6.0f %6.0f%%\n",
                    traveller.area + 1, traveller.mission + 1, traveller.Level(), calm.served, calm.buses, calm.points,
                    calm.seconds, good.served, good.buses, good.points, good.seconds, good.popped, 100 * share);
        EXPECT_NEAR(share, 0.5, 0.17);
        sum += share, ++count;
    }
    EXPECT_NEAR(sum / count, 0.5, 0.1) << "of what good play serves comes by itself";
}

}  // namespace tundrel
