/*
 * Takes a guest through the market one small step at a time: Step picks the handler for
 * customerState, and the handler moves him towards Target and switches the state on arrival. A
 * null Target means that the handler has to choose a destination, so most transitions clear it.
 * DoDamage adds up the charm of both sides from outside, and the attraction handler of the guest
 * reads the totals to settle who has won. Delayed callbacks hold a shared pointer to the guest, so
 * he outlives his removal from the match's lists until they have run.
 */
#include "trading/match/customer_behaviour.h"

#include <algorithm>
#include <cstdlib>
#include <string_view>

#include "trading/match/trading_match.h"

namespace tundrel {

CustomerBehaviour::CustomerBehaviour(TradingMatch& match, std::string kind, engine::Vec3 position)
    : m_match(match), m_kind(std::move(kind)), m_position(position) {}

// Until this has run the maximum is 0: CheckHumanLifeIsEmpty is then already true and DoDamage
// returns at once.
void CustomerBehaviour::InitCustomer(int health) {
    m_MaxHealth = health;
    AnimationSpeed = TradingMatch::ANIMATIONSPEEDWALK;
}

void CustomerBehaviour::SpeedToInitialPos(bool nonInit) {
    // With StartTrading off the guest still runs to his first place, but then
    // StartAreaSequenceUpdate holds him there and StepBetweenBooths refuses him until
    // SetStartTrading is called.
    if (!nonInit) StartTrading = false;
    AnimationSpeed = TradingMatch::ANIMATIONSPEEDINITRUN;
    movementSpeed = TradingMatch::MOVESPEEDINITRUN;
}

int CustomerBehaviour::BossNumber() const {
    constexpr std::string_view Boss = "Boss";
    // "Boss3" gives 3. A bare "Boss" gives 0, because atoi finds no digits, and so counts as an
    // ordinary guest.
    return m_kind.starts_with(Boss) ? std::atoi(m_kind.c_str() + Boss.size()) : 0;
}

bool CustomerBehaviour::hasInitMoveSpeed() const { return movementSpeed == TradingMatch::MOVESPEEDINITRUN; }

void CustomerBehaviour::FlagHumanGolden() { IsGolden = true; }

void CustomerBehaviour::FinishHumanBehaviour() {
    // Besides ending Step, this flag is read by the delayed callbacks, which then leave the guest
    // as he stands.
    StopSimulation = true;
    AnimationSpeed = 0;
}

void CustomerBehaviour::Step() {
    if (m_match.StoppedSimulation || StopSimulation || m_isGone) return;
    switch (customerState) {
        case CustomerState::Enter:
            return EnterUpdate();
        case CustomerState::StartAreaInit:
            return StartAreaInitUpdate();
        case CustomerState::StartAreaSequence:
            return StartAreaSequenceUpdate();
        case CustomerState::AttractionInit:
            return AttractionInitUpdate();
        case CustomerState::Attraction:
            return AttractionUpdate();
        case CustomerState::Shopping:
            return ShoppingUpdate();
        case CustomerState::Leave:
            return LeaveUpdate();
    }
}

void CustomerBehaviour::DoDamage(int damage, DecidedSide side, bool isCrit, int damageType, engine::Vec3 spawnPos,
                                 bool NotAllowedToKill, bool isReducedDamage) {
    // Once either side has used up its measure, further charm is dropped, so the two sides can't
    // both win the same guest.
    if (PlayerHealth() <= 0 || EnemyHealth() <= 0) return;
    int& done = side == DecidedSide::Enemy ? enemyDamage : playerDamage;
    // With a maximum of 100 and 95 done, a hit of 10 is cut to 100 - 95 - 1 = 4, which leaves one
    // point. The check above guarantees at least one point is left, so the cap doesn't go below 0.
    if (NotAllowedToKill) damage = std::min(damage, m_MaxHealth - done - 1);
    done += damage;
    m_match.Hit({int(side), damage, damageType, isCrit, isReducedDamage}, spawnPos);
}

// --- Ways

bool CustomerBehaviour::CheckTargetDistance(float overRide) const {
    constexpr float targetReachDistance = 0.1f;
    // Having no target counts as not having arrived, so callers don't switch state before a
    // destination is chosen.
    if (!Target) return false;
    return glm::distance(m_position, Target->position) <= (overRide == -1 ? targetReachDistance : overRide);
}

void CustomerBehaviour::MoveAndRotate() {
    if (!Target) return;
    m_position = engine::MoveTowards(m_position, Target->position, movementSpeed * TradingMatch::StepSeconds);
    // With equal x the guest keeps the direction he had; otherwise he would flip when he arrives
    // or walks straight along another axis.
    if (Target->position.x != m_position.x) m_isFacingRight = Target->position.x > m_position.x;
}

void CustomerBehaviour::WalkOrRun(bool runs) {
    AnimationSpeed = runs ? TradingMatch::ANIMATIONSPEEDRUN : TradingMatch::ANIMATIONSPEEDWALK;
    movementSpeed = runs ? TradingMatch::MOVESPEEDRUN : TradingMatch::MOVESPEEDWALK;
}

// --- Before it is this one's turn

void CustomerBehaviour::EnterUpdate() {
    if (!Target) Target = m_match.GetNextEnterTransform();
    MoveAndRotate();
    if (!CheckTargetDistance()) return;
    // Cleared so that the next state chooses its own destination instead of finding this one
    // already reached.
    Target = nullptr;
    customerState = PickedForAttration ? CustomerState::AttractionInit : CustomerState::StartAreaInit;
}

void CustomerBehaviour::StartAreaInitUpdate() {
    if (!Target) Target = m_match.GetNextInAreaStartPosTransform();
    MoveAndRotate();
    if (!CheckTargetDistance()) return;
    customerState = CustomerState::StartAreaSequence;
    AnimationSpeed = TradingMatch::ANIMATIONSPEEDWALK;
    // The place goes back to the pool on arrival, before the pointer is cleared, and the next
    // state draws a new one. The guest therefore keeps no claim on the spot where he stands.
    m_match.FreeAreaPos(Target);
    Target = nullptr;
}

void CustomerBehaviour::StartAreaSequenceUpdate() {
    // Being picked takes precedence over strolling and waiting. The place he was heading for must
    // be given back here, or the pool would lose it for good.
    if (PickedForAttration) {
        customerState = CustomerState::AttractionInit;
        IsThinking = false;
        m_match.FreeAreaPos(Target);
        Target = nullptr;
        return;
    }
    if (!Target) {
        StartAreaType = StartArea::Choose;
        Target = m_match.GetNextInAreaStartPosTransform();
        // This also ends the faster initial run, so hasInitMoveSpeed turns false from here on.
        movementSpeed = TradingMatch::MOVESPEEDWALK;
    }
    AnimationSpeed = TradingMatch::ANIMATIONSPEEDWALK;
    if (!CheckTargetDistance()) {
        // Before trading starts he keeps the place he has drawn but stands still, and sets off
        // once StartTrading is on.
        if (StartTrading)
            MoveAndRotate();
        else
            AnimationSpeed = 0;
        return;
    }
    // Drawn once for each place reached: either he goes on at once, or he waits for up to 2
    // seconds. The choice is kept over the following steps, so only the waiting time runs down.
    if (StartAreaType == StartArea::Choose) {
        StartAreaType = m_match.luck.Range(0, 2) == 0 ? StartArea::GoOn : StartArea::Wait;
        WaitTimeInStartArea = m_match.luck.Range(0.0, 2.0);
    }
    IsThinking = StartAreaType == StartArea::Wait;
    if (IsThinking) {
        AnimationSpeed = 0;
        WaitTimeInStartArea -= TradingMatch::StepSeconds;
        if (WaitTimeInStartArea > 0) return;
    }
    IsThinking = false;
    m_match.FreeAreaPos(Target);
    // A null target restarts the cycle in the next step with a new place and a new draw.
    Target = nullptr;
}

bool CustomerBehaviour::StepBetweenBooths() {
    // A refusal changes nothing, so callers can simply ask again in each step until the stage is
    // free. IsDecided also counts points still in flight, so nobody enters after the deciding one.
    if (!m_match.attractionCustomers.empty() || !StartTrading || m_match.IsDecided()) return false;
    WalkOrRun(false);
    customerState = CustomerState::Attraction;
    Target = nullptr;
    m_match.AddCustomerToAttractionPhase(*this);
    return true;
}

void CustomerBehaviour::Rejoice() {
    constexpr float Seconds = 0.7f;
    IsThinking = false;
    IsRejoicing = IsHappy = true;
    m_isFacingRight = decidedSide == DecidedSide::Enemy;
    AnimationSpeed = 0;
    // ShoppingUpdate does nothing while IsRejoicing is set, so this delay is what holds him in
    // place. If he is stopped in the meantime he stays happy and doesn't start to run.
    m_match.Later(Seconds, [self = shared_from_this(), this] {
        IsRejoicing = false;
        if (StopSimulation) return;
        IsHappy = false;
        WalkOrRun(true);
    });
}

void CustomerBehaviour::StayInLight() {
    // The callers have already switched to Shopping; this puts him back on stage, and
    // FinishHumanBehaviour then keeps Step from moving him.
    customerState = CustomerState::Attraction;
    IsThinking = false;
    IsHappy = true;
    m_isFacingRight = decidedSide == DecidedSide::Enemy;
    IdleAnimation.clear();
    FinishHumanBehaviour();
}

void CustomerBehaviour::GoAndBuy(DecidedSide side) {
    // He may still hold a drawn place in the waiting area. It has to be returned before Target is
    // overwritten, because Target is the only record of it.
    m_match.FreeAreaPos(Target);
    IsThinking = false;
    decidedSide = side;
    customerState = CustomerState::Shopping;
    WalkOrRun(true);
    // Set at once, so ShoppingUpdate first leads him to this halfway place and only then to a slot
    // at the booth.
    Target = m_match.GetHalfWayPosition(side);
}

// --- An ordinary guest

void CustomerStandard::AttractionInitUpdate() {
    if (!Target) {
        WalkOrRun(true);
        Target = &m_match.places.AttractionInitPos;
    }
    if (!CheckTargetDistance()) return MoveAndRotate();
    AnimationSpeed = 0;
    // The result can be ignored: if the stage is taken he stays here and asks again in the next
    // step.
    StepBetweenBooths();
}

void CustomerStandard::AttractionUpdate() {
    if (!Target) Target = &m_match.places.AttractionEndPos;
    // Taken before moving, so it tells whether he was there when the step began; the check at the
    // end asks again because this step may have brought him there.
    const bool isThere = CheckTargetDistance();
    if (isThere) {
        AnimationSpeed = 0;
        IsThinking = true;
    } else {
        MoveAndRotate();
    }
    if (!CheckHumanLifeIsEmpty()) return;
    IsThinking = false;
    // isDead makes this happen once. A guest won over on the way runs the rest, and Decide waits
    // until he has reached the middle.
    if (!isDead) WalkOrRun(!isThere);
    isDead = true;
    if (CheckTargetDistance()) Decide();
}

void CustomerStandard::Decide() {
    customerState = CustomerState::Shopping;
    Target = nullptr;
    // DoDamage stops counting after the first side has filled its measure, so the larger total
    // belongs to the winner. Equal totals go to the player.
    decidedSide = playerDamage < enemyDamage ? DecidedSide::Enemy : DecidedSide::Player;
    isWonWithDevilAbility = m_match.CheckForFirstEnemyPoint(decidedSide) && m_match.CheckForDevilAbility(0);
    if (isWonWithDevilAbility)
        m_match.PlayerBooth.useAlpacaAbility(m_match.GetDevilHeroAlpacaIdx(0), HeroAbility::Devil);
    isWonWithAngelAbility = m_match.CheckForWinningEnemyPoint(decidedSide) && m_match.CheckForAngelAbility(0);
    if (isWonWithAngelAbility)
        m_match.PlayerBooth.useAlpacaAbility(m_match.GetAngelHeroAlpacaIdx(0), HeroAbility::Angel);
    // With an ability at work he stays in attractionCustomers, which keeps the stage closed to the
    // next guest. The matching override takes him out later.
    if (!isWonWithDevilAbility && !isWonWithAngelAbility) RemoveHumanFromAttractionPhase();
}

void CustomerStandard::RemoveHumanFromAttractionPhase() {
    m_match.RemoveCustomerToAttractionPhase(*this);
    m_match.CheckUseableEndstate(decidedSide);
    if (BonusType != StatType::None) ++m_match.Booth(int(decidedSide)).Fans[BonusType];
    if (decidedSide == DecidedSide::Player) {
        if (humanType == HumanType::Entertainment) m_match.Count("WCAEN");
        if (humanType == HumanType::Green) m_match.Count("WCAEC");
        if (humanType == HumanType::Prestige) m_match.Count("WCAPR");
        if (humanType == HumanType::Ordinary) m_match.Count("WCA");
        m_match.CheckEndlessPickUpSpawn(*this);
    }
    // GivePoint must come before IsDecided: it counts the coin as flying at once, so the deciding
    // guest is recognised here and not when his coin lands.
    m_match.GivePoint(decidedSide, Position(), busSize);
    if (m_match.IsDecided()) return StayInLight();
    // In endless mode he skips the rejoicing and heads for the booth in the next step.
    if (!m_match.IsEndless()) Rejoice();
}

void CustomerStandard::ShoppingUpdate() {
    if (IsRejoicing) return;
    // The devil is asked first, so his path wins if both flags are set. Neither path reaches the
    // buying below until its flag is cleared.
    if (isWonWithDevilAbility) return Devil_ShoppingUpdateOverride();
    if (isWonWithAngelAbility) return Angel_ShoppingUpdateOverride();
    if (!Target) {
        WalkOrRun(true);
        Target = m_match.GetShoppingSlot(decidedSide);
    }
    if (IsInShopping) return;
    if (!CheckTargetDistance()) return MoveAndRotate();
    // Compares addresses, not positions: the halfway place is only a stop on the way, and reaching
    // it swaps the target for a real slot.
    if (Target == m_match.GetHalfWayPosition(decidedSide)) {
        Target = m_match.GetShoppingSlot(decidedSide);
        return;
    }
    IsInShopping = true;
    Buy();
}

void CustomerStandard::Buy() {
    AnimationSpeed = 0;
    IsHappy = true;
    m_match.CustomerBuys(*this);
    m_match.ShoppingAction(*this, decidedSide, false);
    m_match.ShowEffect("FX_Dollar", Position() + engine::Vec3(0, 2, 0), 2);
    m_match.Later(PurchaseAnimationTime, [self = shared_from_this(), this] {
        if (StopSimulation) return;
        // Target and state change together. Clearing the target while still in Shopping would make
        // the next step draw another slot.
        Target = nullptr;
        customerState = CustomerState::Leave;
    });
}

void CustomerStandard::LeaveUpdate() {
    if (!Target) {
        WalkOrRun(false);
        Target = m_match.GetLeavingPos(decidedSide);
    }
    MoveAndRotate();
    if (!CheckTargetDistance()) return;
    HasAngel = false;
    Vanish();
}

/// The rival's first guest stands in the middle, is called back and vanishes through a gate in the boards.
void CustomerStandard::Devil_ShoppingUpdateOverride() {
    constexpr float DevilAbilityWaitTime = 2, TillGateShuts = 3.2f;
    if (!Target) {
        WalkOrRun(false);
        // Must follow WalkOrRun, which sets the ordinary walking speed.
        movementSpeed = TradingMatch::MOVESPEED_SLOW;
        Target = &m_match.places.AttractionEndPos;
    }
    if (!CheckTargetDistance()) return MoveAndRotate();
    AnimationSpeed = 0;
    // The guest arrives twice: first in the middle, where he waits, then at the place behind the
    // boards. IsInShopping marks the second leg, so the wait isn't repeated.
    if (IsInShopping) return;
    AbilityWaitTime += TradingMatch::StepSeconds;
    if (AbilityWaitTime <= DevilAbilityWaitTime) return;
    AnimationSpeed = TradingMatch::ANIMATIONSPEEDWALK;
    IsInShopping = true;
    // Only now does the stage become free. This path doesn't call GivePoint, so the guest brings
    // the rival no point.
    m_match.RemoveCustomerToAttractionPhase(*this);
    Target = &m_match.places.sides[1].HalfWayPosition_2;
    // The time counts from his turning back, not from his arrival at the gate.
    m_match.CharmClock.Later(TillGateShuts, [self = shared_from_this()] { self->IsVisible = false; });
}

/// The guest who would decide the match for the rival meets an angel on his way and comes back.
void CustomerStandard::Angel_ShoppingUpdateOverride() {
    constexpr float AngelAbilityWaitTime = 2, NearEnough = 1;
    if (!Target) {
        WalkOrRun(true);
        Target = m_match.GetHalfWayPosition(decidedSide);
    }
    if (!runBackToMiddle) {
        if (!CheckTargetDistance(NearEnough)) return MoveAndRotate();
        // He stands here for over 2 seconds, so the flag keeps sound and effect from starting anew
        // in each step. LeaveUpdate clears it.
        if (!HasAngel) {
            HasAngel = true;
            m_match.PlaySound(SoundType::HeroAngelGodRay);
            m_match.ShowEffect("FX_Ability_Angel", Position(), 3.5f);
        }
        AnimationSpeed = 0;
        AbilityWaitTime += TradingMatch::StepSeconds;
        if (AbilityWaitTime <= AngelAbilityWaitTime) return;
        AnimationSpeed = TradingMatch::ANIMATIONSPEEDRUN;
        Target = &m_match.places.AttractionEndPos;
        runBackToMiddle = true;
        return;
    }
    if (!CheckTargetDistance()) return MoveAndRotate();
    // Cleared so that ShoppingUpdate takes the ordinary path from the next step on.
    isWonWithAngelAbility = false;
    // The side must change before the two calls below: the slot is looked up by it, and the point,
    // the fans and the counts go to it.
    decidedSide = DecidedSide::Player;
    Target = m_match.GetShoppingSlot(decidedSide);
    RemoveHumanFromAttractionPhase();
}

}  // namespace tundrel
