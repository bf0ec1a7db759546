#include <algorithm>
#include <array>

#include "data/trends.h"
#include "trading/match/trading_match.h"

/// Who comes to an ordinary match, and when.
namespace tundrel {

namespace {

struct Kind {
    const char* name;
    CustomerTrend trend;
    HumanType type;
};
constexpr std::array Kinds{Kind{"Customer", CustomerTrend::NoSpecial, HumanType::Ordinary},
                           Kind{"CustomerEnt", CustomerTrend::Entertainment, HumanType::Entertainment},
                           Kind{"CustomerCons", CustomerTrend::Conscious, HumanType::Green},
                           Kind{"CustomerPres", CustomerTrend::Prestige, HumanType::Prestige}};

}  // namespace

CustomerBehaviour& TradingMatch::SpawnCustomer(const std::string& name, engine::Vec3 at, int health) {
    std::shared_ptr<CustomerBehaviour> customer;
    const auto kind = std::ranges::find(Kinds, name, &Kind::name);
    if (kind == Kinds.end()) {
        auto boss = std::make_shared<CustomerBoss>(*this, name, at);
        boss->m_currentPlayerLifes = boss->m_currentEnemyLifes =
            IsEndless() ? endlessModeSetup.BossLifes : tradingSequence->RequiredCustomer;
        customer = std::move(boss);
    } else {
        customer = std::make_shared<CustomerStandard>(*this, name, at);
        customer->humanType = kind->type;
        customer->BonusType = Trend::Of(kind->trend).stat;
    }
    allCustomer.push_back(customer);
    startAreaHuman.push_back(customer);
    customer->InitCustomer(health);
    return *customer;
}

void TradingMatch::SpawnFirstCrowd() {
    m_areaSpace = luck.Range(4, 6);
    const int fewer = luck.Range(0, 2);
    const auto spawn = [&](const std::string& kind) {
        auto& customer = SpawnCustomer(kind, m_spawns.Next(luck)->position, tradingSequence->HumanHealth);
        customer.SpeedToInitialPos(false);
        CustomerCame(customer);
    };
    if (!tradingSequence->IsBossMission())
        for (int i = fewer; i < m_areaSpace; ++i) spawn(GetCustomerToSpawn());
    for (const auto& special : tradingSequence->spawnSets.specialSpawns)
        if (special.SpawnTimeInSec == 0 && !special.SpecialCustomer.empty()) spawn(special.SpecialCustomer);
    FlagHumanForAttraction();
}

void TradingMatch::StandardSpawnSequence() {
    const auto spawn = [&](const std::string& kind) {
        CustomerCame(SpawnCustomer(kind, m_spawns.Next(luck)->position, tradingSequence->HumanHealth));
    };
    if (passedSeconds == 0) return;  // all who come at the beginning are there
    for (const auto& special : tradingSequence->spawnSets.specialSpawns) {
        if (special.SpawnTimeInSec != passedSeconds || std::ranges::count(m_handledSpawns, special)) continue;
        m_handledSpawns.push_back(special);
        spawn(special.SpecialCustomer);
    }
    if (int(startAreaHuman.size()) < m_areaSpace && !tradingSequence->IsBossMission()) spawn(GetCustomerToSpawn());
}

/// The longer nobody of the mission's trend has come, the likelier the next one is.
std::string TradingMatch::GetCustomerToSpawn() {
    constexpr float DEFAULT_SPECIAL_SPAWN_PERCENTAGE = 0.5f, SPECIAL_SPAWN_PERCENTAGE_INCREMENT = 0.1f;
    if (luck.Range(0.0, 1.0) >= m_specialSpawnPercentage) {
        m_specialSpawnPercentage += SPECIAL_SPAWN_PERCENTAGE_INCREMENT;
        return Kinds[0].name;
    }
    const auto kind = std::ranges::find(Kinds, tradingSequence->customerTrend, &Kind::trend);
    if (kind == Kinds.begin() || kind == Kinds.end()) return Kinds[0].name;
    m_specialSpawnPercentage = DEFAULT_SPECIAL_SPAWN_PERCENTAGE;
    return kind->name;
}

void TradingMatch::FlagHumanForAttraction() {
    std::shared_ptr<CustomerBehaviour> next;
    float nearest = 0;
    for (const auto& customer : startAreaHuman) {
        if (customer->PickedForAttration) return;
        const float distance = glm::distance(customer->Position(), places.AttractionInitPos.position);
        if (next && distance > nearest) continue;
        next = customer;
        nearest = distance;
    }
    if (next) next->PickedForAttration = true;
}

}  // namespace tundrel
