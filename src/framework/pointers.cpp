#include "framework/pointers.h"

#include <algorithm>
#include <cmath>
#include <glm/gtc/matrix_transform.hpp>
#include <limits>

#include "engine/base/clock.h"
#include "engine/render/draw_list.h"
#include "engine/scene/tween.h"
#include "engine/scene/type.h"

namespace tundrel {

using namespace engine;

static const KnownType<HintArrowBehavior> knownArrow;
static const KnownType<MoveAlongBezierCurve> knownWay;

namespace {

constexpr float ArrowLength = 115, ArrowWidth = 110, HandLength = 205;

Vec2 AwayFrom(HintArrowDirection side) {
    constexpr float Slant = 0.7071f;
    constexpr Vec2 Ways[] = {{0, 1}, {0, -1}, {-1, 0}, {1, 0}, {Slant, Slant}, {-Slant, Slant}};
    return Ways[int(side)];
}

/// A small one hops less and faster.
struct Hop {
    float way, seconds;
};
Hop HopOf(float scale) { return scale < 0.6f ? Hop{14, 0.4f} : Hop{26, 0.52f}; }

float Common(const Box& a, const Box& b) {
    const Vec2 size = glm::max(glm::min(a.max(), b.max()) - glm::max(a.min, b.min), Vec2(0));
    return size.x * size.y;
}

/// Other buttons stand over it and beside it there: only the way between them is free.
bool IsInLowerCorner(Vec2 place, Vec2 sheet) {
    constexpr float Corner = 110;
    return place.y < Corner && std::min(place.x, sheet.x - place.x) < Corner;
}

bool LiesIn(const Box& inner, const Box& outer) {
    return glm::all(glm::greaterThanEqual(inner.min, outer.min)) &&
           glm::all(glm::lessThanEqual(inner.max(), outer.max()));
}

}  // namespace

// --- Arrow

void HintArrowBehavior::Shown() { m_since = clock::UnscaledNow(); }

void HintArrowBehavior::initHintArrow(Vec2 target, float initScale, HintArrowDirection direction) {
    constexpr float Turns[] = {0, 180, 90, -90, -45, 45};
    const Hop hop = HopOf(initScale);
    const double hops = (clock::UnscaledNow() - m_since) / hop.seconds, half = std::fmod(hops, 2);
    const auto nearness = Eased(Ease::InSine, float(half < 1 ? half : 2 - half));
    object().Get<Rect>()->SetPosition(target + AwayFrom(direction) * hop.way * (1 - nearness));
    object().SetScale(Vec3(initScale));
    object().SetRotationZ(Turns[int(direction)]);
}

pointing::Arrow pointing::PlaceArrow(const Light& light, HintArrowDirection wanted, float scale,
                                     const std::vector<Light>& all, Vec2 sheet, const std::vector<Box>& toRead) {
    constexpr float Air = 16;
    const Vec2 middle = light.target.center();
    using enum HintArrowDirection;
    if (const bool isLeft = middle.x < sheet.x / 2; light.isRound && IsInLowerCorner(middle, sheet)) {
        const auto side = isLeft ? UpperRight : UpperLeft;
        return {light.area.center() + AwayFrom(side) * (light.area.size.x / 2 + Air), side};
    }
    /// From -1 to 1: how far from the middle of that edge
    const auto stand = [&](HintArrowDirection side, float aside = 0) {
        const Vec2 away = AwayFrom(side), half = light.area.size * 0.5f;
        const Vec2 edge = light.area.center() + away * (half + Air);
        const float free = std::max((light.target.size.x - ArrowWidth * scale) / 2, 0.f);
        return Arrow{away.x == 0 ? Vec2(middle.x + free * aside, edge.y) : Vec2(edge.x, middle.y), side};
    };
    const auto bodyOf = [&](const Arrow& arrow) {
        const Vec2 away = AwayFrom(arrow.side), tip = arrow.tip;
        const Vec2 end = tip + away * (ArrowLength * scale + HopOf(scale).way);
        const Vec2 across = Vec2(away.y, away.x) * ArrowWidth * scale * 0.5f;
        const Vec2 low = glm::min(glm::min(tip, end) - across, glm::min(tip, end) + across);
        const Vec2 high = glm::max(glm::max(tip, end) - across, glm::max(tip, end) + across);
        return Box{low, high - low};
    };
    const auto hasRoom = [&](const Arrow& arrow) {
        const Box body = bodyOf(arrow);
        return LiesIn(body, {Vec2(0), sheet}) &&
               std::ranges::none_of(all, [&](const Light& other) { return Common(body, other.area) > 0; });
    };
    const auto hidden = [&](const Arrow& arrow) {
        float area = 0;
        for (const Box& words : toRead) area += Common(bodyOf(arrow), words);
        return area;
    };
    Arrow best = stand(wanted);
    float least = std::numeric_limits<float>::max();
    for (const auto side : {wanted, Top, Bottom, right, left})
        for (const float aside : {0.f, -0.5f, 0.5f, -0.75f, 0.75f, -1.f, 1.f})
            if (const auto arrow = stand(side, aside); hasRoom(arrow) && hidden(arrow) < least) {
                best = arrow;
                least = hidden(arrow);
            }
    return best;
}

// --- Hand

Vec2 pointing::Finger::Back() const {
    const float angle = glm::radians(turn);
    return {std::sin(angle), -std::cos(angle)};
}

pointing::Finger pointing::PlaceFinger(const Light& light, Vec2 sheet) {
    constexpr float FromBelow = 32, FromLeft = -90, FromRight = 90, FromAbove = 148, Touch = 10;
    const Vec2 half = light.target.size * 0.5f;
    const auto place = [&](float turn) {
        Finger finger{light.target.center(), turn};
        const Vec2 back = finger.Back();
        const Vec2 reach = half / glm::max(glm::abs(back), Vec2(0.001f));
        const float edge = light.isRound ? half.x : std::min(reach.x, reach.y);
        finger.tip += back * std::max(edge - Touch, 0.f);
        return finger;
    };
    for (const float turn : {FromBelow, FromLeft, FromRight, FromAbove}) {
        const Finger finger = place(turn);
        if (Box{Vec2(0), sheet}.Contains(finger.tip + finger.Back() * HandLength)) return finger;
    }
    return place(FromBelow);
}

void MoveAlongBezierCurve::SetCurve(Vec2 from, Vec2 to, float height) {
    m_from = from;
    m_to = to;
    m_middle = (from + to) * 0.5f + Vec2(0, height);
}

Vec2 MoveAlongBezierCurve::At(float share) const {
    return glm::mix(glm::mix(m_from, m_middle, share), glm::mix(m_middle, m_to, share), share);
}

void MoveAlongBezierCurve::Draw(DrawList& list, const Box& area, int order) {
    const auto thread = sprites::Find("kit-pill");
    if (!thread || Alpha() <= 0) return;
    constexpr float Between = 30, PillHeight = 44;
    const int count = std::max(8, int(std::lround(glm::distance(m_from, m_to) / Between)));
    const auto sew = [&](Vec2 a, Vec2 b, float width, const Color& color) {
        const Vec2 way = b - a;
        const float length = glm::length(way) + width;
        Mat4 place = glm::translate(object().WorldMatrix(), Vec3(area.min + (a + b) * 0.5f, 0));
        place = glm::rotate(place, std::atan2(way.y, way.x), Vec3(0, 0, 1));
        Paint paint = PaintWith(order);
        paint.color = {color.r, color.g, color.b, color.a * paint.color.a};
        list.Draw(*thread, Box{{-length / 2, -width / 2}, {length, width}}, place, paint, width / PillHeight);
    };
    constexpr Vec2 Fall(1.5f, -2.5f);
    const auto stitch = [&](Vec2 a, Vec2 b, bool isSewn) {
        const float width = isSewn ? 9 : 6;
        sew(a + Fall, b + Fall, width, Color::Hex(0x35202C, 0.25f));
        sew(a, b, width, isSewn ? Color::Hex(0xFFF9EE) : Color::Hex(0xF8D077, 0.8f));
    };
    if (m_done == 0) {
        constexpr int Round = 12;
        constexpr float Radius = 44;
        const auto onRing = [&](float share) {
            const float angle = share / Round * 6.2832f;
            return m_from + Vec2(std::sin(angle), std::cos(angle)) * Radius;
        };
        for (int i = 0; float(i) + 0.5f <= m_held * Round; ++i)  // red, as he may be white
            sew(onRing(float(i) + 0.15f), onRing(float(i) + 0.7f), 9, Color::Hex(0xC94B3B));
        return;
    }
    for (int i = 0; i < count; ++i)
        stitch(At((float(i) + 0.18f) / float(count)), At((float(i) + 0.72f) / float(count)),
               (float(i) + 0.5f) / float(count) <= m_done);
}

}  // namespace tundrel
