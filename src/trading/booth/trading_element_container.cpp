/*
 * Lets one element of a booth charm guests at its own pace. The constructor sorts its stats,
 * initTradingEntity starts its clock and effects, and then CalculateBoothDmgTick waits for the
 * interval and sends an Attack to each guest. Attacks count themselves in m_tradingStatistik,
 * which ExecuteSpecialCombatEffects checks; the effects fill the lists that later attacks and
 * intervals read.
 */
#include "trading/booth/trading_element_container.h"

#include <algorithm>
#include <cmath>

#include "engine/base/numbers.h"
#include "items/kinds/alpaca.h"
#include "items/kinds/booth.h"
#include "trading/match/trading_match.h"

namespace tundrel {

using engine::ToInt;

TradingElementContainer::TradingElementContainer(TradingMatch& match, int playerIdx, TradingEntityType type,
                                                 engine::Shared<Item> item, uint level,
                                                 const std::vector<CombatStat>& stats, engine::Vec3 position)
    : m_match(match),
      m_playerIdx(playerIdx),
      m_tradingEntityType(type),
      m_tradingEntity(std::move(item)),
      m_elementLevel(level),
      m_position(position) {
    // Crit, speed and bonus stats are summed apart because formulas turn them into percentages or
    // an interval with the element's level. The rest goes to AttackStats, where GetAttackValue
    // finds it.
    for (const CombatStat& stat : stats) {
        if (stat.Key == StatType::CriticalAttractionChance)
            m_critValue += stat.Value;
        else if (stat.Key == StatType::CriticalAttractionBonus)
            m_critBonusValue += stat.Value;
        else if (stat.Key == StatType::AttractionSpeed)
            m_attackSpeed += stat.Value;
        else if (stat.Key == StatType::AttractionBonus)
            m_attractionBonus += stat.Value;
        else
            AttackStats.AddCombatStat(stat);
    }
}

void TradingElementContainer::initTradingEntity() {
    // The first hit waits a full interval from here. A second call would add the alpaca's effects
    // once more.
    ElementTimeStep = m_match.CharmClock.Now();
    if (const auto alpaca = engine::Cast<Alpaca>(m_tradingEntity)) initSpecialEffects(*alpaca);
}

void TradingElementContainer::ExecuteSpecialCombatEffects() {
    for (auto& effect : m_specialCombatEffects)
        effect.TriggerEffect(m_tradingStatistik, m_match.CharmClock.Now(),
                             [this] { return m_match.luck.Range(0.0, 1.0); });
}

int TradingElementContainer::GetAttackValue(StatType type) const {
    const auto found = std::ranges::find(AttackStats.combatStats, type, &CombatStat::Key);
    // A stat the element doesn't have counts as 0.
    return found == AttackStats.combatStats.end() ? 0 : found->Value;
}

float TradingElementContainer::Interval() {
    // The plain interval is worked out anew only when the speed has changed, as by a buff. The
    // multiplier stays out of the stored value because its list changes on its own.
    if (m_plainInterval.first != m_attackSpeed)
        m_plainInterval = {m_attackSpeed,
                           CombatStatContainer::GetAttackSpeedIntervall(float(m_attackSpeed), m_elementLevel)};
    return m_plainInterval.second * GetSpecialCombatEffect_SpeedUpMultiplier();
}

// --- A hit

void TradingElementContainer::CalculateBoothDmgTick(const Customers& customers, float balancingModifier,
                                                    EntityDramaBehavior drama) {
    // Sleep and slow motion both stop the hits but leave ElementTimeStep alone, so an element
    // whose interval has passed meanwhile can hit in its first tick afterwards.
    if (State() != TradingEntityState::None) return;
    const float interval = Interval();
    if (m_match.CharmClock.Now() - ElementTimeStep <= interval) return;
    ElementTimeStep = m_match.CharmClock.Now();
    // One draw for the whole tick: either every guest gets a crit or none does.
    const bool isCrit =
        m_match.luck.Range(0.0, 1.0) < CombatStatContainer::GetCritPercentage(m_critValue, m_elementLevel);
    for (const auto& customer : customers) Attack(customer, isCrit, interval, balancingModifier, drama);
}

void TradingElementContainer::Attack(const std::shared_ptr<CustomerBehaviour>& customer, bool isCrit, float interval,
                                     float balancingModifier, EntityDramaBehavior drama) {
    constexpr float TriesToWin = 1.4f, TriesToLoose = 0.75f, CoolnessPerSecond = 0.5f;
    const int attack = AttractionFor(customer->BonusType);
    const int hit = CalcDamageWithMinMax(attack, customer->DefStat, isCrit);
    const int bonus =
        ToInt(CombatStatContainer::GetAttractionBonusPercentage(m_attractionBonus, m_elementLevel) * float(attack));
    // Boosts multiply hit and bonus, but not the flat adds further down. With hit and bonus at
    // 100, a boost of 0.5 gives 150, adds of 10 make 160, a balancingModifier of 0.5 halves that
    // to 80, and TryLoose leaves 60.
    int damage = ToInt(GetSpecialCombatEffect_DamageUpMultiplier() * float(hit + bonus));
    additionalDamageBetweenHitIncreasement.clear();  // spent by the first guest
    // Emptied before DamageAdds reads it, so the crit itself gets nothing from this list.
    if (isCrit) additionalNoCritAttraction.clear();
    if (IsGolden) damage = ToInt(float(damage) * Booth::GoldenMultiplier);

    // Coolness is paid by time, not by hit: a value of 10 gives 5 for each second of the interval,
    // so a quicker element gets less per hit.
    damage += DamageAdds() + ToInt(interval * CoolnessPerSecond * float(GetAttackValue(StatType::Coolness)));
    if (damage == 0) damage = 1;
    damage = ToInt((1 - balancingModifier) * float(damage));
    if (drama == EntityDramaBehavior::TryWin) damage = ToInt(float(damage) * TriesToWin);
    if (drama == EntityDramaBehavior::TryLoose || drama == EntityDramaBehavior::MustLoose)
        damage = ToInt(float(damage) * TriesToLoose);
    customer->DoDamage(damage, CustomerBehaviour::DecidedSide(m_playerIdx), isCrit, DisplayType(customer->BonusType),
                       m_position, drama == EntityDramaBehavior::MustLoose, false);
}

/// Plain charm always counts, that of a trend only with its friends, or with everybody who is in a boosted trend.
int TradingElementContainer::AttractionFor(StatType bonusType) const {
    // With 50 base, 30 prestige and 20 conscious, a prestige guest meets 80; if prestige is the
    // boosted trend of an endless match, he meets 100.
    const bool isBoosted = m_match.IsEndless() && bonusType != StatType::None && bonusType == m_match.BostetTrend;
    int sum = GetAttackValue(StatType::BaseAttraction);
    for (const StatType trend :
         {StatType::PrestigeAttraction, StatType::ConsciousAttraction, StatType::EntertainmentAttraction})
        if (trend == bonusType || isBoosted) sum += GetAttackValue(trend);
    return sum;
}

int TradingElementContainer::DisplayType(StatType bonusType) const {
    const bool isBoosted = m_match.IsEndless() && bonusType == m_match.BostetTrend;
    // A trend shows when the element has some of it or when it is the boosted one.
    if (GetAttackValue(bonusType) < 1 && !isBoosted) return 0;
    return bonusType == StatType::PrestigeAttraction        ? 3
           : bonusType == StatType::EntertainmentAttraction ? 2
           : bonusType == StatType::ConsciousAttraction     ? 1
                                                            : 0;
}

int TradingElementContainer::CalcDamageWithMinMax(int attack, int def, bool isCrit) {
    constexpr float Least = 0.9f, Most = 1.1f;
    // Counted before the defence is checked: a hit that does nothing still moves hit-dependent
    // effects on, while a crit counts only if it gets through.
    ++m_tradingStatistik.AttackCount;
    if (attack - def < 1) return 0;
    const int whole = attack / (attack + def);
    const float low = float(attack - def) * float(std::abs(whole)) * Least, high = float(attack - def) * Most;
    if (!isCrit) return m_match.luck.RangeInclusive(ToInt(low), ToInt(high));
    ++m_tradingStatistik.CritCount;
    return ToInt(m_match.luck.Range(double(low), double(high + 1)) *
                 CombatStatContainer::GetCritBonusPercentage(m_critBonusValue, m_elementLevel));
}

int TradingElementContainer::DamageAdds() const {
    int sum = 0;
    // The pair holds count and sum; the sum is already the total of its stack.
    for (const auto& [key, stack] : additionalDamageOnHit) sum += stack.second;
    for (const int add : additionalAttraction) sum += add;
    for (const int add : additionalNoCritAttraction) sum += add;
    return sum;
}

float TradingElementContainer::GetSpecialCombatEffect_SpeedUpMultiplier() const {
    constexpr float Fastest = 0.25f;
    float speed = 1;
    for (const float increase : additionalSpeedIncreasement) speed *= 1 + increase;
    // The interval shrinks to a quarter at most, four times the pace. Increases of 0.5 and 1
    // multiply to 3 and leave a third of it.
    return std::max(Fastest, 1 / speed);
}

float TradingElementContainer::GetSpecialCombatEffect_DamageUpMultiplier() const {
    float product = 1;
    // Timed and next-hit boosts multiply each other: 0.5 and -0.9 give 1.5 times 0.1, so 0.15.
    for (const float increase : additionalDamageOverTimeIncreasement) product *= 1 + increase;
    for (const float increase : additionalDamageBetweenHitIncreasement) product *= 1 + increase;
    return product;
}

}  // namespace tundrel
