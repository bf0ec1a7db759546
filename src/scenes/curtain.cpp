#include "scenes/curtain.h"

#include "engine/scene/tween.h"
#include "engine/scene/type.h"

namespace tundrel {

using namespace engine;

static const KnownType<Curtain> known;

void Curtain::Hidden() {
    for (const auto& half : {m_left, m_right}) {
        Tween::KillAll(*half);
        half->SetScale(Vec3(1));
    }
}

void Curtain::Open(float gathered) {
    for (const auto& half : {m_left, m_right})
        Tween::ScaleX(*half, gathered, OpenSeconds).Ease(Ease::InOutQuad).RealTime();
}

void Curtain::Close() {
    for (const auto& half : {m_left, m_right}) {
        half->SetScale({0.01f, 1, 1});
        Tween::ScaleX(*half, 1, CloseSeconds).Ease(Ease::InOutSine).RealTime();
    }
}

}  // namespace tundrel
