/*
 * Decides when an effect fires, from counted hits or passed time, a cool-down and a draw. Each
 * TriggerEffect compares the statistics with those of the last check, so it needs regular calls
 * with running totals.
 */
#include "trading/booth/special_combat_effect.h"

#include <utility>

namespace tundrel {

SpecialCombatEffect::SpecialCombatEffect(CombatEffectType type, float conditionValue, std::function<void()> action,
                                         float coolDown, float triggerChance, double now)
    : combatEffectType(type),
      conditionValue(conditionValue),
      triggerChance(triggerChance),
      coolDown(coolDown),
      conditionTrackingValue(type == CombatEffectType::TimeDependent ? now : 0),
      combatEffectAction(std::move(action)) {}

void SpecialCombatEffect::TriggerEffect(const TradingStatistik& statistik, double now,
                                        const std::function<float()>& draw) {
    // While the cool-down runs, IsDue isn't asked, yet old moves on: hits in that time count for
    // nothing.
    const bool isDue = now - cooldownTimestamp > coolDown && IsDue(statistik, now);
    old = statistik;
    if (!isDue) return;
    cooldownTimestamp = now;
    // Count and cool-down start anew before the draw, so bad luck also costs the whole wait.
    conditionTrackingValue = combatEffectType == CombatEffectType::TimeDependent ? now : 0;
    if (draw() < triggerChance) combatEffectAction();
}

bool SpecialCombatEffect::IsDue(const TradingStatistik& statistik, double now) {
    const bool hasHit = statistik.AttackCount != old.AttackCount, hasCrit = statistik.CritCount != old.CritCount;
    switch (combatEffectType) {
        case CombatEffectType::TimeDependent:
            return now - conditionTrackingValue > conditionValue;
        case CombatEffectType::HitDependent:
            // One check adds 1 at most, however many guests were hit since the last one.
            conditionTrackingValue += hasHit;
            break;
        case CombatEffectType::CritDependent:
            conditionTrackingValue += hasCrit;
            break;
        case CombatEffectType::NonCritDependent:
            conditionTrackingValue += hasHit && !hasCrit;
            break;
    }
    return conditionTrackingValue >= conditionValue;
}

}  // namespace tundrel
