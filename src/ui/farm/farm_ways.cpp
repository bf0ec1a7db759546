#include "ui/farm/farm_ways.h"

#include <algorithm>

#include "engine/base/clock.h"
#include "engine/scene/tween.h"
#include "engine/scene/type.h"
#include "framework/farm_in_sight.h"
#include "framework/pointers.h"

namespace tundrel {

using namespace engine;

static const KnownType<FarmWays> known({.order = 50});  // after lessons have chosen what they point at

void FarmWays::Created() {
    constexpr float Sides = 120, Upper = 310, Lower = 260;
    const auto add = [this](const std::vector<Ref<Rect>>& ways, Vec2 outside) {
        for (const auto& way : ways)
            m_all.push_back({way, way->Position(), outside, std::ranges::count(m_forRoom, way) > 0});
    };
    add({m_toLeft}, {-Sides, 0});
    add({m_toRight}, {Sides, 0});
    add(m_up, {0, Upper});
    add(m_down, {0, -Lower});
}

Vec3 FarmWays::AtHome(const Object& element, Vec3 place) const {
    for (const auto& way : m_all)
        if (&way.rect->object() == &element || element.IsInside(way.rect->object()))
            return place + Vec3(object().WorldMatrix() * Vec4(way.home - way.rect->Position(), 0, 0));
    return place;
}

/// Something has taken the whole screen: they come in again when the farm is seen.
void FarmWays::Hidden() {
    for (auto& way : m_all) {
        way.left = 1;
        way.rect->SetPosition(way.home + way.outside);
    }
}

void FarmWays::LateFrame() {
    constexpr float Leaving = 0.18f, Coming = 0.24f;
    constexpr float Soon = 0.1f, AfterTalk = 0.4f;  // who hurries through a talk taps once more
    const float passed = clock::UnscaledDelta();
    const bool isFree = IsFarmFree();
    m_freeFor = isFree ? m_freeFor + passed : 0;
    if (!isFree) m_comesAfter = DoesSomebodyTalk() ? AfterTalk : Soon;
    const bool isRoomChosen = m_roomActionBar->IsActiveSelf();
    for (auto& way : m_all) {
        const bool isPointedAt = pointing::PointsInto(way.rect->object());
        const bool isThere = m_freeFor > m_comesAfter && !(way.makesRoom && isRoomChosen);
        const float wanted = isThere || isPointedAt ? 0 : 1;
        if (way.left == wanted) continue;
        const float step = passed / (wanted == 1 ? Leaving : Coming);
        way.left = std::clamp(wanted, way.left - step, way.left + step);
        way.rect->SetPosition(way.home + way.outside * Eased(Ease::InQuad, way.left));
    }
}

}  // namespace tundrel
