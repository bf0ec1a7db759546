#include "farm/scene/farm_scene.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "core/event_bus.h"
#include "core/game_data_manager.h"
#include "engine/render/camera.h"
#include "engine/scene/type.h"
#include "engine/scene/world.h"
#include "farm/base_grid_system.h"
#include "farm/dynamic_manager.h"
#include "items/inventory.h"
#include "items/kinds/building.h"
#include "online/google_mobile_ads_manager.h"
#include "scenes/camera_behavior.h"
#include "scenes/first_picture.h"

namespace tundrel {

using namespace engine;

static const KnownType<FarmScene> known("FarmScene", {.order = -100});
Ref<FarmScene> FarmScene::Instance;

void FarmScene::Created() {
    Instance = this;
    KVREventManager::StartListening(EventName::UpdateStyle, this, &FarmScene::BuildAnew);
    static const world::OnReset onReset([] { GameDataManager::IsFarmLoadedAndStyled = {}; });
    GameDataManager::IsFarmLoadedAndStyled = []() -> std::optional<bool> {
        if (!Instance) return std::nullopt;
        return Instance->IsReady();
    };
}

/// Squarer screens show less of the house, never smaller faces: the yard with its herd stays where it is.
static void StepAside(CameraBehavior& view) {
    constexpr float widest = 16.0f / 9;
    const Camera& camera = view.MainCamera();
    if (camera.Aspect() >= widest) return;
    Object& eye = world::Find<ViewPoint>()->object();
    const Vec3 from = eye.WorldPosition();
    const float halfHeight = -from.z * std::tan(glm::radians(camera.FieldOfView) / 2);
    eye.SetWorldPosition({from.x + halfHeight * (widest - camera.Aspect()), from.y, from.z});
}

void FarmScene::Started() {
    m_view = world::Find<CameraBehavior>();
    if (m_view) StepAside(*m_view);
    m_panels->SetActive(false);
    KVREventManager::TriggerEvent(EventName::LockUI);
    Inventory::QueueAction([farm = Ref<FarmScene>(this)] {
        if (farm) farm->Start(farm->PutUpBehindThePicture());
    });
}

bool FarmScene::IsComplete() const { return m_isReady && DynamicManager::Instance->AllMeshedArePlaced(); }

void FarmScene::Open() {
    m_isOpen = true;
    m_panels->SetActive(true);
    KVREventManager::TriggerEvent(EventName::UnLockUI);
    if (const auto films = GoogleMobileAdsManager::Instance) films->InitAds();
}

/// The first picture comes at once; only then the farm takes its time, and not all of it in one frame.
Routine FarmScene::PutUpBehindThePicture() {
    co_await NextFrame();
    co_await NextFrame();
    m_land->SetActive(true);
    co_await NextFrame();
    PutUp();
}

void FarmScene::PutUp() {
    BaseGridSystem::Instance->ReadyWithLoading();
    DynamicManager::Instance->ReadyWithLoading();
    m_isReady = true;
    BuildAnew();
    KVREventManager::TriggerEvent(EventName::UpdateResourceUI);
}

/// Rooms have come or gone: the houses round them follow.
void FarmScene::BuildAnew() {
    if (!m_isReady) return;
    m_rooms.clear();
    for (const auto& grid : BaseGridSystem::Instance->gridSystems)
        for (const auto& room : BaseGridSystem::Instance->GetBuildingsFromGrid(GridId(grid->GridID), ""))
            if (room->ItemTypeName() != "Field") m_rooms.push_back(PlaceOf(*room));
    std::ranges::sort(m_rooms, {}, [](auto& room) { return std::pair(room.grid, room.cell); });
    for (auto* piece : m_houses->Children()) piece->Destroy();
    BuildHouses(*m_houses, m_rooms);
    FitView();
}

void FarmScene::Frame() {
    if (!m_isOpen && IsComplete() && !FirstPicture::Instance) Open();
    if (m_isOpen && m_view) {
        const Camera& camera = m_view->MainCamera();
        const Vec3 eye = camera.object().WorldPosition();
        const float halfWidth = std::abs(eye.z) * std::tan(glm::radians(camera.FieldOfView) / 2) * camera.Aspect();
        m_view->CameraBounds.top = SightOver(m_rooms, eye.x, halfWidth);
    }
}

/// One can look a little beyond the outermost rooms, but never lose sight of the farm.
void FarmScene::FitView() {
    if (m_rooms.empty() || !m_bounds) return;
    constexpr float beside = 5.5f;
    const float left = std::ranges::min(m_rooms, {}, [](auto& room) { return room.corner.x; }).corner.x - beside;
    const float right = std::ranges::max(m_rooms, {}, &RoomPlace::Right).Right() + beside;
    const Vec3 place = m_bounds->WorldPosition(), size = m_bounds->Scale();
    m_bounds->SetWorldPosition({(left + right) / 2, place.y, place.z});
    m_bounds->SetScale({right - left, size.y, size.z});
    KVREventManager::TriggerEvent(EventName::UpdateGridSize);
}

}  // namespace tundrel
