#pragma once

#include <map>
#include <string>
#include <vector>

#include "engine/base/shared.h"
#include "trading/booth/trading_element_container.h"
#include "trading/data/trading_sequence.h"
#include "trading/match/match_places.h"

namespace tundrel {

class Booth;
class Worker;

/// Heroes whose gift changes a match, by their index.
enum class HeroAbility : int { Robot = 4, Angel = 5, Devil = 6, Vampire = 9 };

/// The booth of one side: who stands there, what they sell, and whom they have won.
class TradingShop {
public:
    using TradingPoduct = tundrel::TradingPoduct;
    using TradingStatistik = tundrel::TradingStatistik;
    using SpecialCombatEffect = tundrel::SpecialCombatEffect;
    using Entities = std::vector<engine::Shared<TradingElementContainer>>;

    TradingShop(TradingMatch& match, int playerIdx);

    void BoothInit(const TradingSet& tradingSet);
    void initTradingShopEntities();
    void CalculateEntityDmgTick(const TradingElementContainer::Customers& customers,
                                TradingBalanceManager::EntityDramaBehavior drama, float balancingModifier);
    void ExecuteSpecialCombatEffects();
    Entities GetTradingEntity(TradingElementContainer::TradingEntityType type) const;

    int PlayerIdx() const { return m_playerIdx; }
    int WonCustomer = 0;  ///< the points of this side
    void wonCustomerLogic() { ++WonCustomer; }
    std::map<StatType, int> Fans;  ///< who of them fell for what; whoever falls for nothing special is no fan
    const Place* NextBoothslot();
    void ShoppingAction(CustomerBehaviour& customer, bool shopAll);

    engine::Shared<Booth> usedbooth;
    std::vector<engine::Shared<Alpaca>> alpacas;
    std::vector<engine::Shared<Worker>> workers;
    std::vector<TradingPoduct> tradingPoducts;
    Entities tradingElementContainers;  ///< the booth first, then alpacas, then workers

    // --- Tools of the action bar
    void useUseable(const std::string& name);  ///< an unknown name does nothing
    void useConfetti();
    void useMegaphone();
    void useRainCloud();
    void useSleepingPowder();
    void useTreats();
    void SetRandomAlpacaAsleep(float seconds);
    void ApplySpeedBuff(int percent, float duration);
    bool HasRunningBuff() const;

    // --- Heroes
    std::vector<int> heroIndicies;
    bool hasUsedAngelAbility = false, hasUsedDevilAbility = false;  ///< once in a match
    bool HasHero(HeroAbility hero) const;
    bool HasAngelHero() const { return HasHero(HeroAbility::Angel); }
    int GetHeroIdx(HeroAbility hero) const;  ///< which alpaca it is; -1, and a line in the log, without one
    int GetAngelHeroIdx() const { return GetHeroIdx(HeroAbility::Angel); }
    int GetDevilHeroIdx() const { return GetHeroIdx(HeroAbility::Devil); }
    void useAlpacaAbility(int alpaca, HeroAbility ability);
    void useSaltoAbility(int alpaca);
    void SetAllTradingElementsSlowMo(const Entities& exceptThese, float seconds);

private:
    using EntityType = TradingElementContainer::TradingEntityType;

    void SetBooth();
    void SetProducts();
    TradingShop& Other() const;
    engine::Shared<TradingElementContainer> First(EntityType type) const;  ///< none without one
    void ShowEffect(const char* tag, EntityType over, engine::Vec3 offset, float seconds) const;
    void LowerAttraction(float share, float seconds);

    TradingMatch& m_match;
    int m_playerIdx;
    PlaceCycle m_boothPoints;
};

}  // namespace tundrel
