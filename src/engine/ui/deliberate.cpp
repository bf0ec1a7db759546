/*
 * Tells from the times at which an object was shown or changed whether a tap on it may have been
 * meant for what was there before; times are unscaled seconds.
 */
#include "engine/ui/deliberate.h"

#include "engine/base/clock.h"
#include "engine/scene/object.h"
#include "engine/scene/type.h"

namespace engine {

static const KnownType<Deliberate> known;

constexpr double Known = 0.4, New = 1;  // seconds

bool Deliberate::IsAsked(const Object& clicked, bool isAgain) {
    const auto rule = clicked.Get<Deliberate>();
    return rule && !(isAgain && rule->m_again) && (!rule->m_while || rule->m_while->IsActive());
}

void Deliberate::Shown() { m_shown = clock::UnscaledNow(); }

double Deliberate::ReadingSeconds(const Object* clicked, double tapped) {
    const auto rule = clicked ? clicked->Get<Deliberate>() : nullptr;
    // Shown at 5.1 after a tap at 5.0 it needs 1 second of reading; shown before that tap, 0.4.
    return rule && rule->m_shown >= tapped ? New : Known;
}

void Deliberate::Rest(const Object& place) {
    for (const auto& rule : place.GetAllInChildren<Deliberate>(true)) rule->m_changed = clock::UnscaledNow();
}

bool Deliberate::IsResting(const Object& clicked, double pressed) {
    const auto rule = clicked.Get<Deliberate>();
    // A negative time means that nothing has changed yet.
    return rule && rule->m_changed >= 0 && pressed < rule->m_changed + New;
}

}  // namespace engine
