#include "ui/farm/quick_cam_pan_behavior.h"

#include <functional>
#include <utility>

#include "core/calls.h"
#include "core/lessons.h"
#include "engine/render/camera.h"
#include "engine/scene/type.h"
#include "engine/ui/events.h"
#include "farm/base_grid_system.h"
#include "farm/grid/outline.h"
#include "farm/scene/farm_scene.h"
#include "farm/scene/farm_view.h"

namespace tundrel {

using namespace engine;

static const KnownType<QuickCamPanBehavior> known =
    KnownType<QuickCamPanBehavior>().Call<&QuickCamPanBehavior::JumpLeft>().Call<&QuickCamPanBehavior::JumpRight>();

namespace {

/// The middle of all outer walls on the ground floor.
float MiddleOf(BuildingType side) {
    if (!BaseGridSystem::Instance) return 0;
    const auto farm = Outline::OfOwnFarm();
    Outline::Places ends = farm.GetLeftSides(side, 0, true);
    const auto others = farm.GetRightSides(side, 0, true);
    ends.insert(ends.end(), others.begin(), others.end());
    float sum = 0;
    for (const Vec3& end : ends) sum += end.x;
    return ends.empty() ? 0 : sum / float(ends.size());
}

float House() {
    constexpr float ToItsMiddle = 2.5f;
    return MiddleOf(BuildingType::Farmhouse) + ToItsMiddle;
}
float Barn() { return MiddleOf(BuildingType::Field); }

void Jump(float x) {
    const auto camera = Camera::Main();
    if (IsTaught() || !camera || !FarmScene::Instance) return;
    const Vec3 eye = farm_view::Whole(*camera, FarmScene::Instance->Rooms(), x, farm_view::AboveTheBank);
    LookAt(eye);
}

}  // namespace

void QuickCamPanBehavior::JumpLeft() { Jump(House()); }
void QuickCamPanBehavior::JumpRight() { Jump(Barn()); }

void QuickCamPanBehavior::Created() {
    const auto jumpAtSwipe = [](Object& button, std::function<void()> jump) {
        auto& events = button.Add<PointerEvents>();
        events.On(PointerEvent::Kind::DragBegin, [jump = std::move(jump)](const PointerEvent&) { jump(); });
        events.On(PointerEvent::Kind::Drag, [](const PointerEvent&) {});  // only who follows a drag sees it begin
    };
    jumpAtSwipe(*m_leftButton, [this] { JumpLeft(); });
    jumpAtSwipe(*m_rightButton, [this] { JumpRight(); });
}

void QuickCamPanBehavior::Frame() {
    constexpr float Far = 6;
    const auto camera = Camera::Main();
    if (!camera) return;
    const float x = camera->object().WorldPosition().x;
    m_leftButton->SetActive(x > House() + Far);
    m_rightButton->SetActive(x < Barn() - Far);
}

}  // namespace tundrel
