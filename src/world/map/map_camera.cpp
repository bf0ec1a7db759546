#include "world/map/map_camera.h"

#include <algorithm>

#include "engine/input/pointer.h"
#include "engine/render/camera.h"
#include "engine/scene/type.h"
#include "framework/ui_input_controller.h"

namespace tundrel {

using namespace engine;

static const KnownType<MapCamera> known;
static const KnownType<OverWorldCamera> knownArea;

Camera& MapCamera::Eye() const { return *object().Get<Camera>(); }

float MapCamera::SizeFor(float aspect, float squarest, float middle, float widest) {
    const auto share = [aspect](float from, float to) { return std::clamp((aspect - from) / (to - from), 0.f, 1.f); };
    return aspect <= Middle ? glm::mix(squarest, middle, share(Squarest, Middle))
                            : glm::mix(middle, widest, share(Middle, Widest));
}

void MapCamera::FitToScreen() {
    Eye().Size =
        SizeFor(Eye().Aspect(), SpriteBackgroundBounds_4_3, SpriteBackgroundBounds_16_9, SpriteBackgroundBoundsX_21_9);
    if (m_edges.x < m_edges.y) SetRange(m_edges.x + HalfWidth(), m_edges.y - HalfWidth());
}

float MapCamera::HalfWidth() const { return Eye().Size * Eye().Aspect(); }

void MapCamera::Shown() {
    m_isPanning = false;
    m_glide.Stop();
    Eye().Layers = ~0u;  // a panel that covered all of it may have closed elsewhere
    FitToScreen();
}

float MapCamera::Within(float x) const { return std::clamp(x, m_minMaxCameraPosX.x, m_minMaxCameraPosX.y); }

void MapCamera::SetX(float x) {
    const Vec3 place = object().Position();
    m_glide.Stop();
    object().SetPosition({Within(x), place.y, place.z});
}

void MapCamera::Include(float x, float reach) {
    const float room = std::max(HalfWidth() - reach, 0.f);
    SetX(std::clamp(object().Position().x, x - room, x + room));
}

Vec3 MapCamera::UnderFinger() const {
    return OnPlane(Eye().ScreenRay(input::GetPointer().position), object().Parent()->WorldPosition().z).point;
}

void MapCamera::Frame() {
    const auto& pointer = input::GetPointer();
    FitToScreen();
    if (pointer.isDown || pointer.isChanged) {
        cameraOriginPos = UnderFinger();
        originScreenPos = pointer.position;
        m_isPanning = false;
    }
    if (pointer.beganOverUi || UIInputControllerBehaviour::DisableCameraMovement) return m_glide.Stop();
    constexpr float LongestTap = 10;  // pixels
    const auto within = [this](Vec2 place) { return Vec2(Within(place.x), 0); };
    const Vec3 place = object().Position();
    float x = place.x;
    if (isPanAble && pointer.isHeld && input::Touches().size() == 1) {
        x = m_glide.Follow({x, 0}, {cameraOriginPos.x - UnderFinger().x, 0}, within).x;
        m_isPanning = glm::distance(originScreenPos, pointer.position) > LongestTap * input::PixelDensity();
    } else {
        x = m_glide.SlideOn({x, 0}, within).x;
    }
    object().SetPosition({x, place.y, place.z});
}

void OverWorldCamera::SetBiomIdx(float market, float lastScreen) {
    FitToScreen();
    isPanAble = lastScreen > 0;
    SetRange(0, lastScreen);
    SetX(market);
}

}  // namespace tundrel
