#include "trading/stage/match_light.h"

#include <algorithm>

#include "engine/base/clock.h"
#include "engine/scene/type.h"
#include "trading/trading.h"

namespace tundrel {

static const engine::KnownType<MatchLight> known;

static float Towards(float now, float wanted, float step) { return now + std::clamp(wanted - now, -step, step); }

void MatchLight::Frame() {
    constexpr float Evening = 0.12f, LateEvening = 0.2f, TillEvening = 0.35f;
    constexpr float SlidesPerSecond = 9;                       // to the alpacas in less than a third of one
    constexpr int BeforeBooths = -730, BehindWaiting = -4500;  // guests on the hill walk through the light
    const auto match = Trading::Instance;
    if (!match || !match->tradingSequence) return;
    const int decides = match->tradingSequence->RequiredCustomer - 1;
    const bool isLast = !match->IsEndless() && decides > 0 &&
                        std::max(match->PlayerBooth.WonCustomer, match->EnemyBooth.WonCustomer) >= decides;
    const bool isOn = match->IsRunning() || match->runningSimulationComplete;
    const float wanted = !isOn || match->IsDecided() ? 0 : isLast ? LateEvening : Evening;
    const float seconds = engine::clock::UnscaledDelta();
    m_lamp->SetActive(isOn);
    float& darkness = m_evening->Tint.a;
    darkness = Towards(darkness, wanted, seconds * Evening / TillEvening);
    const auto& guests = match->attractionCustomers;
    const bool isBoss = !guests.empty() && guests.front()->BossNumber() != 0;  // he walks about
    const float over = match->ActingHero ? match->ActingHero->GetEntityWorldPos().x
                       : isBoss          ? match->places.OnHisWay(guests.front()->Position()).position.x
                                         : 0;
    const engine::Vec3 at = m_lamp->Position();
    m_lamp->SetPosition({Towards(at.x, over, seconds * SlidesPerSecond), at.y, at.z});
    m_lamp->Get<engine::SpriteRenderer>()->Order = match->ActingHero ? BeforeBooths : BehindWaiting;
}

}  // namespace tundrel
