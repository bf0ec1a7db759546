#include "engine/ui/canvas.h"

#include <algorithm>
#include <cmath>
#include <tuple>

#include "engine/render/device.h"
#include "engine/scene/type.h"
#include "engine/scene/world.h"
#include "engine/ui/element_walk.h"

namespace engine {

static const KnownType<Canvas> knownCanvas({.order = -1100});
static const KnownType<SafeArea> knownSafeArea;
static const KnownType<ScreenCamera> knownScreenCamera({.order = -1100});

namespace {

struct Screen {
    std::vector<Canvas*> canvases;  // in the order in which they were shown
    std::vector<Canvas*> fromTop;
    Margins margins;
    ElementWalk walk;
};

Screen& TheScreen() {
    static Screen screen;
    static const world::OnReset onReset([] { TheScreen() = {}; });
    return screen;
}

}  // namespace

Vec2 ui::ScreenSize() { return device::Size(); }

Box ui::SafeAreaPixels() {
    const Margins& m = TheScreen().margins;
    return {{m.left, m.bottom}, ScreenSize() - m.Both()};
}

void ui::SetScreen(Vec2 pixels, const Box& safeArea) {
    const Vec2 over = pixels - safeArea.max();
    TheScreen().margins = {safeArea.min.x, over.y, over.x, safeArea.min.y};
}

bool Canvas::IsOutermost() const { return !object().Parent() || !object().Parent()->GetInParents<Canvas>(); }

Canvas::Kind Canvas::GetKind() const {
    if (const Object* parent = object().Parent())
        if (const auto outer = parent->GetInParents<Canvas>()) return outer->GetKind();
    return m_kind;
}

void Canvas::SetKind(Kind kind) {
    m_kind = kind;
    FitScreen();
}

Ref<Camera> Canvas::GetCamera() const {
    if (m_camera) return m_camera;
    if (const Object* parent = object().Parent())
        if (const auto outer = parent->GetInParents<Canvas>()) return outer->GetCamera();
    return Camera::Main();
}

bool Canvas::IsOnScreen() const {
    if (IsOverlay()) return true;
    const auto camera = GetCamera();
    return camera && camera->IsActiveAndEnabled() && !camera->Target && camera->Layers >> object().Layer & 1;
}

/// Panels keep the room they were drawn for; what the screen has more than that is theirs as well.
std::optional<Vec2> Canvas::ScreenUnits() const {
    if (m_kind == Kind::World) return std::nullopt;
    const Vec2 screen = ui::ScreenSize();
    const float scale = std::min(screen.x / m_reference.x, screen.y / m_reference.y);
    return scale > 0 ? screen / scale : m_reference;
}

float Canvas::Scale() const { return glm::length(Vec3(object().WorldMatrix()[0])); }

void Canvas::FitScreen() {
    const auto rect = object().Get<Rect>();
    if (!rect || !IsOutermost()) return;
    const auto units = ScreenUnits();
    if (!units) return;
    Vec3 position = Vec3(rect->m_pivot * ui::ScreenSize(), 0);
    float scale = ui::ScreenSize().y / units->y;
    Quat rotation{1, 0, 0, 0};
    if (m_kind == Kind::Camera) {
        const auto camera = GetCamera();
        if (!camera) return;
        const float height =
            2 * (camera->Orthographic ? camera->Size : std::tan(glm::radians(camera->FieldOfView) / 2) * m_distance);
        scale = height / units->y;
        rotation = camera->object().WorldRotation();
        position =
            camera->object().WorldPosition() + rotation * Vec3((rect->m_pivot - 0.5f) * *units * scale, m_distance);
    }
    Object& sheet = object();
    if (sheet.Scale() != Vec3(scale)) sheet.SetScale(Vec3(scale));
    if (sheet.WorldRotation() != rotation) sheet.SetWorldRotation(rotation);
    if (sheet.WorldPosition() != position) sheet.SetWorldPosition(position);
    if (rect->m_size == *units) return;
    rect->m_size = *units;
    rect->PlaceChildren();
    rect->Touch();
}

/// Hidden panels are filled before they are shown: whoever asks where their elements are gets an answer.
static void PlaceHidden(const Object& top) {
    for (int i = 0; i < top.ChildCount(); ++i) {
        const Object& child = top.Child(i);
        if (const auto rect = child.Get<Rect>()) rect->InParent();
        PlaceHidden(child);
    }
}

void Canvas::Shown() {
    TheScreen().canvases.push_back(this);
    if (const auto rect = object().Get<Rect>()) rect->m_canvas = this;
    FitScreen();
    if (IsOutermost()) PlaceHidden(object());
}

void Canvas::Hidden() {
    std::erase(TheScreen().canvases, this);
    std::erase(TheScreen().fromTop, this);
    if (const auto rect = object().Get<Rect>()) rect->m_canvas = nullptr;
}

void Canvas::Draw(DrawList& list) {
    if (m_kind == Kind::Camera) FitScreen();  // the camera may have moved later than this canvas
    ElementWalk& walk = TheScreen().walk;
    walk.Read(*this);
    walk.Draw(list, Order());
}

const std::vector<Canvas*>& CanvasesFromTop() {
    Screen& screen = TheScreen();
    screen.fromTop.assign(screen.canvases.rbegin(), screen.canvases.rend());
    // Few and nearly always in order: insertion sort keeps equals as they are and takes no memory.
    // What is equal is drawn by its distance, then by its age. Cameras draw one after the other.
    const auto place = [](const Canvas* canvas) {
        const bool isOverlay = canvas->IsOverlay();
        const auto camera = isOverlay ? nullptr : canvas->GetCamera();
        const float near = isOverlay ? 0 : -canvas->object().WorldMatrix()[3].z;
        return std::tuple(isOverlay, camera ? camera->Depth : 0, canvas->Order(), near, canvas->object().InstanceId());
    };
    const auto isAbove = [&place](const Canvas* a, const Canvas* b) { return place(a) > place(b); };
    for (std::size_t i = 1; i < screen.fromTop.size(); ++i)
        for (std::size_t at = i; at > 0 && isAbove(screen.fromTop[at], screen.fromTop[at - 1]); --at)
            std::swap(screen.fromTop[at], screen.fromTop[at - 1]);
    return screen.fromTop;
}

void SafeArea::Fit() {
    const auto rect = object().Get<Rect>();
    if (!rect) return;
    const Vec2 screen = ui::ScreenSize();
    const Box safe = ui::SafeAreaPixels();
    rect->SetAnchors(safe.min / screen, safe.max() / screen);
}

void ScreenCamera::Fit() {
    const auto camera = object().Get<Camera>();
    if (!camera) return;
    const Vec2 screen = ui::ScreenSize();
    camera->Layers = 0;
    camera->Orthographic = true;
    camera->Size = screen.y / 2;
    object().SetWorldPosition({screen / 2.f, -10});
}

}  // namespace engine
