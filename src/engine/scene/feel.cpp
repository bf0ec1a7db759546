#include "engine/scene/feel.h"

#include <algorithm>
#include <vector>

namespace engine::feel {

namespace {

struct Playing {
    Ref<Object> thing;
    Tween word;
};
std::vector<Playing> playing;

Tween Say(Object& thing, Tween word) {
    playing.push_back({&thing, word});
    return word;
}

Tween Touch(Object& thing, Vec3 size, float strength = 1) {
    const auto pressed = [&](float wide, float high) {
        return size * Vec3(1 + (wide - 1) * strength, 1 + (high - 1) * strength, 1);
    };
    return Tween::Sequence()
        .Append(Tween::Scale(thing, pressed(1.08f, 0.9f), 0.06f))
        .Append(Tween::Scale(thing, pressed(0.97f, 1.04f), 0.1f).Ease(Ease::InOutSine))
        .Append(Tween::Scale(thing, size, 0.12f).Ease(Ease::InOutSine));
}

}  // namespace

void Rest(Object& thing) {
    std::erase_if(playing, [&](Playing& now) {
        if (now.thing && now.thing.operator->() == &thing) now.word.Complete();
        return !now.thing || !now.word.IsPlaying();
    });
}

Tween Squash(Object& thing, float strength) {
    Rest(thing);
    return Say(thing, Touch(thing, thing.Scale(), strength));
}

Tween Land(Object& thing, Vec3 from, std::function<void()> touches, float strength) {
    constexpr float Shortest = 0.14f, Longest = 0.3f, Start = 0.12f, PerUnit = 0.02f;
    Rest(thing);
    const Vec3 rest = thing.Position();
    const float seconds = std::clamp(Start + PerUnit * glm::distance(from, rest), Shortest, Longest);
    thing.SetPosition(from);
    return Say(thing, Tween::Sequence()
                          .Append(Tween::Move(thing, rest, seconds).Ease(Ease::InQuad))
                          .Append(Tween::Call(touches ? std::move(touches) : [] {}))
                          .Append(Touch(thing, thing.Scale(), strength)));
}

Tween Hop(Object& thing, float height) {
    constexpr float HalfInAir = 0.13f;
    Rest(thing);
    const Vec3 size = thing.Scale();
    const float ground = thing.Position().y;
    return Say(thing, Tween::Sequence()
                          .Append(Tween::Scale(thing, size * Vec3(1.06f, 0.92f, 1), 0.07f))
                          .Append(Tween::MoveY(thing, ground + height, HalfInAir))
                          .Join(Tween::Scale(thing, size * Vec3(0.97f, 1.05f, 1), HalfInAir))
                          .Append(Tween::MoveY(thing, ground, HalfInAir).Ease(Ease::InQuad))
                          .Append(Tween::Scale(thing, size * Vec3(1.06f, 0.93f, 1), 0.06f))
                          .Append(Tween::Scale(thing, size, 0.14f).Ease(Ease::OutBack)));
}

Tween Fly(Object& thing, Vec3 to, float arc) {
    constexpr float Seconds = 0.42f, Grows = 0.12f, Round = -220;
    Rest(thing);
    const Vec3 size = thing.Scale();
    thing.SetScale(size * 0.5f);
    return Say(thing, Tween::Sequence()
                          .Append(Tween::Jump(thing, to, arc, Seconds))
                          .Join(Tween::Turn(thing, Round, Seconds).Ease(Ease::Linear))
                          .Insert(0, Tween::Scale(thing, size * 1.1f, Grows))
                          .Insert(Grows, Tween::Scale(thing, size * 0.62f, Seconds - Grows).Ease(Ease::InQuad)));
}

Tween Follow(Object& thing, int line) {
    constexpr float First = 0.06f, Next = 0.035f, Small = 0.86f;
    Rest(thing);
    const Vec3 size = thing.Scale();
    thing.SetScale(size * Small);
    return Say(thing, Tween::Scale(thing, size, 0.2f).Ease(Ease::OutBack).Delay(First + Next * float(line)));
}

float Hang::Swing(float unitsPerSecond, float seconds) {
    constexpr float Hertz = 1.7f, Damping = 0.32f, Lag = 3.2f, Farthest = 24, Step = 0.01f;
    constexpr float Pull = 6.2832f * Hertz;
    const float wanted = std::clamp(-Lag * unitsPerSecond, -Farthest, Farthest);
    for (float left = seconds; left > 0; left -= Step) {
        const float now = std::min(left, Step);
        speed += (Pull * Pull * (wanted - angle) - 2 * Damping * Pull * speed) * now;
        angle += speed * now;
    }
    return angle;
}

Tween TurnRound(Object& paper) {
    Rest(paper);
    const Vec3 size = paper.Scale();
    paper.SetScale({-size.x, size.y, size.z});
    return Say(paper, Tween::ScaleX(paper, size.x, 0.16f));
}

float Lifted(float seconds) {
    constexpr float Holds = 0.8f, Lifts = 0.5f;
    return Eased(Ease::InOutSine, std::clamp((seconds - Holds) / Lifts, 0.f, 1.f));
}

Tween Press(Object& thing, Vec3 size, float share) { return Tween::Scale(thing, size * (1 - share), 0.06f); }

Tween Release(Object& thing, Vec3 size, float share) {
    return Tween::Sequence()
        .Append(Tween::Scale(thing, size * (1 + 0.75f * share), 0.09f))
        .Append(Tween::Scale(thing, size, 0.14f).Ease(Ease::InOutSine));
}

}  // namespace engine::feel
