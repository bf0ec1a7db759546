/*
 * Drives the endless mode: EndlessSpawnSequence moves one bus after another through its states,
 * and StartBus and LetOneOut fill in the details from the row of the wave. Two counters start
 * equal and then run apart: waveCount rises when a bus has left, busWaveCount when enough guests
 * have been counted for points. Balloons link the guests back to the mode, as popping them gives
 * time, points, a boosted trend or a higher multiplier.
 */
#include <algorithm>

#include "economy/gamedata_handler.h"
#include "engine/base/numbers.h"
#include "trading/match/trading_match.h"

/// Buses full of guests, one after another, until the time is up.
namespace tundrel {

namespace {

constexpr int LastWave = 150;

// Waves after the last one keep using its row, so callers may count on without a check.
const BusRushInfoData& Wave(int number) { return GamedataHandler::GetBusRushInfoData(std::min(number, LastWave)); }
bool IsBoss(const std::string& kind) { return kind.find("Boss") != kind.npos; }

}  // namespace

// A player of level 12 starts at wave 7, one of level 3 at wave 1. The reward of the wave before
// the start is remembered, so that AddEndlessPointValue can leave out what was skipped.
void TradingMatch::SetCurrentWave() {
    constexpr int LevelsBelowPlayer = 5;
    const int wave = std::max(1, int(GamedataHandler::GetPlayerLevel().Level) - LevelsBelowPlayer);
    waveCount = startWaveCount = busWaveCount = wave;
    startingWaveBonus = Wave(wave - 1).Reward;
}

// Meant to be called again and again: each call handles one state and enters at most one new one.
// Times are measured from m_bus.since, which enter resets, so a state should be changed through
// enter alone.
void TradingMatch::EndlessSpawnSequence() {
    using enum ComingBus::State;
    const auto elapsed = [&] { return float(Now() - m_bus.since); };
    const auto enter = [&](ComingBus::State next) {
        m_bus.state = next;
        m_bus.since = Now();
    };
    switch (m_bus.state) {
        case None:
            // StartBus replaces the whole of m_bus, so the state and its time have to be entered
            // after it.
            StartBus();
            return enter(DriveIn);
        case DriveIn:
            // Progress runs from 0 to 1 on the way in and from 1 to 2 on the way out. The cap
            // makes it exactly 1, which the comparison below relies on.
            m_bus.progress = std::min(1.0f, elapsed() / endlessModeSetup.DriveInTime);
            if (m_bus.progress == 1) enter(Unload);
            return;
        case Unload:
            if (m_bus.out >= m_bus.size) {
                // The next kind is drawn as soon as this bus is empty, so that it can be announced
                // well before StartBus uses it.
                nextBusTrend = GetRandomBusTrend();
                return enter(Announce);
            }
            // A guest needs both the pause since the last one and room in the start area; a full
            // area holds up the rest of the bus.
            if (Now() >= m_bus.nextOut && int(startAreaHuman.size()) < m_bus.areaSpace) LetOneOut();
            return;
        case Announce:
            if (elapsed() >= endlessModeSetup.TrendHintTime) enter(Wait);
            return;
        case Wait:
            // The bus leaves when nobody is left in either list, however long that takes.
            if (!startAreaHuman.empty() || !attractionCustomers.empty()) return;
            PlaySound(SoundType::BR_Bus_OUT);
            return enter(DriveOut);
        case DriveOut:
            m_bus.progress = 1 + std::min(1.0f, elapsed() / endlessModeSetup.DriveOutTime);
            if (m_bus.progress < 2) return;
            ++waveCount;
            return enter(None);
    }
}

void TradingMatch::StartBus() {
    waveCount = std::min(waveCount, LastWave);
    m_bus = {};
    // The upper end is excluded, so there is room for 4 or 5 guests.
    m_bus.areaSpace = luck.Range(4, 6);
    IsBossWave = IsBoss(nextBusTrend);
    const auto& wave = Wave(waveCount);
    m_bus.size = IsBossWave ? 1 : luck.RangeInclusive(wave.HumanAmountMin, wave.HumanAmountMax);
    m_bus.kind = nextBusTrend;
    Announce(EventName::ResetBusWaveUI);
    PlaySound(SoundType::BR_Bus_IN);
}

void TradingMatch::LetOneOut() {
    const int health = Wave(waveCount).HumanHealth;
    const bool isBoss = IsBoss(m_bus.kind);
    // The health of a boss is scaled by the size of the bus and the multiplier: 200 in the row, a
    // bus of 1 and a multiplier of 0.5 make 100.
    auto& customer = SpawnCustomer(
        m_bus.kind, places.BusSpawnPosition.position,
        isBoss ? engine::ToInt(float(health * m_bus.size) * endlessModeSetup.BossWaveLifeMultiplier) : health);
    customer.busSize = m_bus.size;
    // A boss is never golden.
    if (!isBoss && luck.Range(0.0, 1.0) < endlessModeSetup.GoldenHumanPercentage) customer.FlagHumanGolden();
    customer.SpeedToInitialPos(true);
    CustomerCame(customer);
    ++m_bus.out;
    m_bus.nextOut = Now() + double(luck.Range(0.8, 1.5));
}

std::string TradingMatch::GetRandomBusTrend() {
    // With a counter of 5 each fifth call gives a boss, and the count begins anew.
    if (++m_bossWaveCount == endlessModeSetup.BossMissionCounter) {
        m_bossWaveCount = 0;
        return m_lastSelectedBoss = GetRandomBoss();
    }
    // With the default share of 0 this never happens, and the three trends are equally likely.
    if (luck.Range(0.0, 1.0) < endlessModeSetup.TrendPercentage) return "Customer";
    constexpr const char* Trends[] = {"CustomerCons", "CustomerEnt", "CustomerPres"};
    return Trends[luck.Range(0, 3)];
}

/// Those that the player has met, never the same twice.
std::string TradingMatch::GetRandomBoss() {
    // With highestArea 3 the choice is among Boss1 to Boss3, less the one that came last. Boss1
    // alone is kept even if it was the last, as the list must not become empty before the draw.
    std::vector<std::string> bosses{"Boss1"};
    for (int number = 2; number <= std::min(highestArea, 10); ++number)
        bosses.push_back("Boss" + std::to_string(number));
    if (bosses.size() > 1) std::erase(bosses, m_lastSelectedBoss);
    return bosses[std::size_t(luck.Range(0, int(bosses.size())))];
}

int TradingMatch::GetTrendID(const std::string& kind) {
    if (IsBoss(kind)) return 4;
    return kind == "CustomerEnt" ? 1 : kind == "CustomerCons" ? 2 : kind == "CustomerPres" ? 3 : 0;
}

int TradingMatch::AnnouncedTrend() const {
    // Relies on the order of the states: from Announce on, nextBusTrend belongs to the coming bus.
    // Before that the result is -1, as 0 already stands for guests without a trend.
    return m_bus.state >= ComingBus::State::Announce ? GetTrendID(nextBusTrend) : -1;
}

// --- Time, points and their multiplier

void TradingMatch::AddTimeForMode() {
    // BusModeTime is the moment when the mode ends, not the time left. The cap applies to the time
    // left: with 298 seconds to go, a bonus of 6 and a cap of 300, only 2 are added.
    BusModeTime = std::min(BusModeTime + endlessModeSetup.TimeBonus, passedSeconds + endlessModeSetup.MaxTimeCap);
    Announce(EventName::TradingTimeTick, BusModeTime - passedSeconds);
}

float TradingMatch::GetPinPercentage() const {
    return float(BusModeTime - passedSeconds) / float(endlessModeSetup.MaxTimeCap);
}

/// From the reward of the last wave towards that of this one, guest by guest.
void TradingMatch::AddEndlessPointValue(int busSize) {
    // Starting at wave 7 with rewards of 600 for wave 6 and 700 for wave 7, the value runs from 0
    // to 100; the third guest of a bus of 10 brings it to 30. The last guest moves on to the next
    // wave with a share of 0, which is again 100.
    if (++m_busHumanCount >= busSize) {
        m_busHumanCount = 0;
        ++busWaveCount;
    }
    const int base = busWaveCount == 1 ? 0 : Wave(busWaveCount - 1).Reward - startingWaveBonus;
    const int top = Wave(busWaveCount).Reward - (busWaveCount == 1 ? 0 : startingWaveBonus);
    const float share = busSize > 0 ? std::clamp(float(m_busHumanCount) / float(busSize), 0.0f, 1.0f) : 1;
    EndlessPointValue = engine::ToInt(float(base) + share * float(top - base));
}

void TradingMatch::ImproveMultiplier(float steps) {
    // A step is worth 0.1 by default, so a call with 0.2 adds 0.02, up to the maximum of 2.
    EndlessMultiplier = std::min(EndlessMultiplier + endlessModeSetup.GoldenHumanMultiplierImprovement * steps,
                                 endlessModeSetup.MaxMultiplier);
    Announce(EventName::UpdateEndlessMultiplier);
}

int TradingMatch::GetWaveHumanPoints() const {
    return engine::ToInt(endlessModeSetup.PointPerHuman * EndlessMultiplier);
}

// A boss bus carries one guest but counts as many as the boss has lives.
int TradingMatch::GetBusHumanAmount() const { return IsBossWave ? endlessModeSetup.BossLifes : m_bus.size; }

// --- Balloons

void TradingMatch::CheckEndlessPickUpSpawn(CustomerBehaviour& customer) {
    const auto& setup = endlessModeSetup;
    // The cap and the lock hold for every kind, so even a boss or a golden guest may leave no
    // balloon.
    if (!IsEndless() || int(collectableBallons.size()) >= setup.BallonCap || Now() < m_ballonLockedUntil) return;
    const auto spawn = [&](BallonType type) { SpawnBallon(type, customer.Position()); };
    // Needs the three trends, and likewise the three useables, to stand next to each other in
    // BallonType.
    const auto oneOf = [&](BallonType first) { spawn(BallonType(int(first) + luck.Range(0, 3))); };

    // The first balloon of the match is sure to be one of time; exchange sets the flag in the same
    // step.
    if (!std::exchange(m_firstMobSpawnBallon, true)) return spawn(BallonType::Time);
    if (dynamic_cast<CustomerBoss*>(&customer)) return spawn(BallonType::BossBallon);
    if (customer.IsGolden) return spawn(BallonType::GoldenHuman);

    float chance = setup.TimeBallonPercentage;
    // Starting at wave 7 with 10 waves of grace, late is 0 at wave 17, and the chance shrinks from
    // wave 18 on.
    const int late = waveCount - startWaveCount - setup.WaveForTimeBallonReduce;
    if (late >= 0)
        chance = std::max(setup.MinTimeBallonPerentage, chance - setup.BallonWaveReducePerentage * float(late));
    // One draw serves all kinds. With the defaults, below 0.166 it is time, below 0.332 a trend
    // and below 0.532 a useable; the rest gives nothing. A running buff blocks the useables
    // without making the others likelier.
    const float draw = luck.Range(0.0, 1.0);
    if (draw < chance) return spawn(BallonType::Time);
    chance += setup.TrendBallonPercentage;
    if (draw < chance) return oneOf(BallonType::TrendEntertainment);
    if (draw < chance + setup.GimickBallonPercentage && !PlayerBooth.HasRunningBuff())
        oneOf(BallonType::UseableMegaphone);
}

void TradingMatch::SpawnBallon(BallonType type, engine::Vec3 from) {
    constexpr double TillNextBallon = 2;
    m_ballonLockedUntil = Now() + TillNextBallon;
    collectableBallons.push_back({type, from, ++m_ballonCount});
}

void TradingMatch::UseBallon(std::size_t index) {
    constexpr engine::Color TimeTextColor{1, 0.78f, 0, 1}, ScoreTextColor{0.35f, 0.99f, 1, 1};
    // Copied, because the erasing below removes the original while its type is still needed.
    const CollectableBallon ballon = collectableBallons.at(index);
    const engine::Vec3 at = places.BallonTargetPos[index].position;
    collectableBallons.erase(collectableBallons.begin() + std::ptrdiff_t(index));
    PlaySound(SoundType::BR_Bubble_Pop);

    switch (ballon.m_ballonType) {
        case BallonType::Time:
            AddTimeForMode();
            ShowText("+ " + std::to_string(endlessModeSetup.TimeBonus), at, TimeTextColor);
            break;
        case BallonType::TrendEntertainment:
            BoostTrend(StatType::EntertainmentAttraction, SoundType::Trend_Fun);
            break;
        case BallonType::TrendGreen:
            BoostTrend(StatType::ConsciousAttraction, SoundType::Trend_Eco);
            break;
        case BallonType::TrendPrestige:
            BoostTrend(StatType::PrestigeAttraction, SoundType::Trend_Presige);
            break;
        case BallonType::GoldenHuman:
            ImproveMultiplier(1);
            break;
        case BallonType::UseableMegaphone:
            PlayerBooth.useMegaphone();
            ImproveMultiplier(0.2f);
            break;
        case BallonType::UseableTreats:
            PlayerBooth.useTreats();
            ImproveMultiplier(0.2f);
            break;
        case BallonType::UseableConfetti:
            PlayerBooth.useConfetti();
            ImproveMultiplier(0.2f);
            break;
        case BallonType::BossBallon:
            // Half of what this wave adds by default: with rewards of 600 and 700 the bonus grows
            // by 50.
            CollectPointsBonus += engine::ToInt(endlessModeSetup.BossBallonPercentage *
                                                float(Wave(waveCount).Reward - Wave(waveCount - 1).Reward));
            ShowText("+ " + std::to_string(CollectPointsBonus), at, ScoreTextColor);
            Announce(EventName::Trading_UpdateScore);
            PlaySound(SoundType::BR_Bubble_Points);
            break;
    }
    TutorialStep(Trigger::TRIGGERENDLESSBUBBLE);
}

/// For a while everything that has to do with the trend counts; another trend takes its place.
void TradingMatch::BoostTrend(StatType trend, SoundType sound) {
    BostetTrend = trend;
    m_boostEnds = Now() + endlessModeSetup.TrendBoostedTime;
    // A newer boost moves m_boostEnds, so the older timer does nothing: after boosts at 0 and 10
    // seconds, the one that fires at 15 sees an end at 25.
    Later(float(endlessModeSetup.TrendBoostedTime), [this] {
        if (Now() >= m_boostEnds) BostetTrend = StatType::None;
    });
    ImproveMultiplier(0.1f);
    PlaySound(sound);
}

}  // namespace tundrel
