#include "ui/farm/farm_balloon.h"

#include <algorithm>

#include "engine/base/clock.h"
#include "engine/render/camera.h"
#include "engine/scene/type.h"
#include "engine/ui/button.h"
#include "farm/scene/farm_scene.h"

namespace tundrel {

using namespace engine;

static const auto known = KnownType<FarmBalloon>().Call<&FarmBalloon::Wave>();

void FarmBalloon::Created() { m_home = object().Get<Rect>()->Position(); }

/// Roofs count: they stand a little higher and wider than the rooms. So does what hangs at the gate.
bool FarmBalloon::IsBeforeHouse() const {
    constexpr float Roof = 1.7f, Eaves = 0.3f;
    const auto camera = Camera::Main();
    if (!FarmScene::Instance || !camera) return false;
    const auto place = object().Parent()->Get<Rect>();
    constexpr Vec2 Basket{0, -90};
    const Vec3 at = OnPlane(camera->ScreenRay(place->ToScreen(Basket)), 0).point;
    return std::ranges::any_of(FarmScene::Instance->Rooms(), [at](const RoomPlace& room) {
        return room.type != "Field" && at.x > room.corner.x - Eaves && at.x < room.Right() + Eaves &&
               at.y < room.Top() + Roof;
    });
}

void FarmBalloon::Frame() {
    constexpr float Seconds = 0.3f, Behind = 96, Away = 300;
    const float wanted = IsBeforeHouse() ? 1 : 0, step = clock::UnscaledDelta() / Seconds;
    m_risen = std::clamp(wanted, m_risen - step, m_risen + step);
    const float height = m_offer->IsActiveSelf() ? Behind : Away;
    object().Get<Rect>()->SetPosition(m_home + Vec2(0, height * Eased(Ease::InOutQuad, m_risen)));
}

void FarmBalloon::Wave() {
    constexpr float Degrees = 9, Seconds = 0.18f;
    if (m_offer->IsActiveSelf()) return m_offer->Get<Button>()->Click();
    m_wave.Complete();
    m_wave = Tween::Sequence()
                 .Append(Tween::Turn(*m_picture, Degrees, Seconds))
                 .Append(Tween::Turn(*m_picture, -Degrees, Seconds))
                 .Append(Tween::Turn(*m_picture, Degrees / 2, Seconds))
                 .Append(Tween::Turn(*m_picture, 0, Seconds));
}

}  // namespace tundrel
