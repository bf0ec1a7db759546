#include "engine/ui/rect.h"

#include <cmath>

#include "engine/base/log.h"
#include "engine/scene/type.h"
#include "engine/ui/canvas.h"
#include "engine/ui/layout.h"

namespace engine {

static const auto known = KnownType<Rect>({.order = -1000}).With<&Rect::Fill>("margins");

bool FromText(std::string_view text, Anchors& value) {
    if (Vec4 box; FromText(text, box)) {
        value = {{box.x, box.y}, {box.z, box.w}};
        return true;
    }
    if (Vec2 point; FromText(text, point)) {
        value = {point, point};
        return true;
    }
    return false;
}

bool FromText(std::string_view text, Margins& value) {
    if (Vec4 all; FromText(text, all)) {
        value = {all.x, all.y, all.z, all.w};
        return true;
    }
    float one = 0;
    if (!FromText(text, one)) return false;
    value = {one, one, one, one};
    return true;
}

Rect* Rect::ParentRect() const {
    Object* parent = object().Parent();
    return parent ? parent->Get<Rect>().Get() : nullptr;
}

Canvas* Rect::GetCanvas() const { return object().GetInParents<Canvas>().Get(); }

/// Margins are another way to write anchors, position and size.
const Rect& Rect::Settled() const {
    if (std::isnan(m_margins.left)) return *this;
    if (m_anchor != m_filled.anchor || m_position != m_filled.position || m_size != m_filled.size) {
        m_margins = {Unset};
        return *this;
    }
    m_anchor = {Vec2(0), Vec2(1)};
    m_size = -m_margins.Both();
    m_position = Vec2(m_margins.left, m_margins.bottom) + m_pivot * m_size;
    m_filled = {m_anchor, m_position, m_size};
    return *this;
}

void Rect::Fill(Margins margins) {
    m_margins = margins;
    m_filled = {m_anchor, m_position, m_size};
    m_isPlaced = false;
    m_placedAt = Vec2(object().Position());
    if (object().IsActive()) PlaceAll();  // on a template something else may still be written
}

Vec2 Rect::Size() const {
    Settled();
    if (const Rect* parent = ParentRect()) {
        if (m_anchor.min == m_anchor.max) return m_size;
        return parent->Size() * (m_anchor.max - m_anchor.min) + m_size;
    }
    if (const auto canvas = object().Get<Canvas>())
        if (const auto size = canvas->ScreenUnits()) return *size;
    return m_size;
}

Box Rect::Local() const {
    const Vec2 size = Size();
    return {-m_pivot * size, size};
}

Box Rect::InParent() const {
    Place();
    const Box area = Local();
    return {area.min + Vec2(object().Position()), area.size};
}

Box Rect::LocalIn(Vec2 parentSize) const {
    const Vec2 size = parentSize * (m_anchor.max - m_anchor.min) + m_size;
    return {-m_pivot * size, size};
}

/// The place that the position is counted from, seen from the parent.
Vec2 Rect::AnchorPoint() const {
    const Rect* parent = ParentRect();
    if (!parent) return Vec2(0);
    const Box area = parent->Local();
    return area.min + area.size * glm::mix(m_anchor.min, m_anchor.max, m_pivot);
}

/// Code may also move the object itself: by its local or its world position. Then the rectangle has moved. An object
/// that was hidden until now stands where it was put, not that much beside its anchors.
void Rect::NoticeMove() const {
    const Vec2 now = Vec2(object().Position());
    if (now == m_placedAt) return;
    m_position = m_isPlaced ? m_position + now - m_placedAt : now - AnchorPoint();
    m_placedAt = now;
}

void Rect::Place() const {
    Settled();
    if (!ParentRect())
        if (const auto canvas = object().Get<Canvas>()) return canvas->FitScreen();
    NoticeMove();
    const Vec2 at = AnchorPoint() + m_position;
    m_placedAt = at;
    m_isPlaced = true;
    if (Vec2(object().Position()) != at) object().SetPosition({at, object().Position().z});
}

void Rect::PlaceChildren() const {
    for (int i = 0; i < object().ChildCount(); ++i) {
        const Rect* child = object().Child(i).Get<Rect>().Get();
        if (!child) continue;
        child->Place();
        if (child->m_anchor.min != child->m_anchor.max) child->PlaceChildren();
    }
}

void Rect::PlaceAll() const {
    Place();
    PlaceChildren();
}

void Rect::SetAnchors(Vec2 min, Vec2 max) {
    if (Settled().m_anchor == Anchors{min, max}) return;
    NoticeMove();
    m_anchor = {min, max};
    PlaceAll();
    Touch();
}

void Rect::SetPivot(Vec2 pivot) {
    Settled();
    if (pivot == m_pivot) return;
    NoticeMove();
    m_pivot = pivot;
    PlaceAll();
}

Vec2 Rect::Position() const {
    Settled();
    NoticeMove();
    return m_position;
}

void Rect::SetPosition(Vec2 position) {
    if (Position() == position && m_isPlaced) return;
    m_position = position;
    Place();
}

void Rect::SetSize(Vec2 size) {
    const Vec2 change = size - Size();
    if (change == Vec2(0)) return;
    // A size that was already given is kept to the last bit: a row that is set to 51 reads 51.
    m_size = m_anchor.min == m_anchor.max ? size : m_size + change;
    PlaceAll();
    Touch();
}

std::array<Vec3, 4> Rect::WorldCorners() const {
    for (const Rect* at = this; at; at = at->ParentRect()) at->Place();
    const Box area = Local();
    const Mat4& place = object().WorldMatrix();
    auto corner = [&](float x, float y) { return Vec3(place * Vec4(x, y, 0, 1)); };
    return {corner(area.min.x, area.min.y), corner(area.min.x, area.max().y), corner(area.max().x, area.max().y),
            corner(area.max().x, area.min.y)};
}

std::optional<Vec2> Rect::FromScreen(Vec2 point) const {
    Ray ray{{point, 0}, {0, 0, 1}};
    const Canvas* canvas = GetCanvas();
    if (canvas && !canvas->IsOverlay()) {
        const auto camera = canvas->GetCamera();
        if (!camera) return std::nullopt;
        ray = camera->ScreenRay(point);
    }
    const Mat4 toLocal = glm::inverse(object().WorldMatrix());
    const Vec3 from = Vec3(toLocal * Vec4(ray.origin, 1));
    const Vec3 along = Vec3(toLocal * Vec4(ray.direction, 0));
    if (along.z == 0 || std::isnan(along.z)) return std::nullopt;
    return Vec2(from - along * (from.z / along.z));
}

Vec2 Rect::ToScreen(Vec2 local) const {
    for (const Rect* at = this; at; at = at->ParentRect()) at->Place();
    const Vec3 world = Vec3(object().WorldMatrix() * Vec4(local, 0, 1));
    const Canvas* canvas = GetCanvas();
    const auto camera = canvas && !canvas->IsOverlay() ? canvas->GetCamera() : nullptr;
    return camera ? Vec2(camera->WorldToScreen(world)) : Vec2(world);
}

bool Rect::ContainsScreenPoint(Vec2 point) const {
    const auto local = FromScreen(point);
    const Box area = Local();
    return local && glm::all(glm::greaterThan(*local, area.min)) && glm::all(glm::lessThan(*local, area.max()));
}

void Rect::Shown() {
    Place();
    const Object* parent = object().Parent();
    if (parent && !ParentRect() && parent->GetInParents<Canvas>())
        log::Error(object().Name() + " can't be seen: " + parent->Name() + " around it has no <Rect>");
}

}  // namespace engine
