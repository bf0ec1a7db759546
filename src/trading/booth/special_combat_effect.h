#pragma once

#include <functional>

namespace tundrel {

struct TradingStatistik {
    int AttackCount = 0, CritCount = 0, SoldWareCount = 0;
};

/// Something that happens now and then while somebody charms guests: after so many hits, or after some time.
class SpecialCombatEffect {
public:
    enum class CombatEffectType : int { TimeDependent, HitDependent, CritDependent, NonCritDependent };

    SpecialCombatEffect(CombatEffectType type, float conditionValue, std::function<void()> action, float coolDown,
                        float triggerChance, double now);

    /// Counts what is new since the last check. `draw` gives a fraction of chance.
    void TriggerEffect(const TradingStatistik& statistik, double now, const std::function<float()>& draw);

private:
    bool IsDue(const TradingStatistik& statistik, double now);

    CombatEffectType combatEffectType;
    float conditionValue, triggerChance, coolDown;
    double cooldownTimestamp = -100;
    double conditionTrackingValue;  // the last time, or how many so far
    std::function<void()> combatEffectAction;
    TradingStatistik old;
};

}  // namespace tundrel
