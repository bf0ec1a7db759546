#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "engine/base/random_source.h"
#include "game/game_data_manager.h"
#include "trading/booth/trading_shop.h"
#include "trading/data/trading_balance_manager.h"
#include "trading/data/trading_sequence.h"
#include "trading/extras/endless_mode_setup.h"
#include "trading/extras/interactiv_traiding_manager.h"
#include "trading/match/customer_behaviour.h"
#include "trading/match/match_audience.h"
#include "trading/match/match_clock.h"
#include "trading/match/match_places.h"

namespace tundrel {

/// A whole match: two booths, the guests they fight over, the clock and the result. It needs neither scene nor screen.
///
///     TradingMatch match;
///     match.Begin(TradingType::Mission, mission, seed);
///     while (!match.runningSimulationComplete) match.Step();
///
/// Time goes in steps of one length, however fast the phone is, and chance comes from a source of its own: the same
/// seed and the same taps give the same match.
class TradingMatch : public MatchAudience {
public:
    enum class EndingCondition : int { Draw, Won, Lose };
    using DecidedSide = CustomerBehaviour::DecidedSide;

    static constexpr float StepSeconds = 1.0f / 60;  ///< game time

    void Begin(TradingType type, std::shared_ptr<TradingSequence> mission, std::uint64_t seed);
    void Advance(float realSeconds);  ///< as many steps as fit at the chosen speed; the rest is kept
    void Step();
    double Now() const { return m_clock.Now(); }  ///< game seconds since the start

    // --- Running
    std::shared_ptr<TradingSequence> tradingSequence;
    int passedSeconds = 0;
    bool StoppedSimulation = false;  ///< the match waits, while its figures go on breathing
    bool runningSimulationComplete = false;
    EndingCondition endingCondition = EndingCondition::Draw;
    bool CanUseUseable = false;
    float SettedSpeed = 1;
    int CombatSpeed = 0;  ///< the speed that the player likes
    TradingType Type() const { return m_type; }
    bool IsEndless() const { return m_type == TradingType::Endless; }
    bool IsRunning() const { return m_isRunning; }  ///< the clock runs
    bool IsResultReady() const { return m_isResultReady; }

    void ChooseSpeed(int index);  ///< by the player; it holds, also when the market only opens later
    void SetSimulationSpeed(int index);
    void SetSimulationState();  ///< freezes everything, or lets it go on
    void SetTradingState(bool stopped);
    float TimeScale() const { return m_timeScale; }
    bool AnyPlayerIsFinish() const;
    void FinishInistantTrade();  ///< ends with what has been reached so far
    int GetCurrentHumanHealth() const;

    // --- The sides
    TradingShop PlayerBooth{*this, 0}, EnemyBooth{*this, 1};
    TradingShop& Booth(int side) { return side == 0 ? PlayerBooth : EnemyBooth; }
    TradingBalanceManager m_balancingManager;
    float m_balancingModifier = 0;  ///< what the rival's charm is lowered by

    // --- Guests
    using Customers = std::vector<std::shared_ptr<CustomerBehaviour>>;
    Customers allCustomer, startAreaHuman, attractionCustomers;
    const MatchPlaces& places = MatchPlaces::Market();

    void DoExternalDamageToCustomers(int damage, DecidedSide side, engine::Vec3 position);
    const Place* GetNextEnterTransform() { return m_enterPoints.Next(luck); }
    const Place* GetNextInAreaStartPosTransform();
    void FreeAreaPos(const Place* place);
    void AddCustomerToAttractionPhase(CustomerBehaviour& customer);
    void RemoveCustomerToAttractionPhase(CustomerBehaviour& customer);
    void CheckUseableEndstate(DecidedSide side);
    const Place* GetShoppingSlot(DecidedSide side) { return Booth(int(side)).NextBoothslot(); }
    const Place* GetLeavingPos(DecidedSide side) const { return &places.sides[int(side)].LeavingPos; }
    const Place* GetHalfWayPosition(DecidedSide side) const { return &places.sides[int(side)].HalfWayPosition; }
    void ShoppingAction(CustomerBehaviour& customer, DecidedSide side, bool shopAll);
    void GivePoint(DecidedSide side, engine::Vec3 from, int busSize);  ///< it counts when its coin arrives
    bool IsDecided() const;              ///< the coin that ends the match is on its way: nobody else is won over
    void BelieveBoss(DecidedSide side);  ///< he likes a side, and the next one who waits goes to buy there

    // --- Heroes that change who has won a guest
    bool CheckForFirstEnemyPoint(DecidedSide side) const;
    bool CheckForWinningEnemyPoint(DecidedSide side) const;
    bool CheckForDevilAbility(int side);  ///< uses it up
    bool CheckForAngelAbility(int side);
    int GetDevilHeroAlpacaIdx(int side) { return Booth(side).GetDevilHeroIdx(); }
    int GetAngelHeroAlpacaIdx(int side) { return Booth(side).GetAngelHeroIdx(); }

    // --- What the player can do besides
    const CustomerBehaviour* Undecided() const;  ///< the guest in the light, until he knows where he buys
    bool IsTrickNeeded() const;                  ///< the rival is about to win the guest in the light
    InteractivTraidingManager Collectables{*this};
    bool CheckPremiumUseableCondition(bool ignoreStart) const;
    void UsePremiumUseable();  ///< a whole crowd comes and buys: three points
    struct PremiumCrowd {
        engine::Vec3 position{0};
        bool isBuying = false, isLeaving = false;
        double waitsUntil = 0;
    };
    std::shared_ptr<PremiumCrowd> premiumCustomer;  ///< none while nobody was called

    // --- The bus rush: buses full of guests until the time is up
    tundrel::EndlessModeSetup endlessModeSetup;
    int BusModeTime = 180, EndlessPointValue = 0, CollectPointsBonus = 0, startingWaveBonus = 0;
    float EndlessMultiplier = 1;
    int waveCount = 1, startWaveCount = 1, busWaveCount = 1;
    bool IsBossWave = false;
    std::string nextBusTrend;  // who the coming bus brings
    StatType BostetTrend = StatType::None;
    std::vector<CollectableBallon> collectableBallons;
    int highestArea = 0;  ///< whose bosses may come

    void AddTimeForMode();
    float GetPinPercentage() const;
    void AddEndlessPointValue(int busSize);  ///< one guest more, of so many in his bus
    int GetEndlessPointValue() const { return EndlessPointValue + CollectPointsBonus; }
    int GetWaveHumanPoints() const;
    int GetBusHumanAmount() const;
    static int GetTrendID(const std::string& kind);  ///< 0 mixed, 1 fun, 2 conscious, 3 prestige, 4 boss
    int AnnouncedTrend() const;                      ///< of the next bus; -1 while nobody knows it
    void CheckEndlessPickUpSpawn(CustomerBehaviour& customer);
    void UseBallon(std::size_t index);  ///< pops it
    const std::string& BusKind() const { return m_bus.kind; }
    float BusProgress() const { return m_bus.progress; }  ///< 0 far away, 1 at its place, 2 gone again

    // --- Time
    engine::RandomSource luck{0};
    void Later(float seconds, std::function<void()> call) { m_clock.Later(seconds, std::move(call)); }
    void Each(std::function<bool()> step) { m_clock.Each(std::move(step)); }
    MatchClock CharmClock;  ///< of all who charm guests, of tricks and of heroes: it stands still while the match waits

    // How fast guests move, and their legs
    static constexpr float MOVESPEEDWALK = 0.9f, MOVESPEEDRUN = 2.6f, MOVESPEED_SLOW = 0.5f, MOVESPEEDINITRUN = 3;
    static constexpr float ANIMATIONSPEEDWALK = 1, ANIMATIONSPEEDRUN = 2, ANIMATIONSPEEDINITRUN = 2.2f;
    static constexpr float START_DELAY = 3.5f;
    static constexpr int TimeScales[] = {1, 2, 4};

protected:
    /// The next guest is on the stage: the moment for a first lesson.
    virtual void FirstOnStage() {}
    virtual void SecondPassed() {}
    virtual void Ended() {}  ///< its result is known

private:
    // The course of a match
    void OpenMarket();
    void RunClock();
    void RunAttraction();
    void EndMatch();
    void RemoveObjectsAfterTradingSequence();

    // Who comes
    void StandardSpawnSequence();
    void SpawnFirstCrowd();
    std::string GetCustomerToSpawn();
    CustomerBehaviour& SpawnCustomer(const std::string& kind, engine::Vec3 at, int health);
    void FlagHumanForAttraction();

    // The bus rush
    void SetCurrentWave();
    void EndlessSpawnSequence();
    void StartBus();
    void LetOneOut();
    std::string GetRandomBusTrend();
    std::string GetRandomBoss();
    void ImproveMultiplier(float steps);
    void BoostTrend(StatType trend, SoundType sound);
    void SpawnBallon(BallonType type, engine::Vec3 from);
    bool MoveCrowd(PremiumCrowd& crowd);

    struct ComingBus {
        enum class State { None, DriveIn, Unload, Announce, Wait, DriveOut } state = State::None;
        double since = 0, nextOut = 0;
        float progress = 0;
        int size = 0, out = 0, areaSpace = 0;
        std::string kind;
    };

    TradingType m_type{};
    MatchClock m_clock;
    float m_timeScale = 1.4f, m_unused = 0, m_toNextSecond = 0, m_openingWait = 0;
    bool m_isOpening = false, m_isRunning = false, m_isResultReady = false, m_firstHumanEnteredAttration = false;

    PlaceCycle m_spawns{places.CustomerSpawns}, m_enterPoints{places.CustomerEnterPoints};
    std::vector<const Place*> m_unusedInAreaStartPos;
    int m_areaSpace = 0;
    float m_specialSpawnPercentage = 0.5f;
    std::vector<SpawnSet::SpecialSpawn> m_handledSpawns;
    int m_attractionBar = 0;        // for the next guest
    int m_flyingCoins[2] = {0, 0};  // of each side

    ComingBus m_bus;
    int m_bossWaveCount = 0, m_busHumanCount = 0, m_ballonCount = 0;
    std::string m_lastSelectedBoss;
    bool m_firstMobSpawnBallon = false;
    double m_ballonLockedUntil = 0, m_boostEnds = 0;
};

}  // namespace tundrel
