#include "world/areas/ribbon.h"

#include <algorithm>
#include <cmath>

#include "engine/scene/object.h"
#include "engine/scene/type.h"

namespace tundrel {

using namespace engine;

static const KnownType<Ribbon> known;

namespace {

constexpr int StepsAPart = 32, CornersAStep = 6;
constexpr float LongestStep = 0.16f;

/// The way the line takes at a point; the nearer neighbour weighs more, which keeps uneven distances smooth.
Vec2 Direction(Vec2 before, Vec2 here, Vec2 after) {
    const float back = glm::distance(before, here), forth = glm::distance(here, after);
    if (back == 0 || forth == 0) return back + forth == 0 ? Vec2(1, 0) : (after - before) / (back + forth);
    return (here - before) / back * (forth / (back + forth)) + (after - here) / forth * (back / (back + forth));
}

}  // namespace

std::vector<Ribbon::Point> Ribbon::Trace(const std::vector<Vec2>& through) {
    constexpr int Steps = 24;
    std::vector<Point> trace;
    const auto point = [&](std::size_t i) { return through[std::min(i, through.size() - 1)]; };
    for (std::size_t i = 0; i + 1 < through.size(); ++i) {
        const Vec2 before = point(i == 0 ? 0 : i - 1), from = point(i), to = point(i + 1), after = point(i + 2);
        const float reach = glm::distance(from, to) / 3;
        const Vec2 out = from + Direction(before, from, to) * reach, in = to - Direction(from, to, after) * reach;
        for (int step = i == 0 ? 0 : 1; step <= Steps; ++step) {
            const float t = float(step) / Steps, u = 1 - t;
            const Vec2 at = u * u * u * from + 3 * u * u * t * out + 3 * u * t * t * in + t * t * t * to;
            trace.push_back({at, trace.empty() ? 0 : trace.back().along + glm::distance(trace.back().at, at)});
        }
    }
    return trace;
}

Vec2 Ribbon::At(float along) const {
    const auto after = std::ranges::lower_bound(m_trace, along, {}, &Point::along);
    if (after == m_trace.begin()) return m_trace.front().at;
    if (after == m_trace.end()) return m_trace.back().at;
    const auto before = after - 1;
    const float length = after->along - before->along;
    return length > 0 ? glm::mix(before->at, after->at, (along - before->along) / length) : after->at;
}

Vec2 Ribbon::Across(float along) const {
    const Vec2 way = At(along + 0.05f) - At(along - 0.05f);
    return Vec2(-way.y, way.x) / std::max(glm::length(way), 1e-4f);
}

float Ribbon::Nearest(Vec2 place) const {
    const auto found =
        std::ranges::min_element(m_trace, {}, [&](const Point& one) { return glm::distance(one.at, place); });
    return found == m_trace.end() ? 0 : found->along;
}

void Ribbon::Lay(SpriteRef piece, const std::vector<Vec2>& through) {
    m_piece = std::move(piece);
    m_trace = Trace(through);
    m_parts.clear();
    if (!m_piece || m_trace.empty()) return;
    const Vec2 size = m_piece->Size();
    const int pieces = std::max(1, int(std::ceil(size.x / LongestStep)));  // steps in one length of the drawing
    m_step = size.x / float(pieces);
    const int steps = int(Length() / m_step);
    const auto edge = [&](int step, float side) {
        const float along = float(step) * m_step;
        return Vec3(At(along) + Across(along) * (side - 0.5f) * size.y, 0);
    };
    for (int first = 0; first < steps; first += StepsAPart) {
        Part part{.area = {}, .from = float(first) * m_step, .to = 0, .corners = {}};
        const int end = std::min(first + StepsAPart, steps);
        Vec2 low(1e9f), high(-1e9f);
        for (int step = first; step < end; ++step) {
            const float left = float(step % pieces) / float(pieces), right = left + 1 / float(pieces);
            const DrawList::Corner corners[] = {{edge(step, 0), {left, 0}},
                                                {edge(step + 1, 0), {right, 0}},
                                                {edge(step, 1), {left, 1}},
                                                {edge(step + 1, 1), {right, 1}}};
            for (const int corner : {0, 1, 2, 2, 1, 3}) part.corners.push_back(corners[corner]);
            for (const auto& corner : corners)
                low = glm::min(low, Vec2(corner.at)), high = glm::max(high, Vec2(corner.at));
        }
        part.to = float(end) * m_step;
        part.area = {low, high - low};
        m_parts.push_back(std::move(part));
    }
}

void Ribbon::Draw(DrawList& list) {
    const Mat4& place = object().WorldMatrix();
    std::vector<DrawList::Corner> corners;
    for (const Part& part : m_parts) {
        if (part.from >= End) break;
        if (!list.Sees(part.area, place)) continue;
        corners = part.corners;
        if (End < part.to)
            corners.resize(std::min(corners.size(), std::size_t((End - part.from) / m_step) * CornersAStep));
        for (auto& corner : corners) corner.at = Vec3(place * Vec4(corner.at, 1));
        if (!corners.empty()) list.Draw(*m_piece, corners, {.order = Order});
    }
}

}  // namespace tundrel
