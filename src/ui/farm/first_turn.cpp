#include "ui/farm/first_turn.h"

#include "engine/scene/tween.h"
#include "engine/scene/type.h"
#include "engine/scene/world.h"
#include "online/google_mobile_ads_manager.h"

namespace tundrel {

using namespace engine;

static const KnownType<FirstTurn> known;

static bool s_hasTurned = false;
static const world::OnReset onReset([] { s_hasTurned = false; });

void FirstTurn::Shown() {
    constexpr float Later = 1.5f;
    if (s_hasTurned || GoogleMobileAdsManager::Instance->GetSpinningWheelCount(false) > 0) return;
    After(Later, [this] { Turn(); }, "turn");
}

void FirstTurn::Turn() {
    constexpr float Degrees = -720, Seconds = 2.4f;
    if (!object().IsActive()) return;
    s_hasTurned = true;
    m_disc->SetActive(true);
    m_disc->SetRotationZ(0);
    Tween::Turn(*m_disc, Degrees, Seconds).Ease(Ease::OutCubic).OnEnd([disc = m_disc] {
        if (disc) disc->SetActive(false);
    });
}

}  // namespace tundrel
