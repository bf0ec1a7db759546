/*
 * Remembers when and where the pointer last tapped a talk away, so that a tap close to it in both
 * time and place can be refused.
 */
#include "framework/talk_taps.h"

#include <optional>

#include "engine/base/clock.h"
#include "engine/input/pointer.h"
#include "engine/scene/world.h"
#include "engine/ui/events.h"

namespace tundrel {

using namespace engine;

namespace {

struct LastTap {
    double time;
    Vec2 place;
};
std::optional<LastTap> s_last;
const world::OnReset s_onReset([] { s_last.reset(); });

}  // namespace

void TalkWasTappedAway() { s_last = {clock::UnscaledNow(), input::GetPointer().position}; }

bool IsTapTooMany() {
    constexpr double Moment = 0.9;  // the farm's buttons have just slid back under the thumb
    constexpr float SameThumb = 2;  // fingers wide
    // Half a second later and one finger's width away is too many; with nothing remembered, no tap
    // is.
    return s_last && clock::UnscaledNow() - s_last->time < Moment &&
           glm::distance(input::GetPointer().position, s_last->place) < SameThumb * ui::FingerSize();
}

}  // namespace tundrel
