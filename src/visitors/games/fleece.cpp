/*
 * Keeps a mask of what is shorn and, for each part, how far the comb has gone through it. Mow
 * updates both: it paints along the stroke and adds the length inside each part. Progress uses
 * only those lengths and IsShorn only the mask; IsBare joins the two by completing a part that is
 * nearly bare. Places are in the fleece's own units and become mask pixels when multiplied by
 * Scale.
 */
#include "visitors/games/fleece.h"

#include <algorithm>
#include <cmath>

namespace tundrel {

using engine::Box;
using engine::Color;
using engine::Vec2;

namespace {

// Tests look at green alone, so an edge still counts as unshorn and can be shorn later.
constexpr Color Shorn{0, 1, 0, 1}, Edge{1, 0, 0, 1};

float DistanceTo(Vec2 from, Vec2 to, Vec2 point) {
    const Vec2 way = to - from;
    // This is the squared length, so dividing by it gives a share of the way. From (0, 0) to (4,
    // 0), the point (2, 3) has share 8 / 16 and distance 3. A stroke of no length is treated as a
    // point.
    const float length = glm::dot(way, way);
    const float share = length > 0 ? std::clamp(glm::dot(point - from, way) / length, 0.0f, 1.0f) : 0;
    return glm::distance(point, from + way * share);
}

}  // namespace

float LengthInside(const Box& box, Vec2 from, Vec2 to) {
    // Both are shares of the way, narrowed by each axis. From (0, 3) to (10, 3), a box over x 2 to
    // 6 and y 0 to 5 is entered at 0.2 and left at 0.6, which gives a length of 4.
    float enter = 0, leave = 1;
    for (const int axis : {0, 1}) {
        const float way = to[axis] - from[axis];
        const float low = box.min[axis] - from[axis], high = box.max()[axis] - from[axis];
        // Along this axis nothing moves and the division below would be by zero: the stroke is
        // either outside altogether or not limited by it.
        if (way == 0) {
            if (low > 0 || high < 0) return 0;
            continue;
        }
        enter = std::max(enter, std::min(low / way, high / way));
        leave = std::min(leave, std::max(low / way, high / way));
    }
    return std::max(0.0f, leave - enter) * glm::distance(from, to);
}

Fleece::Fleece(Vec2 size, float brushSize, std::vector<Part> parts)
    : m_brushSize(brushSize),
      m_parts(std::move(parts)),
      m_mask(engine::MaskTexture::Make(int(size.x * Scale), int(size.y * Scale))) {
    m_mask->Clear();
    m_mask->Apply();
}

/// Whatever lies on the way is shorn, however far apart two pictures are.
bool Fleece::Mow(Vec2 from, Vec2 to) {
    // The edge reaches two mask pixels beyond the brush.
    const float rim = m_brushSize + 2 / Scale;
    // Clamped, so a stroke may run beyond the fleece without touching pixels outside the mask.
    const auto pixel = [](float place, int size) { return std::clamp(int(std::floor(place * Scale)), 0, size - 1); };
    const Vec2 low = glm::min(from, to) - rim, high = glm::max(from, to) + rim;
    for (int y = pixel(low.y, m_mask->Height()); y <= pixel(high.y, m_mask->Height()); ++y)
        for (int x = pixel(low.x, m_mask->Width()); x <= pixel(high.x, m_mask->Width()); ++x) {
            const float distance = DistanceTo(from, to, (Vec2(x, y) + 0.5f) / Scale);
            if (distance <= m_brushSize)
                m_mask->Set(x, y, Shorn);
            else if (distance <= rim && m_mask->Get(x, y).g == 0 && HasWool((Vec2(x, y) + 0.5f) / Scale))
                m_mask->Set(x, y, Edge);
        }
    m_mask->Apply();

    bool isWool = false;
    for (auto& part : m_parts) {
        // A comb that rests adds no length and so doesn't count as touching wool, even though the
        // mask is painted.
        const float way = LengthInside(part.place, from, to);
        isWool |= way > 0;
        part.CurrentMovement = std::min(part.TargetMovement, part.CurrentMovement + way);
        // Needs the mask as painted above, and reads every pixel of the part, so it is asked only
        // for parts the stroke went through.
        if (way > 0 && IsBare(part)) part.CurrentMovement = part.TargetMovement;
    }
    return isWool;
}

/// A face has none: the comb leaves no edge in it.
bool Fleece::HasWool(Vec2 place) const {
    return std::ranges::any_of(m_parts, [&](const Part& part) { return part.place.Contains(place); });
}

/// The last hairs in a corner don't count.
bool Fleece::IsBare(const Part& part) const {
    constexpr float Nearly = 0.9f;
    const Vec2 low = part.place.min * Scale, high = part.place.max() * Scale;
    int all = 0, shorn = 0;
    for (int y = int(low.y); y < int(high.y); ++y)
        for (int x = int(low.x); x < int(high.x); ++x) {
            ++all;
            shorn += m_mask->Get(x, y).g > 0.5f;
        }
    // Of 200 pixels, 180 are enough.
    return float(shorn) >= Nearly * float(all);
}

void Fleece::FallOff() {
    // Lengths and mask are filled together, so that Progress and IsShorn agree.
    for (auto& part : m_parts) part.CurrentMovement = part.TargetMovement;
    m_mask->Clear(Shorn);
    m_mask->Apply();
}

float Fleece::Progress() const {
    float percent = 0;
    // A part worth 40 with 30 of 60 gone adds 20. TargetMovement must not be zero.
    for (const auto& part : m_parts) percent += part.PartPercentage * (part.CurrentMovement / part.TargetMovement);
    return percent;
}

bool Fleece::IsShorn(Vec2 place) const { return m_mask->Get(int(place.x * Scale), int(place.y * Scale)).g > 0.5f; }

}  // namespace tundrel
