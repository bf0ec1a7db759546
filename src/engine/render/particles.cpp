#include "engine/render/particles.h"

#include <algorithm>
#include <cmath>
#include <random>

#include "engine/base/clock.h"
#include "engine/base/log.h"
#include "engine/render/draw_list.h"
#include "engine/scene/object.h"
#include "engine/scene/type.h"

namespace engine {
namespace {

const KnownType<ParticleSystem> known("ParticleSystem");

/// Apart from the game's own chance: how many sparks fly must not decide what is bred.
float Chance(float from, float to) {
    static std::minstd_rand source;
    return from + (to - from) * float(source() - source.min()) / float(source.max() - source.min());
}
float Chance(Vec2 range) { return Chance(range.x, range.y); }

int s_onSheets = 0;

}  // namespace

bool FromText(std::string_view text, Burst& burst) {
    burst = {};
    const std::string_view time = NextEntry(text, ':');
    std::string_view count = NextEntry(text, '@');
    std::string_view single = NextEntry(count, 'x');
    return FromText(time, burst.time) && FromText(single, burst.count) &&
           (count.empty() || FromText(count, burst.repeats)) && (text.empty() || FromText(text, burst.interval));
}

void ParticleSystem::SetSprite(const std::string& name) {
    m_sprite = name;
    m_shown = nullptr;
    m_lookedUp = -1;
}

void ParticleSystem::SetSprite(SpriteRef sprite) {
    m_sprite.clear();
    m_shown = std::move(sprite);
}

void ParticleSystem::Shown() {
    // On a panel it is as large as the elements there; below one that lies on the screen it draws there, too.
    m_isOnSheet = m_isOverlay = false;
    for (const Object* at = object().Parent(); at && !m_isOnSheet; at = at->Parent())
        if (auto around = at->Get<Visual>(); around && around->IsSheet()) {
            m_isOnSheet = true;
            m_isOverlay = around->IsOverlay();
        }
    s_onSheets += m_isOnSheet;
    if (!PlaysWhenShown || (Rate <= 0 && Bursts.empty())) return;
    Clear();
    m_isPlaying = false;
    Play();
}

void ParticleSystem::Hidden() {
    s_onSheets -= m_isOnSheet;
    m_isOnSheet = false;
    EndFlight();
    Clear();
    m_isPlaying = m_hasPlayed = false;
}

void ParticleSystem::Play() {
    if (m_isPlaying) return;
    m_isPlaying = m_hasPlayed = true;
    m_time = m_due = 0;
    Launch(-1, 0);
}

void ParticleSystem::Stop() { m_isPlaying = false; }
void ParticleSystem::Clear() { m_particles.clear(); }

void ParticleSystem::Emit(int count) {
    for (int i = 0; i < count; ++i) Born(0);
}

void ParticleSystem::Born(float age) {
    Particle& particle = m_particles.emplace_back();
    const float angle = glm::radians(Chance(Direction));
    particle.velocity = Vec3(std::cos(angle), std::sin(angle), 0) * Chance(Speed);
    particle.position =
        Offset + Vec3(Chance(-0.5f, 0.5f), Chance(-0.5f, 0.5f), Chance(-0.5f, 0.5f)) * Area + particle.velocity * age;
    particle.lifetime = Chance(Lifetime);
    particle.remaining = particle.lifetime - age;
    const float share = Chance(0, 1);
    particle.color = {glm::mix(StartColor.r, OtherColor.r, share), glm::mix(StartColor.g, OtherColor.g, share),
                      glm::mix(StartColor.b, OtherColor.b, share), glm::mix(StartColor.a, OtherColor.a, share)};
    particle.size = Chance(StartSize);
    particle.turn = Chance(Turn);
    particle.spin = Chance(Spin);
    if (!StaysInWorld) return;
    const Mat4& place = object().WorldMatrix();
    particle.position = Vec3(place * Vec4(particle.position, 1));
    particle.velocity = Vec3(place * Vec4(particle.velocity, 0));
}

/// The bursts whose time lies in (from, to].
void ParticleSystem::Launch(float from, float to) {
    for (const Burst& burst : Bursts)
        for (int i = 0; i < burst.repeats; ++i) {
            const float time = burst.time + float(i) * burst.interval;
            if (time > from && time <= to) Emit(burst.count);
        }
}

void ParticleSystem::Frame() {
    const float seconds = IsHeld ? 0 : RealTime ? clock::UnscaledDelta() : clock::Delta();
    for (Particle& particle : m_particles) {
        particle.remaining -= seconds;
        particle.velocity += Gravity * seconds;
        particle.position += particle.velocity * seconds;
        particle.turn += particle.spin * seconds;
    }
    if (m_isPlaying && seconds > 0) {
        const float last = m_time;
        m_time += seconds;
        const float end = std::min(m_time, Duration);
        Launch(last, Loops ? end : m_time);
        m_due += Rate * (Loops ? seconds : std::max(0.f, end - last));
        for (; m_due >= 1; m_due -= 1) Born(Rate > 0 ? std::min((m_due - 1) / Rate, seconds) : 0);
        if (Loops && m_time >= Duration) {
            m_time = Duration > 0 ? std::fmod(m_time, Duration) : 0;
            Launch(-1, m_time);
        }
    }
    if (m_flight.isOn) Fly(seconds);  // whoever came in this frame flies along
    std::erase_if(m_particles, [](const Particle& particle) { return particle.remaining <= 0; });

    const auto isOver = [&](const Burst& burst) {
        return burst.time + float(burst.repeats - 1) * burst.interval <= m_time;
    };
    if (m_isPlaying && !Loops && (m_time >= Duration || Rate <= 0) && std::ranges::all_of(Bursts, isOver)) Stop();
    if (DestroysItself && m_hasPlayed && !m_isPlaying && m_particles.empty() && !m_flight.isOn) object().Destroy();
}

void ParticleSystem::FlyTo(std::function<Vec3()> target, float wait, float flight, std::function<void()> first,
                           std::function<void()> last) {
    EndFlight();
    m_flight = {std::move(target), wait, flight, std::move(first), std::move(last), true};
    if (!object().IsActive()) EndFlight();
}

void ParticleSystem::Fly(float seconds) {
    Flight& flight = m_flight;
    flight.wait -= seconds;
    if (flight.wait > 0) return;
    if (!flight.hasBegun) {
        // They arrive one after the other in the second half of the flight.
        flight.hasBegun = true;
        Stop();
        const float count = float(m_particles.size());
        for (std::size_t i = 0; i < m_particles.size(); ++i) {
            m_particles[i].remaining = m_particles[i].lifetime = flight.length * (0.5f + 0.5f * float(i + 1) / count);
        }
    }
    Vec3 target;
    if (!Guarded("the target of a flight", [&] { target = flight.target(); })) {
        Clear();
        return EndFlight();
    }
    if (!StaysInWorld) target = Vec3(glm::inverse(object().WorldMatrix()) * Vec4(target, 1));
    bool hasArrived = false;
    for (Particle& particle : m_particles) {
        hasArrived = hasArrived || particle.remaining <= 0;
        // Slowly out of its own way, then faster and faster.
        const auto left = [&](float remaining) { return 1 - std::pow(1 - remaining / particle.lifetime, 2.f); };
        const float now = left(std::max(particle.remaining, 0.f)), before = left(particle.remaining + seconds);
        const float stays = before > 0 ? std::min(now / before, 1.f) : 0;
        particle.position = glm::mix(target, particle.position, stays);
        particle.velocity *= stays;
    }
    if (hasArrived && flight.first) Guarded("first particle", std::exchange(flight.first, nullptr));
    if (!flight.hasBegun) return;  // that was told to fly anew
    if (std::ranges::all_of(m_particles, [](const Particle& particle) { return particle.remaining <= 0; })) EndFlight();
}

void ParticleSystem::EndFlight() {
    if (!m_flight.isOn) return;
    Flight flight = std::exchange(m_flight, {});
    if (flight.first) Guarded("first particle", flight.first);
    if (flight.last) Guarded("last particle", flight.last);
}

int ParticleSystem::CountOnSheets() { return s_onSheets; }

void ParticleSystem::Draw(DrawList& list) {
    if (!m_isOnSheet) DrawAll(list, Order);
}

void ParticleSystem::DrawOnSheet(DrawList& list, int order) {
    DrawAll(list, order + Order);
    if (!m_particles.empty()) NoteSeen();
}

void ParticleSystem::DrawAll(DrawList& list, int order) {
    if (m_particles.empty()) return;
    if (!m_sprite.empty() && m_lookedUp != sprites::Version()) {
        if (auto found = sprites::FindShown(m_sprite)) m_shown = std::move(found);
        m_lookedUp = sprites::Version();
    }
    if (!m_shown) return;
    const Mat4 place = StaysInWorld ? Mat4(1) : object().WorldMatrix();
    const float unit = (m_isOnSheet ? 1.f : 0.01f) * (StaysInWorld ? glm::length(Vec3(object().WorldMatrix()[0])) : 1);
    const Vec2 drawn = m_shown->DrawnSize() * unit;
    for (const Particle& particle : m_particles) {
        const float age = particle.lifetime > 0 ? 1 - particle.remaining / particle.lifetime : 1;
        const float in = Fade.x > 0 ? std::min(1.f, age / Fade.x) : 1,
                    out = Fade.y > 0 ? std::min(1.f, (1 - age) / Fade.y) : 1;
        const float share = m_flight.hasBegun ? 1 : in * out;
        const float angle = glm::radians(particle.turn), size = particle.size * (Shrinks ? share : 1);
        const Vec3 right = Vec3(std::cos(angle), std::sin(angle), 0) * drawn.x * size;
        const Vec3 up = Vec3(-std::sin(angle), std::cos(angle), 0) * drawn.y * size;
        const Vec3 corner = particle.position - right * m_shown->pivot.x - up * m_shown->pivot.y;
        Color color = particle.color;
        if (!Shrinks) color.a *= share;
        list.Draw(*m_shown, {Vec3(place * Vec4(corner, 1)), Vec3(place * Vec4(right, 0)), Vec3(place * Vec4(up, 0))},
                  {color, order, Look.get()});
    }
}

}  // namespace engine
