#pragma once

#include "engine/base/curve.h"
#include "engine/render/particles.h"

/// Motions that layouts of the world switch on by a line.
namespace tundrel {

/// Pops up whenever it is shown: `<WorldSpaceAnimation scaleCurve="0:0; 0.7:1.2; 1:1"/>`.
class WorldSpaceAnimation : public engine::Component {
private:
    void Created() override;
    void Shown() override;
    engine::Routine Pop();

    engine::Vec3 originScale{1};
    engine::Curve ScaleCurve, RotationCurve;  // from 0 to 1; the second one in degrees
    float Duration = 0.5f;
    bool useRandomEnableOffset = false;  // many of them don't pop all at once
    BOOST_DESCRIBE_CLASS(WorldSpaceAnimation, (engine::Component), (), (),
                         (ScaleCurve, RotationCurve, Duration, useRandomEnableOffset))
};

/// Draws the particles beside it to a place: the older they are, the harder.
class ParticleSystemFollowTarget : public engine::Component {
public:
    void initParticleFollow(engine::Vec3 target) { Target = target; }

private:
    void Frame() override;

    engine::Vec3 Target{0};
    float forceMultiplyer = 10;
    BOOST_DESCRIBE_CLASS(ParticleSystemFollowTarget, (engine::Component), (), (), (Target, forceMultiplyer))
};

}  // namespace tundrel
