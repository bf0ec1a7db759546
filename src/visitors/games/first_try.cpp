/*
 * Loops a hand that presses, draws a line from one point to another, lets go and fades. Show sets
 * both ends and the starting time, and Frame works out the whole picture from the unscaled time
 * since then, so it doesn't depend on the game's time scale.
 */
#include "visitors/games/first_try.h"

#include <algorithm>
#include <cmath>

#include "engine/base/clock.h"
#include "engine/input/pointer.h"
#include "engine/scene/tween.h"
#include "engine/scene/type.h"
#include "framework/pointers.h"

namespace tundrel {

using namespace engine;

static const KnownType<FirstTry> known;

void FirstTry::Show(const Rect& from, const Rect& to) {
    const auto& panel = *object().Get<Rect>();
    // A centre that can't be converted falls back to the panel's origin.
    const auto place = [&](const Rect& rect) { return panel.FromScreen(rect.ScreenCenter()).value_or(Vec2(0)); };
    Show(place(from), place(to));
}

void FirstTry::Show(Vec2 from, Vec2 to) {
    m_from = from;
    m_to = to;
    m_since = clock::UnscaledNow();
    object().SetActive(true);
    // Draws the first picture at once, so that nothing of an earlier showing is seen.
    Frame();
}

/// Presses, goes, lets go, and begins again.
void FirstTry::Frame() {
    constexpr float Presses = 0.4f, Goes = 1.2f, Rests = 0.5f, Fades = 0.3f, All = Presses + Goes + Rests + Fades;
    // While the pointer is held the start stays a second ahead, which hides the hand; it returns a
    // second after release, at the beginning of its loop.
    if (input::GetPointer().isHeld) m_since = clock::UnscaledNow() + 1;  // he tries himself
    const double since = clock::UnscaledNow() - m_since;
    const bool isSeen = since >= 0;
    m_way->Visible = m_hand->Visible = isSeen;
    if (!isSeen) return;
    // One round lasts 2.4 seconds: pressing until 0.4, going until 1.6, resting until 2.1, then
    // fading. At 1.0 the hand is halfway and fully visible.
    const float now = float(std::fmod(since, double(All)));
    const float done = Eased(Ease::InOutSine, std::clamp((now - Presses) / Goes, 0.0f, 1.0f));
    const float alpha = 1 - std::clamp((now - Presses - Goes - Rests) / Fades, 0.0f, 1.0f);
    auto& way = dynamic_cast<MoveAlongBezierCurve&>(*m_way);
    // The curve counts from the panel's lowest corner, the hand from its origin, hence the shift.
    const Vec2 corner = object().Get<Rect>()->Local().min;
    way.SetCurve(m_from - corner, m_to - corner, 0);
    way.SetDone(done);
    way.SetAlpha(alpha);
    m_hand->SetAlpha(alpha);
    m_hand->object().SetPosition(Vec3(glm::mix(m_from, m_to, done), 0));
    m_hand->object().SetScale(Vec3(now < Presses ? 1 - 0.1f * now / Presses : 0.9f));
}

}  // namespace tundrel
