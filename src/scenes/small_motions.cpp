#include "scenes/small_motions.h"

#include "engine/base/clock.h"
#include "engine/base/random.h"
#include "engine/scene/type.h"

namespace tundrel {

using namespace engine;

static const KnownType<WorldSpaceAnimation> knownPop;
static const KnownType<ParticleSystemFollowTarget> knownPull;

void WorldSpaceAnimation::Created() { originScale = object().Scale(); }

void WorldSpaceAnimation::Shown() { Start(Pop()); }

Routine WorldSpaceAnimation::Pop() {
    if (useRandomEnableOffset) co_await Seconds(random::Range(0.0f, 1.0f));
    for (float time = 0; time < Duration; co_await NextFrame()) {
        time = std::min(time + clock::Delta(), Duration);
        const float share = time / Duration, scale = ScaleCurve.IsEmpty() ? 1 : ScaleCurve.At(share);
        if (!RotationCurve.IsEmpty()) object().SetRotationZ(RotationCurve.At(share));
        object().SetScale(originScale * Vec3(scale, scale, 1));
    }
}

void ParticleSystemFollowTarget::Frame() {
    constexpr float Arrived = 0.1f;
    const auto particles = object().Get<ParticleSystem>();
    if (!particles) return;
    const Vec3 target = particles->StaysInWorld ? Target : Target - object().WorldPosition();
    for (auto& particle : particles->Particles()) {
        const Vec3 way = target - particle.position;  // its length is the distance: the pull grows with it
        if (glm::length(way) < Arrived) particle.remaining = 0;
        particle.velocity = way * (particle.lifetime - particle.remaining) * forceMultiplyer;
    }
}

}  // namespace tundrel
