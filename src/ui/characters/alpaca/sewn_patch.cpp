#include "ui/characters/alpaca/sewn_patch.h"

#include <algorithm>
#include <cmath>
#include <glm/gtc/constants.hpp>

#include "engine/scene/feel.h"
#include "engine/scene/type.h"
#include "scenes/play_sound.h"

namespace tundrel {

using namespace engine;

static const KnownType<SewnPatch> known;

static constexpr float Settled = -2;  // degrees: nobody sews quite straight

void SewnPatch::Show(bool on) {
    m_sewing.Kill();
    feel::Rest(object());
    object().SetActive(on);
    object().SetScale(Vec3(1));
    object().SetRotationZ(Settled);
    m_seam->SetFillAmount(1);
    for (const auto& tool : {m_needle, m_scissors, m_glint}) tool->SetActive(false);
}

void SewnPatch::Sew() {
    constexpr float Askew = -13, Large = 1.7f, Falls = 0.14f, Runs = 0.5f, Snip = 0.2f;
    Show(true);
    m_seam->SetFillAmount(0);
    object().SetRotationZ(Askew);
    object().SetScale(Vec3(Large));
    m_sewing = Tween::Sequence()
                   .Append(Tween::Scale(object(), 1, Falls).Ease(Ease::InQuad))
                   .Append(Tween::Call([this] { feel::Squash(object()).RealTime(); }))
                   .Join(Tween::Turn(object(), 0.7f * -Askew, 0.1f))
                   .Append(Tween::Call([this] { m_needle->SetActive(true); }))
                   .Append(Tween::Of(*this, &SewnPatch::Seam, &SewnPatch::SetSeam, 1, Runs).Ease(Ease::Linear))
                   .Append(Tween::Call([this] {
                       m_needle->SetActive(false);
                       m_scissors->SetActive(true);
                       PlaySound(SoundType::KnifeSlice);
                   }))
                   .Append(Tween::Turn(*m_scissors, 20, Snip / 2))
                   .Append(Tween::Turn(*m_scissors, -20, Snip / 2))
                   .Append(Tween::Call([this] {
                       Show(true);
                       m_glint->SetActive(true);
                   }))
                   .RealTime();
}

/// The needle hops along where the seam ends.
void SewnPatch::SetSeam(float share) {
    constexpr float Stitches = 5, High = 16, Pi = glm::pi<float>();
    m_seam->SetFillAmount(share);
    const Vec2 way(std::sin(share * 2 * Pi), std::cos(share * 2 * Pi));
    const Vec2 half = m_seam->GetRect().Size() * 0.5f;
    const Vec2 end = way * half / std::max(std::abs(way.x), std::abs(way.y));
    m_needle->SetPosition(Vec3(end + Vec2(0, High * std::abs(std::sin(Stitches * Pi * share))), 0));
}

}  // namespace tundrel
