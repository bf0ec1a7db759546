#pragma once

#include <map>
#include <memory>
#include <utility>
#include <vector>

#include "engine/base/math.h"
#include "engine/base/shared.h"
#include "items/combat_stats.h"
#include "trading/booth/special_combat_effect.h"
#include "trading/data/trading_balance_manager.h"

namespace tundrel {

class Alpaca;
class CustomerBehaviour;
class TradingMatch;

/// One who charms guests: an alpaca, a worker, or the booth itself.
class TradingElementContainer {
public:
    enum class TradingEntityType : int { Alpaca, Worker, Booth };
    enum class TradingEntityState : int { None, Sleeping, SlowMo };
    using Customers = std::vector<std::shared_ptr<CustomerBehaviour>>;
    using EntityDramaBehavior = TradingBalanceManager::EntityDramaBehavior;

    TradingElementContainer(TradingMatch& match, int playerIdx, TradingEntityType type, engine::Shared<Item> item,
                            uint level, const std::vector<CombatStat>& stats, engine::Vec3 position);

    void initTradingEntity();  ///< the match begins: the first hit comes one interval later
    void CalculateBoothDmgTick(const Customers& customers, float balancingModifier, EntityDramaBehavior drama);
    void ExecuteSpecialCombatEffects();

    TradingEntityType EntityType() const { return m_tradingEntityType; }
    TradingEntityState State() const;  ///< whoever sleeps isn't slow as well, but may be afterwards
    int PlayerIdx() const { return m_playerIdx; }
    uint ElementLevel() const { return m_elementLevel; }
    engine::Vec3 GetEntityWorldPos() const { return m_position; }
    const engine::Shared<Item>& Entity() const { return m_tradingEntity; }
    int GetAttackValue(StatType type) const;
    int AttackSpeed() const { return m_attackSpeed; }
    float Interval();                                   ///< seconds between two hits now
    double LastHit() const { return ElementTimeStep; }  ///< on the clock of charm
    bool HasRunningBuff() const { return m_hasRunningBuff; }

    TradingStatistik m_tradingStatistik;
    bool IsGolden = false;

    // --- What changes the hits for a while
    void SetEntityState(TradingEntityState state, float duration);  ///< nobody acts before the last one ends
    void AddTemporaryBuff_Speed(int speedIncrease, float duration);
    void specialEffect_NoCrit(int damageAdd) { additionalNoCritAttraction.push_back(damageAdd); }
    void specialEffect_Ascension(int attractionAdd, float speedIncrease, float duration);
    void specialEffect_DirectDamage(int damage);
    /// Spread over so many hits. Unless it follows new guests, it ends with those who are there now.
    void specialEffect_DamageOverTime(float interval, float duration, int damage, bool refreshCustomers, float delay);
    void specialEffect_DamageOverTime(float interval, float duration, float percentage);
    void specialEffect_TemporaryIncreaseStatByPercentage(StatType stat, float increase, float duration);
    void specialEffect_TemporaryDamageAdd(int damageAdd, float duration, int key, int stackSize);

    static constexpr float NextHitOnly = -1;  ///< a duration

private:
    void initSpecialEffects(const Alpaca& alpaca);
    void Attack(const std::shared_ptr<CustomerBehaviour>& customer, bool isCrit, float interval,
                float balancingModifier, EntityDramaBehavior drama);
    int AttractionFor(StatType bonusType) const;
    int DisplayType(StatType bonusType) const;
    int CalcDamageWithMinMax(int attack, int def, bool isCrit);
    int DamageAdds() const;
    float GetSpecialCombatEffect_SpeedUpMultiplier() const;
    float GetSpecialCombatEffect_DamageUpMultiplier() const;
    void HitRepeatedly(float interval, float duration, int damage, bool refreshCustomers);

    TradingMatch& m_match;
    int m_playerIdx;
    TradingEntityType m_tradingEntityType;
    engine::Shared<Item> m_tradingEntity;
    uint m_elementLevel;
    engine::Vec3 m_position;

    CombatStatContainer AttackStats;
    int m_critValue = 0, m_critBonusValue = 0, m_attackSpeed = 0, m_attractionBonus = 0;
    double ElementTimeStep = 0;  // of the last hit
    double m_sleepsUntil = 0, m_isSlowUntil = 0;
    std::pair<int, float> m_plainInterval{-1, 0};  // that of the present speed
    std::vector<SpecialCombatEffect> m_specialCombatEffects;
    std::vector<float> additionalSpeedIncreasement;
    std::vector<int> additionalAttraction, additionalNoCritAttraction;
    std::vector<float> additionalDamageBetweenHitIncreasement, additionalDamageOverTimeIncreasement;
    std::map<int, std::pair<int, int>> additionalDamageOnHit;  // by effect: how often, and how much in all
    bool m_hasRunningBuff = false;
};

}  // namespace tundrel
