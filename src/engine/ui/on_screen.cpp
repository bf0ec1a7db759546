#include "engine/ui/on_screen.h"

#include "engine/input/picking.h"
#include "engine/render/camera.h"
#include "engine/scene/world.h"
#include "engine/ui/canvas.h"

namespace engine {

namespace {

Object* FindIn(Object& at, std::string_view path);

/// From the last child to the first: what comes later lies on top.
Object* FindBelow(const Object& at, std::string_view path) {
    for (int i = at.ChildCount() - 1; i >= 0; --i)
        if (Object* found = FindIn(at.Child(i), path)) return found;
    return nullptr;
}

/// Who leads a panel, or teaches what it is for, may have its name; nobody sees him, nor can touch him.
bool IsSeen(const Object& thing) {
    const auto element = thing.Get<Rect>();
    const Canvas* canvas = element ? element->GetCanvas() : nullptr;
    if (canvas) return canvas->IsOnScreen();
    return thing.GetInChildren<Visual>() || thing.GetInChildren<BoxCollider>();
}

Object* FindIn(Object& at, std::string_view path) {
    if (!at.IsActive()) return nullptr;
    if (Object* found = FindBelow(at, path)) return found;
    const std::size_t slash = path.find('/');
    if (at.Name() != path.substr(0, slash)) return nullptr;
    if (slash != path.npos) return FindBelow(at, path.substr(slash + 1));
    return IsSeen(at) ? &at : nullptr;
}

template <class Points>
Box Around(const Points& points) {
    Vec2 low = points.front(), high = low;
    for (const Vec2 point : points) {
        low = glm::min(low, point);
        high = glm::max(high, point);
    }
    return {low, high - low};
}

std::optional<Box> AreaOf(const Rect& element) {
    const Canvas* canvas = element.GetCanvas();
    if (!canvas || !canvas->IsOnScreen()) return std::nullopt;
    const Box own = element.Local();
    const Vec2 right(own.size.x, 0), up(0, own.size.y);
    return Around(std::array{element.ToScreen(own.min), element.ToScreen(own.min + right), element.ToScreen(own.max()),
                             element.ToScreen(own.min + up)});
}

}  // namespace

Ref<Object> ui::FindShown(std::string_view path) {
    const auto roots = world::Roots();
    for (auto root = roots.rbegin(); root != roots.rend(); ++root)
        if (Object* found = FindIn(**root, path)) return found;
    return nullptr;
}

std::optional<Vec2> ui::PlaceOf(const Object& thing, Vec3 point) {
    const auto camera = Camera::ThatShows(thing, point);
    return camera ? std::optional(Vec2(camera->WorldToScreen(point))) : std::nullopt;
}

std::optional<Box> ui::AreaOf(const Object& thing) {
    if (!thing.IsActive()) return std::nullopt;
    if (const auto element = thing.Get<Rect>()) return engine::AreaOf(*element);
    const auto box = thing.GetInChildren<BoxCollider>();
    const auto [low, high] = box ? box->Bounds() : std::pair(thing.WorldPosition(), thing.WorldPosition());
    // Of its front, where a finger meets it
    for (const Vec3 point : {(low + high) * 0.5f, low, high, Vec3(low.x, high.y, low.z), Vec3(high.x, low.y, low.z)})
        if (const auto camera = Camera::ThatShows(box ? box->object() : thing, point))
            return Around(
                std::array<Vec2, 2>{camera->WorldToScreen(low), camera->WorldToScreen({high.x, high.y, low.z})});
    return std::nullopt;
}

}  // namespace engine
