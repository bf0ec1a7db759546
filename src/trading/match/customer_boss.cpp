/*
 * Lets a boss wander about the stage while both sides charm him, and settles him in rounds. Roam
 * moves him and changes his pose, and CheckRound then looks at the charm that DoDamage has
 * gathered. A round that isn't the last gives its point at once, clears both totals and puts him
 * on stage anew. The last one sends him to the middle, where LeaveStage gives the final point and
 * either leaves him standing there or lets him go shopping.
 */
#include "trading/match/customer_behaviour.h"
#include "trading/match/trading_match.h"

namespace tundrel {

namespace {

/// Seconds between two that chance decides.
struct Span {
    double least, most;
    float Draw(engine::RandomSource& luck) const { return luck.Range(least, most); }
};
// The EndPos pairs apply at the side places: there he pauses for 8.5 to 11 seconds, in the middle
// only for 3.5 to 4.
constexpr Span MinMaxIdleTime{3.5, 4}, MinMaxIdleTimeEndPos{8.5, 11};
constexpr Span MinMaxTimeTillWait{1, 1.5}, MinMaxTimeTillWaitEndPos{2.5, 4};

}  // namespace

void CustomerBoss::AttractionInitUpdate() {
    if (!Target) {
        // Only the animation changes here; he keeps the movement speed he came with until he
        // arrives.
        AnimationSpeed = m_match.IsEndless() ? TradingMatch::ANIMATIONSPEEDRUN : TradingMatch::ANIMATIONSPEEDWALK;
        Target = &m_match.places.AttractionInitPos;
    }
    if (!CheckTargetDistance()) return MoveAndRotate();
    // Replaces the speed of the initial run, without which hasInitMoveSpeed would stay true.
    WalkOrRun(false);  // he has arrived: the market may open
    AnimationSpeed = 0;
    if (StepBetweenBooths()) bossAttractionState = BossAttractionState::ChooseAnimation;
}

void CustomerBoss::AttractionUpdate() {
    Roam();
    // Roam may just have sent him shopping through LeaveStage, and then there is no round left to
    // check.
    if (customerState == CustomerState::Attraction) CheckRound();
}

void CustomerBoss::Roam() {
    switch (bossAttractionState) {
        case BossAttractionState::WalkToTarget:
            attrationIdleWaitCounter += TradingMatch::StepSeconds;
            AnimationSpeed = TradingMatch::ANIMATIONSPEEDWALK;
            MoveAndRotate();
            // The walk ends on arrival or when its time is up, so he may well stop between two
            // places.
            if (attrationIdleWaitCounter <= attrationIdleToWaitTime && !CheckTargetDistance()) return;
            attrationIdleWaitCounter = 0;
            bossAttractionState = BossAttractionState::ChooseAnimation;
            return;
        case BossAttractionState::ChooseAnimation:
            return ChooseIdle();
        case BossAttractionState::Idle:
            attrationStepCounter += TradingMatch::StepSeconds;
            if (attrationStepCounter <= attrationStepTime) return;
            attrationStepCounter = 0;
            IdleAnimation.clear();
            bossAttractionState = BossAttractionState::WalkToTarget;
            // The choice depends on the old target and on whether it was reached, so nothing may
            // clear Target before this call.
            Target = GetRandomAttrationPos();
            return;
        case BossAttractionState::FinishAttractionMode:
            Target = &m_match.places.AttractionEndPos;
            MoveAndRotate();
            if (CheckTargetDistance()) LeaveStage();
            return;
    }
}

void CustomerBoss::ChooseIdle() {
    IdleAnimation = lastChosenAnimation = GetRandomAnimation();
    AnimationSpeed = 0;
    // Right after stepping on stage he has no target, which counts as the middle.
    const bool isInMiddle = !Target || Target == &m_match.places.AttractionEndPos;
    // This limits the walk that follows the pause; the pause itself is limited by
    // attrationStepTime below.
    attrationIdleToWaitTime = (isInMiddle ? MinMaxTimeTillWait : MinMaxTimeTillWaitEndPos).Draw(m_match.luck);
    attrationStepTime = (isInMiddle ? MinMaxIdleTime : MinMaxIdleTimeEndPos).Draw(m_match.luck);
    bossAttractionState = BossAttractionState::Idle;
}

std::string CustomerBoss::GetRandomAnimation() {
    if (Target && Target != &m_match.places.AttractionEndPos) return "IsThinking";
    std::vector<std::string> others;
    // In the middle he doesn't repeat his last pose: after "IsThinking" only the other two can be
    // drawn. The first time nothing has been chosen yet, so the draw is among three.
    for (const char* idle : {"IsThinking", "IsWaving", "IsHappy"})
        if (idle != lastChosenAnimation) others.push_back(idle);
    return others[std::size_t(m_match.luck.Range(0, int(others.size())))];
}

const Place* CustomerBoss::GetRandomAttrationPos() {
    const auto& places = m_match.places;
    // If he stopped on the way he goes to the middle first. The sides are drawn only from a place
    // he has reached, and a side can be drawn twice running.
    if (!Target || !CheckTargetDistance()) return &places.AttractionEndPos;
    return m_match.luck.Range(0, 2) == 0 ? &places.AttractionRightEndPos : &places.AttractionLeftEndPos;
}

void CustomerBoss::CheckRound() {
    // isDead keeps the last round from being counted again while he walks to the middle, and also
    // after StayInLight has set the state back to Attraction.
    if (isDead || !CheckHumanLifeIsEmpty()) return;
    decidedSide = playerDamage < enemyDamage ? DecidedSide::Enemy : DecidedSide::Player;
    --(decidedSide == DecidedSide::Player ? m_currentPlayerLifes : m_currentEnemyLifes);
    // The point for this round isn't given here but in LeaveStage. With 3 rounds missing, the
    // first two wins give theirs below and the third in the middle.
    if (m_currentPlayerLifes == 0 || m_currentEnemyLifes == 0) {
        isDead = true;
        IdleAnimation.clear();
        WalkOrRun(true);
        bossAttractionState = BossAttractionState::FinishAttractionMode;
        return;
    }
    m_match.RemoveCustomerToAttractionPhase(*this);
    m_match.CheckUseableEndstate(decidedSide);
    m_match.GivePoint(decidedSide, Position(), busSize);
    m_match.BelieveBoss(decidedSide);
    // Must be cleared before he steps on stage again; otherwise CheckHumanLifeIsEmpty would stay
    // true and the next step would take another round.
    playerDamage = enemyDamage = 0;
    m_match.AddCustomerToAttractionPhase(*this);
}

void CustomerBoss::LeaveStage() {
    customerState = CustomerState::Shopping;
    Target = nullptr;
    m_match.RemoveCustomerToAttractionPhase(*this);
    m_match.CheckUseableEndstate(decidedSide);
    if (decidedSide == DecidedSide::Player) m_match.CheckEndlessPickUpSpawn(*this);
    m_match.GivePoint(decidedSide, Position(), busSize);
    // Asked after GivePoint, whose flying coin already counts towards the decision.
    if (m_match.IsDecided()) StayInLight();
}

void CustomerBoss::ShoppingUpdate() {
    if (!Target) Target = m_match.GetShoppingSlot(decidedSide);
    if (IsInShopping) return;
    if (!CheckTargetDistance()) return MoveAndRotate();
    // Set before the delay, so that the steps in between don't start a second purchase.
    IsInShopping = IsThinking = true;
    AnimationSpeed = 0;
    m_match.Later(m_match.luck.Range(0.1, 3.0), [self = shared_from_this(), this] {
        if (StopSimulation) return;
        IsThinking = false;
        IsHappy = true;
        m_match.CustomerBuys(*this);
        m_match.ShoppingAction(*this, decidedSide, true);
        // The inner callback copies the shared pointer too, since the outer one is finished by the
        // time it runs.
        m_match.Later(PurchaseAnimationTime, [self, this] {
            if (StopSimulation) return;
            Target = nullptr;
            customerState = CustomerState::Leave;
        });
    });
}

void CustomerBoss::LeaveUpdate() {
    if (!m_match.IsEndless()) return;  // he stays and looks at what he has bought
    if (!Target) {
        IsHappy = false;
        WalkOrRun(false);
        Target = m_match.GetLeavingPos(decidedSide);
    }
    MoveAndRotate();
    if (CheckTargetDistance()) Vanish();
}

}  // namespace tundrel
