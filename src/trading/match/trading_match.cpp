#include "trading/match/trading_match.h"

#include <algorithm>
#include <cstdlib>

#include "economy/gamedata_handler.h"
#include "items/inventory.h"
#include "items/item.h"

namespace tundrel {

namespace {

constexpr float TillResult = 1.6f;  // seconds; then the curtain shuts

/// What the three steps of the speed button are worth.
float ScaleOf(int step) {
    constexpr float NORMAL_SPEED_MAPPING = 1.4f, TWO_SPEED_MAPPING = 1.8f, FOUR_SPEED_MAPPING = 2.5f;
    return step == 1   ? NORMAL_SPEED_MAPPING
           : step == 2 ? TWO_SPEED_MAPPING
           : step == 4 ? FOUR_SPEED_MAPPING
                       : float(step);
}

}  // namespace

// --- Time

void TradingMatch::Advance(float realSeconds) {
    m_unused += realSeconds * m_timeScale;
    while (m_unused >= StepSeconds) {
        m_unused -= StepSeconds;
        Step();
    }
}

void TradingMatch::Step() {
    m_clock.MoveOn(StepSeconds);
    if (!StoppedSimulation) CharmClock.MoveOn(StepSeconds);

    for (std::size_t i = 0; i < allCustomer.size(); ++i) allCustomer[i]->Step();  // some come meanwhile
    std::erase_if(allCustomer, [](const auto& customer) { return customer->IsGone(); });

    m_clock.CallWhatIsDue();
    if (!StoppedSimulation) CharmClock.CallWhatIsDue();

    if (runningSimulationComplete) return;
    if (IsEndless())
        EndlessSpawnSequence();
    else
        StandardSpawnSequence();
    if (m_isOpening) OpenMarket();
    if (!m_isRunning) return;
    RunAttraction();
    RunClock();
}

// --- Speed

void TradingMatch::ChooseSpeed(int index) {
    CombatSpeed = index;
    SetSimulationSpeed(index);
}

void TradingMatch::SetSimulationSpeed(int index) {
    if (StoppedSimulation) return;
    const int step = TimeScales[IsEndless() ? 1 : std::clamp(index, 0, 2)];
    if (!AnyPlayerIsFinish()) SettedSpeed = float(step);
    m_timeScale = ScaleOf(step);
}

void TradingMatch::SetSimulationState() {
    if (m_timeScale != 0)
        m_timeScale = 0;
    else if (StoppedSimulation)
        m_timeScale = 1;
    else
        SetSimulationSpeed(CombatSpeed);
}

void TradingMatch::SetTradingState(bool stopped) {
    StoppedSimulation = stopped;
    if (stopped)
        m_timeScale = 1;
    else
        SetSimulationSpeed(CombatSpeed);
}

// --- The course of a match

void TradingMatch::Begin(TradingType type, std::shared_ptr<TradingSequence> mission, std::uint64_t seed) {
    m_type = type;
    tradingSequence = std::move(mission);
    luck.Seed(seed);
    m_timeScale = ScaleOf(TimeScales[0]);
    for (const Place& place : places.InAreaStartPos) m_unusedInAreaStartPos.push_back(&place);

    PlayerBooth.BoothInit(tradingSequence->PlayerTraidingSet);
    m_isOpening = true;
    if (IsEndless()) {
        BusModeTime = endlessModeSetup.StartTime;
        SetCurrentWave();
        nextBusTrend = GetRandomBusTrend();
        Announce(EventName::TradingTimeTick, BusModeTime);
        return;
    }
    m_balancingModifier = TradingBalanceManager::ApplyBalancingModifier(*tradingSequence);
    EnemyBooth.BoothInit(tradingSequence->EnemyTraidingSet);
    SpawnFirstCrowd();
    if (const std::string boss = tradingSequence->Boss(); !boss.empty())
        Announce(EventName::LoadBossCard, std::atoi(boss.c_str() + std::string_view("Boss").size()) - 1);
}

/// The first guests find their places, then the market is opened.
void TradingMatch::OpenMarket() {
    if (!IsEndless()) {
        if (startAreaHuman.empty()) return;
        const auto isRunning = [](const auto& customer) { return customer->hasInitMoveSpeed(); };
        if (std::ranges::any_of(startAreaHuman, isRunning)) return;
        if (m_openingWait == 0 && tradingSequence->IsBossMission()) Announce(EventName::TriggerBossCard);
    }
    m_openingWait += StepSeconds / m_timeScale;  // in the player's time
    if (m_openingWait < START_DELAY) return;

    m_isOpening = false;
    m_isRunning = true;
    SetSimulationSpeed(CombatSpeed);
    if (!IsEndless()) {
        for (const auto& customer : allCustomer) customer->SetStartTrading();
        Announce(EventName::StartTrading);
        Collectables.StartManager(m_type == TradingType::Replay);
        Announce(EventName::TradingTimeTick, TradingSequence::Time);
    }
    PlaySound(SoundType::Trading_MarketOpen);
    CanUseUseable = true;
    PlayerBooth.initTradingShopEntities();
    EnemyBooth.initTradingShopEntities();
}

void TradingMatch::RunAttraction() {
    if (StoppedSimulation) return;
    FlagHumanForAttraction();
    const auto [player, rival] = m_balancingManager.GetPlayerDramaBehavior(
        PlayerBooth.WonCustomer, EnemyBooth.WonCustomer, tradingSequence->RequiredCustomer);
    PlayerBooth.CalculateEntityDmgTick(attractionCustomers, player, 0);
    EnemyBooth.CalculateEntityDmgTick(attractionCustomers, rival, m_balancingModifier);
    PlayerBooth.ExecuteSpecialCombatEffects();
    EnemyBooth.ExecuteSpecialCombatEffects();
    if (m_firstHumanEnteredAttration || attractionCustomers.empty()) return;
    m_firstHumanEnteredAttration = true;
    Announce(EventName::activateTradingActionBarUI);
}

/// Guests count in game time, so that a faster match is the same match. The bus rush has one speed: its seconds are
/// real.
void TradingMatch::RunClock() {
    if (!IsEndless() && AnyPlayerIsFinish()) return EndMatch();
    m_toNextSecond += IsEndless() ? StepSeconds / m_timeScale : StepSeconds;
    if (m_toNextSecond < 1) return;
    m_toNextSecond -= 1;
    const int end = IsEndless() ? BusModeTime : TradingSequence::Time;
    if (!StoppedSimulation) {
        ++passedSeconds;
        Announce(EventName::TradingTimeTick, end - passedSeconds);
        SecondPassed();
    }
    if (passedSeconds >= end || AnyPlayerIsFinish()) EndMatch();
}

bool TradingMatch::AnyPlayerIsFinish() const {
    if (!tradingSequence) return false;
    const int required = tradingSequence->RequiredCustomer;
    if (!IsEndless()) return PlayerBooth.WonCustomer >= required || EnemyBooth.WonCustomer >= required;
    return passedSeconds >= BusModeTime ||
           (passedSeconds != 0 && allCustomer.empty() && m_bus.state == ComingBus::State::None);
}

void TradingMatch::EndMatch() {
    if (runningSimulationComplete) return;
    endingCondition =
        PlayerBooth.WonCustomer >= tradingSequence->RequiredCustomer ? EndingCondition::Won : EndingCondition::Lose;
    if (StoppedSimulation) SetTradingState(false);
    SetSimulationSpeed(0);
    runningSimulationComplete = true;
    m_isRunning = false;
    Ended();
    for (const auto& customer : allCustomer) customer->FinishHumanBehaviour();
    Announce(EventName::FinishTrading);
    PlaySound(SoundType::Trading_MarketClose);
    RemoveObjectsAfterTradingSequence();
    Later(TillResult, [this] {
        Collectables.StopManager();
        m_isResultReady = true;
        Announce(EventName::OpenTradingResultUI);
    });
}

void TradingMatch::FinishInistantTrade() {
    if (runningSimulationComplete || !tradingSequence) return;
    EndMatch();
    m_clock.Forget();
    CharmClock.Forget();
    Collectables.StopManager();
    m_isResultReady = true;
    Announce(EventName::OpenTradingResultUI);
}

void TradingMatch::RemoveObjectsAfterTradingSequence() {
    auto& inventory = Inventory::Instance();
    for (const auto& item : inventory.GetItemsByOwner(InventoryOwner::TradingObjects)) inventory.Remove(item);
}

int TradingMatch::GetCurrentHumanHealth() const {
    return IsEndless() ? GamedataHandler::GetBusRushInfoData(waveCount).HumanHealth : tradingSequence->HumanHealth;
}

// --- Heroes that change who has won a guest

bool TradingMatch::CheckForFirstEnemyPoint(DecidedSide side) const {
    return side == DecidedSide::Enemy && EnemyBooth.WonCustomer == 0;
}

bool TradingMatch::CheckForWinningEnemyPoint(DecidedSide side) const {
    return side == DecidedSide::Enemy && EnemyBooth.WonCustomer >= tradingSequence->RequiredCustomer - 1;
}

bool TradingMatch::CheckForDevilAbility(int side) {
    TradingShop& booth = Booth(side);
    return booth.HasHero(HeroAbility::Devil) && !std::exchange(booth.hasUsedDevilAbility, true);
}

bool TradingMatch::CheckForAngelAbility(int side) {
    TradingShop& booth = Booth(side);
    return booth.HasAngelHero() && !std::exchange(booth.hasUsedAngelAbility, true);
}

}  // namespace tundrel
