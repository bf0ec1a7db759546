#include "ui/trading/match/bus_hint_viewer.h"

#include "data/trends.h"
#include "engine/scene/tween.h"
#include "engine/scene/type.h"
#include "trading/trading.h"

namespace tundrel {

using namespace engine;

static const KnownType<BusHintViewer> known("BusHintViewer");

void BusHintViewer::SetHint(int state) {
    constexpr CustomerTrend Hints[] = {CustomerTrend::NoSpecial, CustomerTrend::Entertainment, CustomerTrend::Conscious,
                                       CustomerTrend::Prestige, CustomerTrend::Boss};
    if (state == m_state) return;
    m_state = state;
    HintObject->SetActive(state > 0);
    if (state <= 0) return;
    HintImage->SetSprite(Trend::Of(Hints[state]).icon);
    HintObject->SetScale({1, 0, 1});
    Tween::ScaleY(*HintObject, 1, 0.25f).Ease(Ease::OutBack);
}

void BusHintViewer::Frame() {
    if (Trading::Instance && Trading::Instance->IsEndless()) SetHint(Trading::Instance->AnnouncedTrend());
}

}  // namespace tundrel
