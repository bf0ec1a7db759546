#include "engine/scene/tween.h"

#include <cmath>
#include <stdexcept>

#include "engine/scene/tween_state.h"

namespace engine {

namespace {

using detail::Track;

float Power(float share, int power) { return std::pow(share, float(power)); }

/// From the way in follow the way out and the one with both.
template <class In>
float Out(In in, float share) {
    return 1 - in(1 - share);
}
template <class In>
float InOut(In in, float share) {
    return share < 0.5f ? in(share * 2) / 2 : 1 - in(2 - share * 2) / 2;
}

struct JumpTrack : Track {
    JumpTrack(Object& object, Vec3 to, float height, int hops) : object(&object), to(to), height(height), hops(hops) {}
    const Referable* Target() const override { return object.Get(); }
    void Begin(bool relative) override {
        from = object->Position();
        if (relative) to += from;
    }
    void Apply(float share, float eased) override {
        float hop = share * float(hops);
        hop -= std::floor(hop);
        object->SetPosition(Mix(from, to, eased) + Vec3(0, height * 4 * hop * (1 - hop), 0));
    }
    Ref<Object> object;
    Vec3 from{0}, to;
    float height;
    int hops;
};

struct ShakeTrack : Track {
    ShakeTrack(Object& object, Vec3 strength, float seconds, Shaking how, bool turns)
        : object(&object),
          strength(strength),
          how(how),
          turns(turns),
          swings(std::max(1.0f, seconds * float(how.perSecond))) {}

    const Referable* Target() const override { return object.Get(); }
    void Begin(bool) override {
        position = object->Position();
        rotation = object->Rotation();
    }
    void Apply(float share, float) override {
        float at = share * swings;
        int last = int(at);
        float between = Eased(Ease::InOutSine, at - float(last));
        Vec3 offset = share >= 1 ? Vec3(0) : Mix(Swing(last), Swing(last + 1), between) * (how.fades ? 1 - share : 1);
        if (turns)
            object->SetRotation(rotation * Quat(glm::radians(offset)));
        else
            object->SetPosition(position + offset);
    }
    /// Back and forth along a line that turns by chance. The game's own luck must not depend on what is shown, so the
    /// angles come from the number of the swing.
    Vec3 Swing(int index) const {
        if (index == 0 || float(index) >= swings) return Vec3(0);
        float noise = std::sin(float(index) * 12.9898f) * 43758.547f;
        noise = (noise - std::floor(noise)) * 2 - 1;
        float angle = glm::radians(float(index % 2) * 180 + noise * how.randomness);
        return strength * Vec3(std::cos(angle), std::sin(angle), std::cos(angle));
    }
    Ref<Object> object;
    Vec3 strength;
    Shaking how;
    bool turns;
    float swings;
    Vec3 position{0};
    Quat rotation{1, 0, 0, 0};
};

/// One of the three numbers of a position or a scale, whatever happens to the others meanwhile.
template <class Get, class Set>
Tween MoveAxis(Object& object, int axis, float to, float seconds, Get get, Set set) {
    return Tween::Of(
        object, [=](Object& moved) { return (moved.*get)()[axis]; },
        [=](Object& moved, float value) {
            Vec3 all = (moved.*get)();
            all[axis] = value;
            (moved.*set)(all);
        },
        to, seconds);
}

}  // namespace

float Eased(Ease ease, float t) {
    auto sine = [](float t) { return 1 - std::cos(t * 1.57079633f); };
    auto quad = [](float t) { return t * t; };
    auto cubic = [](float t) { return Power(t, 3); };
    auto quart = [](float t) { return Power(t, 4); };
    auto back = [](float t) { return t * t * (2.70158f * t - 1.70158f); };
    switch (ease) {
        case Ease::Linear:
            return t;
        case Ease::InSine:
            return sine(t);
        case Ease::OutSine:
            return Out(sine, t);
        case Ease::InOutSine:
            return InOut(sine, t);
        case Ease::InQuad:
            return quad(t);
        case Ease::OutQuad:
            return Out(quad, t);
        case Ease::InOutQuad:
            return InOut(quad, t);
        case Ease::InCubic:
            return cubic(t);
        case Ease::OutCubic:
            return Out(cubic, t);
        case Ease::InOutCubic:
            return InOut(cubic, t);
        case Ease::InQuart:
            return quart(t);
        case Ease::OutQuart:
            return Out(quart, t);
        case Ease::InOutQuart:
            return InOut(quart, t);
        case Ease::InBack:
            return back(t);
        case Ease::OutBack:
            return Out(back, t);
        case Ease::InOutBack:
            return InOut(back, t);
    }
    return t;
}

Tween Tween::Make(std::unique_ptr<Track> track, float seconds) {
    Tween tween;
    tween.m_state = std::make_shared<detail::TweenState>();
    tween.m_state->track = std::move(track);
    tween.m_state->length = std::max(seconds, 0.0f);
    tweens::Add(tween.m_state);
    return tween;
}

Tween Tween::Move(Object& object, Vec3 to, float seconds) {
    return Of(object, &Object::Position, &Object::SetPosition, to, seconds);
}
Tween Tween::MoveWorld(Object& object, Vec3 to, float seconds) {
    return Of(object, &Object::WorldPosition, &Object::SetWorldPosition, to, seconds);
}
Tween Tween::MoveX(Object& object, float to, float seconds) {
    return MoveAxis(object, 0, to, seconds, &Object::Position, &Object::SetPosition);
}
Tween Tween::MoveY(Object& object, float to, float seconds) {
    return MoveAxis(object, 1, to, seconds, &Object::Position, &Object::SetPosition);
}
Tween Tween::Scale(Object& object, Vec3 to, float seconds) {
    return Of(object, &Object::Scale, &Object::SetScale, to, seconds);
}
Tween Tween::ScaleX(Object& object, float to, float seconds) {
    return MoveAxis(object, 0, to, seconds, &Object::Scale, &Object::SetScale);
}
Tween Tween::ScaleY(Object& object, float to, float seconds) {
    return MoveAxis(object, 1, to, seconds, &Object::Scale, &Object::SetScale);
}
Tween Tween::Rotate(Object& object, Quat to, float seconds) {
    return Of(object, &Object::Rotation, &Object::SetRotation, to, seconds);
}
Tween Tween::Turn(Object& object, float degrees, float seconds) {
    auto angle = [](Object& turned) { return glm::degrees(2 * std::atan2(turned.Rotation().z, turned.Rotation().w)); };
    return Of(object, angle, &Object::SetRotationZ, degrees, seconds);
}
Tween Tween::Jump(Object& object, Vec3 to, float height, float seconds, int hops) {
    return Make(std::make_unique<JumpTrack>(object, to, height, hops), seconds).Ease(engine::Ease::Linear);
}
Tween Tween::Shake(Object& object, Vec3 strength, float seconds, Shaking how) {
    return Make(std::make_unique<ShakeTrack>(object, strength, seconds, how, false), seconds);
}
Tween Tween::ShakeRotation(Object& object, Vec3 degrees, float seconds, Shaking how) {
    return Make(std::make_unique<ShakeTrack>(object, degrees, seconds, how, true), seconds);
}

Tween Tween::Call(std::function<void()> call) { return Make(nullptr, 0).OnEnd(std::move(call)); }
Tween Tween::Sequence() { return Make(nullptr, 0); }

detail::TweenState& Tween::State() const {
    if (!m_state) throw std::logic_error("there is no tween");
    return *m_state;
}

Tween& Tween::Append(Tween next) { return Insert(State().length, std::move(next)); }
Tween& Tween::Join(Tween beside) {
    return Insert(State().parts.empty() ? 0 : State().parts.back().start, std::move(beside));
}
Tween& Tween::Insert(double second, Tween tween) {
    auto& part = tween.State();
    part.isPart = true;
    State().length = std::max(State().length, second + part.Total());
    State().parts.push_back({second, std::move(tween.m_state)});
    return *this;
}
Tween& Tween::Interval(float seconds) {
    State().length += seconds;
    return *this;
}

Tween& Tween::Ease(engine::Ease ease) {
    State().ease = ease;
    State().curve = {};
    return *this;
}
Tween& Tween::Ease(Curve curve) {
    State().curve = std::move(curve);
    return *this;
}
Tween& Tween::Relative() {
    State().relative = true;
    return *this;
}
Tween& Tween::Delay(float seconds) {
    State().delay = seconds;
    return *this;
}
Tween& Tween::RealTime() {
    State().realTime = true;
    return *this;
}
Tween& Tween::Loop(int times) {
    State().loops = times;
    return *this;
}
Tween& Tween::LoopForthAndBack(int times) {
    State().forthAndBack = true;
    return Loop(times);
}
Tween& Tween::With(const Referable& owner) {
    State().owner = &owner;
    State().hasOwner = true;
    return *this;
}
Tween& Tween::OnPass(std::function<void()> call) {
    State().onPass.push_back(std::move(call));
    return *this;
}
Tween& Tween::OnEnd(std::function<void()> call) {
    State().onEnd.push_back(std::move(call));
    return *this;
}

bool Tween::IsPlaying() const { return m_state && !m_state->isOver; }

void Tween::Kill() {
    if (m_state) m_state->End();
}

void Tween::Complete() {
    if (!IsPlaying()) return;
    auto state = m_state;
    if (std::isinf(state->Total()) || std::isinf(state->length))
        state->Rewind();
    else
        state->Go(state->Total(), detail::TweenState::Voice::Silent);
    state->End();
}

void Tween::KillAll(const Referable& target) { tweens::KillAll(target); }
bool Tween::IsAnyOn(const Referable& target) { return tweens::IsAnyOn(target); }

}  // namespace engine
