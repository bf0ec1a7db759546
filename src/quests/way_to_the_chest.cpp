#include "quests/way_to_the_chest.h"

#include <algorithm>
#include <cmath>
#include <glm/ext/matrix_transform.hpp>
#include <glm/gtc/constants.hpp>

#include "engine/scene/feel.h"
#include "engine/scene/type.h"

namespace tundrel {

using namespace engine;

static const KnownType<WayToTheChest> known;

namespace {

constexpr float Wide = 72, Edge = 6;  // the way, and what borders it
constexpr float Bump = 30;            // of the card's hem
constexpr float Pi = glm::pi<float>();

Vec2 Towards(float angle) { return {std::cos(angle), std::sin(angle)}; }

/// Equally far from each other round a paper with round corners.
std::vector<Vec2> Around(Vec2 size) {
    constexpr float Corner = 26;
    const Vec2 straight = size - 2 * Corner;
    const float arc = Corner * Pi / 2, whole = 2 * (straight.x + straight.y) + 4 * arc;
    const int many = int(std::lround(whole / Bump));
    std::vector<Vec2> points;
    for (int i = 0; i < many; ++i) {
        float left = whole * float(i) / float(many);
        Vec2 at(Corner, 0), way(1, 0);
        for (int side = 0; side < 4; ++side, way = {-way.y, way.x}) {
            const float length = side % 2 == 0 ? straight.x : straight.y;
            if (left <= length) break;
            left -= length;
            at += way * length;
            const Vec2 inwards(-way.y, way.x), middle = at + inwards * Corner;
            if (left <= arc) {
                const float turn = left / Corner;
                at = middle - inwards * Corner * std::cos(turn) + way * Corner * std::sin(turn);
                left = 0;
                break;
            }
            left -= arc;
            at = middle + way * Corner;
        }
        points.push_back(at + way * left);
    }
    return points;
}

}  // namespace

void WayToTheChest::Show(int tasks, int done, bool stepByStep) {
    constexpr float PerStep = 0.05f, Joy = 24;
    m_tasks = std::max(tasks, 2);
    m_size = Vec2(0);
    m_walk.Kill();
    m_seen = stepByStep ? 0 : float(done);
    if (!stepByStep) return;
    m_walk = Tween::Of(*this, &WayToTheChest::m_seen, &WayToTheChest::m_seen, float(done), PerStep * float(done))
                 .Ease(Ease::Linear)
                 .RealTime()
                 .OnEnd([this] { feel::Hop(*m_chest, Joy).RealTime(); });
}

void WayToTheChest::Hidden() {
    m_walk.Complete();
    feel::Rest(*m_chest);
    Graphic::Hidden();
}

/// Rows that turn into each other; the last one ends below the chest.
void WayToTheChest::LayOut(Vec2 size) {
    constexpr float Side = 66, Top = 70, HighCard = 560, LowCard = 400, LargestChest = 92, Apart = 2;
    m_size = size;
    m_hem = Around(size);
    m_way.clear();
    m_bends.clear();
    m_steps.clear();
    const int rows = size.y < LowCard ? 2 : size.y < HighCard ? 3 : 5;
    const float chest = std::min(LargestChest, size.y * 0.22f), apart = (size.y - Top - chest - 56) / float(rows - 1);
    m_chest->SetScale(Vec3(chest / LargestChest));
    const float bend = apart / 2, left = Side, right = size.x - Side;
    std::vector<Vec2> walked;
    for (int row = 0; row < rows; ++row) {
        const float y = Top + apart * float(row), way = (rows - row) % 2 == 1 ? 1.0f : -1.0f;
        const float begin = way > 0 ? left : right, end = way > 0 ? right : left;
        const bool isLast = row == rows - 1;
        const Vec2 from(begin + (row > 0 ? bend * way : 0), y), to(end - (isLast ? chest : bend) * way, y);
        m_way.push_back(from);
        m_way.push_back(to);
        const float length = std::abs(to.x - from.x) - (isLast ? chest + 6 : 0);
        for (float gone = 0; gone < length; gone += Apart) walked.push_back(from + Vec2(gone * way, 0));
        if (isLast) break;
        const int parts = int(bend * Pi / Apart);
        for (int i = 0; i < parts; ++i) {
            const float angle = Pi * float(i) / float(parts);
            walked.push_back(to + Vec2(way * bend * std::sin(angle), bend - bend * std::cos(angle)));
            if (i % 3 == 0) m_bends.push_back(walked.back());
        }
    }
    const float step = float(walked.size() - 1) / float(m_tasks - 1);
    m_stepSize = std::min(step * Apart / 46, 1.9f);
    for (int i = 0; i < m_tasks; ++i) {
        constexpr float Aside = 11, Outwards = 0.17f;
        const auto at = std::size_t(std::lround(step * float(i)));
        const Vec2 way = walked[std::min(at + 3, walked.size() - 1)] - walked[at < 3 ? 0 : at - 3];
        const float angle = std::atan2(way.y, way.x), side = i % 2 == 0 ? -1.0f : 1.0f;
        m_steps.push_back({walked[at] + Towards(angle + Pi / 2) * Aside * side, angle + Outwards * side});
    }
}

void WayToTheChest::Draw(DrawList& list, const Box& area, int order) {
    static constexpr Color Butter = Color::Hex(0xF8D077), Sand = Color::Hex(0xEFCC9E), Honey = Color::Hex(0xF2AE3D),
                           Milk = Color::Hex(0xFFF9EE);
    static constexpr Color Paints[] = {Color::Hex(0xC94B3B), Color::Hex(0x5D8546), Color::Hex(0xDD7F2B),
                                       Color::Hex(0x4C7BA6), Color::Hex(0x7A4A78)};
    constexpr float Circle = 32;  // as it is drawn
    const SpriteRef circle = sprites::FindShown("kit-circle"), print = sprites::FindShown("task-print");
    if (!circle || !print || m_tasks == 0) return;
    if (m_size != area.size) LayOut(area.size);
    Paint paint = PaintWith(order);
    const Mat4& place = object().WorldMatrix();
    const Vec2 corner(area.min.x, area.max().y);
    const auto at = [&](Vec2 point) { return corner + Vec2(point.x, -point.y); };
    const auto stamp = [&](const Sprite& sprite, Vec2 point, float turn, float size) {
        Mat4 there = glm::translate(place, Vec3(at(point), 0));
        there = glm::scale(glm::rotate(there, turn, Vec3(0, 0, 1)), Vec3(size, size, 1));
        const Vec2 drawn = sprite.DrawnSize();
        list.Draw(sprite, {-sprite.pivot * drawn, drawn}, there, paint);
    };

    for (const auto& [colour, fall] : {std::pair{Sand, Vec2(2, 4)}, std::pair{Butter, Vec2(0)}}) {
        paint.color = colour;
        for (const Vec2 bump : m_hem) stamp(*circle, bump + fall, 0, Bump * 0.56f / Circle);
        if (fall == Vec2(0)) list.Fill(area, place, paint);
    }
    for (const auto& [colour, wide] : {std::pair{Honey, Wide + 2 * Edge}, std::pair{Milk, Wide}}) {
        paint.color = colour;
        for (std::size_t i = 0; i + 1 < m_way.size(); i += 2) {
            const Vec2 one = at(m_way[i]), other = at(m_way[i + 1]);
            list.Fill({{std::min(one.x, other.x), one.y - wide / 2}, {std::abs(other.x - one.x), wide}}, place, paint);
        }
        for (const Vec2 point : m_bends) stamp(*circle, point, 0, wide / 2 / Circle);
        for (const Vec2 end : {m_way.front(), m_way.back()}) stamp(*circle, end, 0, wide / 2 / Circle);
    }
    for (std::size_t i = 0; i < m_steps.size(); ++i) {
        const float turn = -m_steps[i].turn - Pi / 2, share = std::clamp(m_seen - float(i), 0.0f, 1.0f);
        paint.color = Sand;
        if (share < 1) stamp(*print, m_steps[i].at, turn, m_stepSize);
        paint.color = Paints[i % std::size(Paints)];
        if (share > 0) stamp(*print, m_steps[i].at, turn, m_stepSize * share);
    }
}

}  // namespace tundrel
