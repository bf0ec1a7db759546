/*
 * Turns the effect row of an alpaca into timed changes of its charm, and holds the effects that
 * tools and heroes use as well. initSpecialEffects picks a trigger and an action for the row's ID;
 * when the trigger fires, the action charms guests directly or puts an entry into one of the
 * element's lists. Attack and Interval read those lists at the next hit. Callbacks on CharmClock
 * take the entries out again, so all durations count in the time of that clock.
 */
#include <algorithm>

#include "data/item_tables.h"
#include "engine/base/numbers.h"
#include "items/kinds/alpaca.h"
#include "trading/booth/trading_element_container.h"
#include "trading/match/trading_match.h"

/// What alpacas, tools and heroes do to those who charm guests.
namespace tundrel {

using engine::ToInt;

namespace {

// Takes out one equal entry and leaves the others, so two overlapping boosts of the same size end
// one by one. Nothing happens if the value is already gone.
template <class Value>
void RemoveOne(std::vector<Value>& list, Value value) {
    if (const auto found = std::ranges::find(list, value); found != list.end()) list.erase(found);
}

/// Nobody of those has left the stage.
bool AreStillThere(const TradingElementContainer::Customers& guests,
                   const TradingElementContainer::Customers& onStage) {
    // True for an empty list of guests, and newcomers on stage don't matter.
    return std::ranges::all_of(guests, [&](const auto& guest) { return std::ranges::count(onStage, guest) > 0; });
}

}  // namespace

void TradingElementContainer::initSpecialEffects(const Alpaca& alpaca) {
    using enum SpecialCombatEffect::CombatEffectType;
    constexpr float ProcLasts = 15;
    constexpr int OwnAdd = 1;
    const auto row = alpaca.GetEffect();
    if (!row) return;
    const auto add = [&](SpecialCombatEffect::CombatEffectType type, float condition, float coolDown, float chance,
                         std::function<void()> action) {
        // The present time goes along so that a time-dependent effect starts counting from here.
        m_specialCombatEffects.emplace_back(type, condition, std::move(action), coolDown, chance,
                                            m_match.CharmClock.Now());
    };
    const float v1 = row->value1, v2 = row->value2, v3 = row->value3, v4 = row->value4, v5 = row->value5;
    const int amount = ToInt(v2);
    switch (row->ID) {
        case 0:  // sparkle
            // Here v2 is the sum for the whole duration, shared out over the hits; the toxic case
            // takes the other overload, where v2 is a share of BaseAttraction for each hit.
            return add(HitDependent, 1, v5, v1, [=, this] { specialEffect_DamageOverTime(v3, v4, amount, false, 0); });
        case 1:  // rapid
            return add(HitDependent, float(amount), v5, v1, [=, this] {
                specialEffect_TemporaryIncreaseStatByPercentage(StatType::AttractionSpeed, v3, v4);
            });
        case 2:  // recoup
            return add(CritDependent, float(amount), 0, v1, [=, this] { specialEffect_DirectDamage(ToInt(v3)); });
        case 3:  // proc
            // Duration and cool-down are both ProcLasts, and the stack holds a single add.
            return add(HitDependent, float(amount), ProcLasts, v1,
                       [=, this] { specialEffect_TemporaryDamageAdd(ToInt(v3), ProcLasts, OwnAdd, 1); });
        case 4:  // spectacle
            return add(TimeDependent, float(ToInt(v4)), 0, 1, [=, this] { specialEffect_DirectDamage(amount); });
        case 5:  // toxic
            return add(HitDependent, 1, v4, v1, [=, this] { specialEffect_DamageOverTime(v3, v4, v2); });
        case 6:  // build-up
            return add(TimeDependent, v3, v3, 1, [=, this] {
                // NextHitOnly sets no timer: the boost waits in the list until Attack uses it up.
                specialEffect_TemporaryIncreaseStatByPercentage(StatType::BaseAttraction, v2, NextHitOnly);
            });
        case 7:  // vulnerable
            return add(CritDependent, 1, 0, v3, [=, this] { specialEffect_TemporaryDamageAdd(amount, v4, OwnAdd, 1); });
        case 8:  // ascension
            return add(CritDependent, 1, v5, v1, [=, this] { specialEffect_Ascension(amount, v3, v4); });
        case 9:  // no crit
            return add(NonCritDependent, 1, 0, v1, [=, this] { specialEffect_NoCrit(amount); });
        // An ID without a case leaves the alpaca without a special effect.
        default:
            return;
    }
}

void TradingElementContainer::SetEntityState(TradingEntityState state, float duration) {
    if (state == TradingEntityState::None) {
        m_sleepsUntil = m_isSlowUntil = 0;
        return;
    }
    double& end = state == TradingEntityState::Sleeping ? m_sleepsUntil : m_isSlowUntil;
    // A new state can lengthen the old one but not shorten it: slow until 20, another 2 seconds at
    // time 10 still ends at 20. Nothing has to run at the end, since State compares the times.
    end = std::max(end, m_match.CharmClock.Now() + double(duration));
    if (state == TradingEntityState::Sleeping)
        m_match.ShowEffect("FX_Useable_SleepingSand", m_position + engine::Vec3(0, 3, 0), duration);
}

TradingElementContainer::TradingEntityState TradingElementContainer::State() const {
    const double now = m_match.CharmClock.Now();
    // Sleep goes before slow motion when both are running.
    return now < m_sleepsUntil   ? TradingEntityState::Sleeping
           : now < m_isSlowUntil ? TradingEntityState::SlowMo
                                 : TradingEntityState::None;
}

void TradingElementContainer::AddTemporaryBuff_Speed(int speedIncrease, float duration) {
    m_hasRunningBuff = true;
    m_attackSpeed += speedIncrease;
    m_match.CharmClock.Later(duration, [=, this] {
        // The captured amount is taken off again, not a share of the speed at that time, so other
        // changes to m_attackSpeed in between survive.
        m_hasRunningBuff = false;
        m_attackSpeed -= speedIncrease;
    });
}

void TradingElementContainer::specialEffect_Ascension(int attractionAdd, float speedIncrease, float duration) {
    // The speed works as a factor on the interval, the attraction as a flat add to each hit.
    additionalSpeedIncreasement.push_back(speedIncrease);
    additionalAttraction.push_back(attractionAdd);
    m_match.CharmClock.Later(duration, [=, this] {
        RemoveOne(additionalAttraction, attractionAdd);
        RemoveOne(additionalSpeedIncreasement, speedIncrease);
    });
}

void TradingElementContainer::specialEffect_DirectDamage(int damage) {
    m_match.DoExternalDamageToCustomers(damage, CustomerBehaviour::DecidedSide(m_playerIdx), m_position);
}

void TradingElementContainer::specialEffect_DamageOverTime(float interval, float duration, int damage,
                                                           bool refreshCustomers, float delay) {
    // A sum of 80 over 4 seconds at an interval of 0.5 makes eight hits of 10.
    const int each = ToInt(float(damage) / (duration / interval));
    if (delay <= 0) return HitRepeatedly(interval, duration, each, refreshCustomers);
    m_match.CharmClock.Later(delay, [=, this] { HitRepeatedly(interval, duration, each, refreshCustomers); });
}

void TradingElementContainer::specialEffect_DamageOverTime(float interval, float duration, float percentage) {
    // Worked out once at the start, so later changes of BaseAttraction don't reach the running
    // hits. Even a tiny share does 1.
    const int each = std::max(1, ToInt(float(GetAttackValue(StatType::BaseAttraction)) * percentage));
    HitRepeatedly(interval, duration, each, false);
}

void TradingElementContainer::HitRepeatedly(float interval, float duration, int damage, bool refreshCustomers) {
    // The small add lifts a quotient that floating point left a hair under a whole number.
    int left = ToInt(duration / interval + 0.001f);
    const double start = m_match.CharmClock.Now();
    int done = 0;
    // The closure counts in its own copies of left and done, hence mutable; true keeps it running,
    // false ends it. Without refreshCustomers the hits belong to the guests of the start and stop
    // as soon as one of them leaves.
    m_match.CharmClock.Each([=, this, guests = m_match.attractionCustomers]() mutable {
        if (!refreshCustomers && !AreStillThere(guests, m_match.attractionCustomers)) return false;
        // Due times are measured from the start, so delays of single frames don't add up. With an
        // interval of 0.5 the first hit comes after 0.5, the next at 1.
        if (m_match.CharmClock.Now() - start < double(interval) * (done + 1)) return true;
        ++done;
        specialEffect_DirectDamage(damage);
        return --left > 0;
    });
}

void TradingElementContainer::specialEffect_TemporaryIncreaseStatByPercentage(StatType stat, float increase,
                                                                              float duration) {
    // Speed and base attraction have lists; for another stat the call does nothing. An increase is
    // a share: 0.35 becomes the factor 1.35, and -0.9 leaves a tenth.
    std::vector<float>* list = nullptr;
    if (stat == StatType::AttractionSpeed) list = &additionalSpeedIncreasement;
    if (stat == StatType::BaseAttraction)
        list =
            duration == NextHitOnly ? &additionalDamageBetweenHitIncreasement : &additionalDamageOverTimeIncreasement;
    if (!list) return;
    list->push_back(increase);
    if (duration != NextHitOnly) m_match.CharmClock.Later(duration, [=] { RemoveOne(*list, increase); });
}

void TradingElementContainer::specialEffect_TemporaryDamageAdd(int damageAdd, float duration, int key, int stackSize) {
    const auto known = additionalDamageOnHit.find(key);
    if (stackSize == 0 && known != additionalDamageOnHit.end()) return;
    auto& [count, sum] = additionalDamageOnHit[key];
    // A full stack takes no further add: with stackSize 1, a second call leaves count and sum as
    // they are.
    if (count + 1 <= stackSize) {
        ++count;
        sum += damageAdd;
    }
    const double end = m_match.CharmClock.Now() + double(duration);
    m_match.CharmClock.Each([=, this, guests = m_match.attractionCustomers] {
        if (m_match.CharmClock.Now() < end && AreStillThere(guests, m_match.attractionCustomers)) return true;
        // Looked up anew because another watch may have erased the key by now. The sum stays whole
        // until the count falls below 1.
        const auto stack = additionalDamageOnHit.find(key);
        if (stack != additionalDamageOnHit.end() && --stack->second.first < 1) additionalDamageOnHit.erase(stack);
        return false;
    });
}

}  // namespace tundrel
