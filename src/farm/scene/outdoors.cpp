/*
 * Gives life to what is outdoors. Breeze, Drift and Smoke compute their transforms from the clock
 * on each frame, while a hen runs a routine of waits and tweens. Live goes on without end; a tap
 * replaces it with Flutter, which leads back into Live. The handle in m_life covers whichever of
 * them runs.
 */
#include "farm/scene/outdoors.h"

#include <cmath>

#include "engine/base/clock.h"
#include "engine/base/random.h"
#include "engine/scene/tween.h"
#include "engine/scene/type.h"
#include "engine/ui/button.h"
#include "farm/scene/farm_layers.h"

namespace tundrel {

using namespace engine;

static const KnownType<Breeze> knownBreeze;
static const KnownType<Drift> knownDrift;
static const KnownType<Smoke> knownSmoke;
static const KnownType<Hen> knownHen;

void Breeze::Frame() {
    // Wrapped while still a double, because a large float would lose the fine steps of time.
    const float time = float(std::fmod(clock::Now(), 1000.0));
    for (int i = 0; i < object().ChildCount(); ++i) {
        Object& plant = object().Child(i);
        const float gust = 0.6f + 0.4f * std::sin(time * 0.31f - plant.Position().x * 0.08f);
        // Subtracting x delays plants further right, so the wave travels that way. With Degrees 2
        // at full gust the angle swings between -2.8 and 1.2.
        plant.SetRotationZ(-Degrees * gust * (0.4f + std::sin(time * 1.7f - plant.Position().x * 0.7f)));
    }
}

void Drift::Frame() {
    Vec3 position = object().Position();
    position.x += Speed * clock::Delta();
    // Only passing To leads back to From, so this counts on a positive Speed.
    if (position.x > To) position.x = From;
    const float wave = float(std::fmod(clock::Now(), 1000.0)) * 0.6f;
    // Built on the height kept at creation, so the bobbing never adds up.
    position.y = m_height + Bob * std::sin(wave);
    object().SetPosition(position);
    if (Rock != 0) object().SetRotationZ(Rock * std::cos(wave));
}

void Smoke::Created() {
    for (int i = 0; i < 3; ++i) {
        auto& puff = Object::Make("Puff", &object()).Add<SpriteRenderer>();
        puff.Order = farm_layers::Roofs - 2;
        m_puffs.push_back(&puff);
    }
}

void Smoke::SetSprite(const std::string& puff) {
    for (const auto& own : m_puffs) own->SetSprite(puff);
}

void Smoke::Frame() {
    const double time = clock::Now() / 5;
    for (std::size_t i = 0; i < m_puffs.size(); ++i) {
        // Each puff lives five seconds, a third of that apart from the next. At age 0.5 it is 0.75
        // up, at scale 0.75 and alpha 0.75.
        const float age = float(std::fmod(time + double(i) / double(m_puffs.size()), 1.0));
        m_puffs[i]->object().SetPosition({age * 0.5f + 0.1f * std::sin(age * 9), age * 1.5f, 0});
        m_puffs[i]->object().SetScale(Vec3(0.3f + age * 0.9f));
        m_puffs[i]->Tint.a = 1 - age * age;
    }
}

void Hen::Created() {
    m_home = object().Position();
    const auto picture = object().Get<SpriteRenderer>();
    // Without a sprite there is no collider of its own to tap.
    if (!picture || !picture->GetSprite()) return;
    const auto& drawn = *picture->GetSprite();
    auto& body = object().Add<BoxCollider>();
    body.Size = {drawn.Size(), 0.2f};
    body.Center = {(0.5f - drawn.pivot) * drawn.Size(), 0};
}

void Hen::Shown() { m_life = Start(Live()); }

void Hen::Answer() {
    TouchSounds::Play(Voice);
    // The routine stops before its tweens are killed, so it can't start another. A peck or hop may
    // be cut off midway, hence the upright turn and the height of home; x stays where it was.
    Stop(m_life);
    Tween::KillAll(object());
    object().SetRotationZ(0);
    object().SetPosition({object().Position().x, m_home.y, m_home.z});
    m_life = Start(Flutter());
}

Routine Hen::Flutter() {
    // A jump to its own place goes straight up, and its half second matches the five turns below.
    Tween::Jump(object(), object().Position(), 0.45f, 0.5f).Ease(Ease::OutQuad);
    for (const float degrees : {-14.0f, 12.0f, -10.0f, 8.0f, 0.0f}) {
        Tween::Turn(object(), degrees, 0.09f);
        co_await Seconds(0.1);
    }
    co_await Live();
}

Routine Hen::Live() {
    while (true) {
        co_await Seconds(random::Range(0.4f, 2.5f));
        if (random::Range(0, 3) > 0) {
            // A mirrored hen has to turn the other way to get its beak down.
            const float side = object().Scale().x < 0 ? -1.0f : 1.0f;
            for (int pecks = random::Range(1, 4); pecks > 0; --pecks) {
                Tween::Turn(object(), 24 * side, 0.12f);
                co_await Seconds(0.16);
                Tween::Turn(object(), 0, 0.14f);
                co_await Seconds(0.2);
            }
            continue;
        }
        // Measured from home, so that many small ways never add up beyond Range.
        const float way = m_home.x + random::Range(-Range, Range) - object().Position().x;
        const Vec3 size = object().Scale();
        object().SetScale({way < 0 ? std::abs(size.x) : -std::abs(size.x), size.y, size.z});  // drawn looking left
        // A way of 1 takes 3 hops and 0.66 seconds, which is also how long the routine waits.
        const int hops = 1 + int(std::abs(way) / 0.35f);
        Tween::Jump(object(), object().Position() + Vec3(way, 0, 0), 0.12f, 0.22f * float(hops), hops);
        co_await Seconds(0.22 * hops);
    }
}

}  // namespace tundrel
