#include "farm/dress/motion.h"

#include <cmath>

#include "engine/base/clock.h"
#include "engine/scene/type.h"

namespace tundrel {

using namespace engine;

static const KnownType<Sails> knownSails;
static const KnownType<Falling> knownFalling;
static const KnownType<Gull> knownGull;

static float Time() { return float(std::fmod(clock::Now(), 3600.0)); }

void Sails::Frame() {
    const float time = Time();
    object().SetRotationZ(std::fmod(time * Speed + 6 * std::sin(time * 0.5f), 360.0f));
}

void Falling::Created() {
    for (int i = 0; i < Count && !m_kinds.empty(); ++i) {
        Object& piece = m_kinds[std::size_t(i) % m_kinds.size()]->object().Copy(&object());
        piece.SetActive(true);
        m_pieces.push_back(&piece);
    }
}

void Falling::Frame() {
    const float time = Time();
    for (std::size_t i = 0; i < m_pieces.size(); ++i) {
        const float number = float(i), own = std::fmod(number * 0.618f, 1.0f), pace = Speed * (0.8f + 0.4f * own);
        const float fallen = std::fmod(time * pace + number * 5.3f, Height);
        m_pieces[i]->SetPosition({Left + Width * own + Sway * std::sin(time * 1.3f + number), Top - fallen, 0});
        if (Tumble > 0) m_pieces[i]->SetRotationZ(Tumble * time * (i % 2 ? 1.0f : -0.8f) + number * 47);
    }
}

void Gull::Frame() {
    constexpr float Up = 0.5f, Down = 0.25f, Flaps = 3, Glides = 2;
    const float time = Time();
    const float beat = std::fmod(time + m_home.x, Flaps * (Up + Down) + Glides);
    const bool isUp = beat > Flaps * (Up + Down) || std::fmod(beat, Up + Down) < Up;
    m_wingsUp->SetActive(isUp);
    m_wingsDown->SetActive(!isUp);

    const float way = std::fmod(time * Speed, 4 * Range);  // to the left, back, and a little further to the right
    const bool isLeaving = way < 2 * Range;
    const float x = isLeaving ? Range - way : way - 3 * Range;
    object().SetPosition(m_home + Vec3(x, Bob * std::sin(time * 0.9f), 0));
    const Vec3 size = object().Scale();
    object().SetScale({isLeaving ? std::abs(size.x) : -std::abs(size.x), size.y, size.z});  // drawn looking left
}

}  // namespace tundrel
