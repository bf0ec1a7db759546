#pragma once

#include <memory>
#include <string>

#include "data/enums.h"
#include "engine/base/math.h"

namespace tundrel {

class TradingMatch;
struct Place;

/// Somebody who comes to the market, is won over by one of the booths, buys there and leaves.
class CustomerBehaviour : public std::enable_shared_from_this<CustomerBehaviour> {
public:
    enum class CustomerState : int {
        Enter,
        StartAreaInit,
        StartAreaSequence,
        AttractionInit,
        Attraction,
        Shopping,
        Leave
    };
    enum class DecidedSide : int { Player, Enemy };

    CustomerBehaviour(TradingMatch& match, std::string kind, engine::Vec3 position);
    virtual ~CustomerBehaviour() = default;

    void InitCustomer(int health);
    void SpeedToInitialPos(bool nonInit);  ///< runs to its first place; before the match it waits there
    void FlagHumanGolden();
    void SetStartTrading() { StartTrading = true; }
    void FinishHumanBehaviour();      ///< stands still from now on
    void GoAndBuy(DecidedSide side);  ///< from the hill, without being won over
    void Step();

    /// Charm of one side. Nobody is won over twice; a side that may not win leaves the last point.
    void DoDamage(int damage, DecidedSide side, bool isCrit, int damageType, engine::Vec3 spawnPos,
                  bool NotAllowedToKill, bool isReducedDamage);

    const std::string& Kind() const { return m_kind; }  ///< "Customer", "CustomerEnt", "Boss3"
    int BossNumber() const;                             ///< 1 to 10; 0 for all others
    engine::Vec3 Position() const { return m_position; }
    bool IsFacingRight() const { return m_isFacingRight; }
    bool IsGone() const { return m_isGone; }
    int MaxHealth() const { return m_MaxHealth; }
    int PlayerHealth() const { return m_MaxHealth - playerDamage; }
    int EnemyHealth() const { return m_MaxHealth - enemyDamage; }
    bool CheckHumanLifeIsEmpty() const { return PlayerHealth() < 1 || EnemyHealth() < 1; }
    bool hasInitMoveSpeed() const;

    CustomerState customerState = CustomerState::Enter;
    StatType BonusType = StatType::None;  // what this one falls for
    tundrel::HumanType humanType = HumanType::Ordinary;
    int DefStat = 0;
    DecidedSide decidedSide = DecidedSide::Player;
    bool PickedForAttration = false;  // the next one to be won over
    bool IsGolden = false;
    bool StopSimulation = false;
    int busSize = 0;  // how many came with the same bus

    // What can be seen of it
    float AnimationSpeed = 0;
    bool IsThinking = false, IsHappy = false, IsVisible = true, HasAngel = false;
    bool IsRejoicing = false;   // over his choice, before he goes to buy
    std::string IdleAnimation;  // of a boss

protected:
    virtual void EnterUpdate();
    virtual void StartAreaInitUpdate();
    virtual void StartAreaSequenceUpdate();
    virtual void AttractionInitUpdate() = 0;
    virtual void AttractionUpdate() = 0;
    virtual void ShoppingUpdate() = 0;
    virtual void LeaveUpdate() = 0;

    bool CheckTargetDistance(float overRide = -1) const;
    void MoveAndRotate();
    void WalkOrRun(bool runs);
    bool StepBetweenBooths();  ///< false as long as somebody else is there, or the market is shut
    void Rejoice();
    void StayInLight();  ///< he has decided the match: all look at him until its end
    void Vanish() { m_isGone = true; }

    TradingMatch& m_match;
    const Place* Target = nullptr;
    float movementSpeed = 1;
    int m_MaxHealth = 0, playerDamage = 0, enemyDamage = 0;
    bool IsInShopping = false;
    bool isDead = false;  // a side has won
    bool StartTrading = true;

    static constexpr float PurchaseAnimationTime = 1;

private:
    std::string m_kind;
    engine::Vec3 m_position;
    bool m_isFacingRight = false, m_isGone = false;
    enum class StartArea { Choose, GoOn, Wait } StartAreaType = StartArea::Choose;
    float WaitTimeInStartArea = 0;
};

/// An ordinary guest.
class CustomerStandard : public CustomerBehaviour {
public:
    using CustomerBehaviour::CustomerBehaviour;

private:
    void AttractionInitUpdate() override;
    void AttractionUpdate() override;
    void ShoppingUpdate() override;
    void LeaveUpdate() override;

    void Decide();
    void RemoveHumanFromAttractionPhase();
    void Buy();

    // Heroes of the player that take back what the rival has won
    void Devil_ShoppingUpdateOverride();
    void Angel_ShoppingUpdateOverride();
    bool isWonWithAngelAbility = false, isWonWithDevilAbility = false, runBackToMiddle = false;
    float AbilityWaitTime = 0;
};

/// A boss is won over in rounds: each is a point for the side that wins it, and he stays until one has enough.
class CustomerBoss : public CustomerBehaviour {
public:
    using CustomerBehaviour::CustomerBehaviour;

    int m_currentPlayerLifes = 0, m_currentEnemyLifes = 0;  // rounds that are missing

private:
    enum class BossAttractionState { WalkToTarget, ChooseAnimation, Idle, FinishAttractionMode };

    void AttractionInitUpdate() override;
    void AttractionUpdate() override;
    void ShoppingUpdate() override;
    void LeaveUpdate() override;

    void Roam();
    void ChooseIdle();
    void CheckRound();
    void LeaveStage();
    std::string GetRandomAnimation();
    const Place* GetRandomAttrationPos();

    BossAttractionState bossAttractionState = BossAttractionState::ChooseAnimation;
    float attrationStepCounter = 0, attrationStepTime = 0, attrationIdleWaitCounter = 0, attrationIdleToWaitTime = 0;
    std::string lastChosenAnimation;
};

}  // namespace tundrel
