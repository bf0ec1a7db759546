#include "farm/scene/farm_scene.h"

#include <algorithm>
#include <cmath>

#include "core/event_bus.h"
#include "core/game_data_manager.h"
#include "engine/input/pointer.h"
#include "engine/render/camera.h"
#include "engine/scene/type.h"
#include "engine/scene/world.h"
#include "farm/new_farm.h"
#include "farm/scene/farm_life.h"
#include "farm/scene/first_picture.h"
#include "farm/scene/resident.h"
#include "items/inventory.h"
#include "items/kinds/building.h"
#include "scenes/camera_behavior.h"

namespace tundrel {

using namespace engine;

static const KnownType<FarmScene> known("FarmScene", {.order = -100});
Ref<FarmScene> FarmScene::Instance;

void FarmScene::Created() {
    Instance = this;
    KVREventManager::StartListening(EventName::ScreenCancel, this, &FarmScene::Deselect);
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
    m_firstPicture->OpenWhen([this] { return m_isReady; }, [this] { Open(); });
}

void FarmScene::Open() {
    m_isOpen = true;
    m_panels->SetActive(true);
    KVREventManager::TriggerEvent(EventName::UnLockUI);
}

/// The first picture comes at once; only then the farm takes its time.
Routine FarmScene::PutUpBehindThePicture() {
    co_await NextFrame();
    co_await NextFrame();
    m_land->SetActive(true);
    PutUp();
}

void FarmScene::PutUp() {
    SettleNewFarm();
    for (const auto& room : Inventory::Instance().GetItemByIPlaceable(InventoryOwner::All))
        if (!room->IsDeleted && !room->GetGridIndicies().empty()) m_rooms.push_back(PlaceOf(*room));
    BuildHouses(*m_houses, m_rooms);
    FitView();
    m_life->MoveIn(m_rooms);
    m_isReady = true;
    KVREventManager::TriggerEvent(EventName::UpdateResourceUI);
}

void FarmScene::Frame() {
    if (m_isOpen && m_view) {
        const Camera& camera = m_view->MainCamera();
        const Vec3 eye = camera.object().WorldPosition();
        const float halfWidth = std::abs(eye.z) * std::tan(glm::radians(camera.FieldOfView) / 2) * camera.Aspect();
        m_view->CameraBounds.top = SightOver(m_rooms, eye.x, halfWidth);
    }
    const auto& pointer = input::GetPointer();
    if (m_isOpen && pointer.isUp && !pointer.hasMoved && !pointer.beganOverUi && !pointer.wasCancelled)
        Pick(pointer.position);
}

/// Who is tapped answers. A room opens its card; the same room again, or the open country, closes it.
void FarmScene::Pick(Vec2 pixel) {
    if (const auto resident = Resident::Under(Camera::Main()->ScreenRay(pixel))) return resident->Answer();
    const Vec2 point = CameraBehavior::getWorldPosition(pixel, 0);
    const auto room = std::ranges::find_if(m_rooms, [&](const RoomPlace& place) { return place.Contains(point); });
    if (room == m_rooms.end() || &*room == m_selected) {
        if (m_selected) KVREventManager::TriggerEvent(EventName::ScreenCancel);
        return;
    }
    m_selected = &*room;
    KVREventManager::TriggerEventGeneric(
        EventName::SelectBuildingRoom, {EventArg{.ID = room->grid, .valueString = room->type, .valueInt = room->cell}});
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

const RoomPlace* FarmScene::FindRoom(int grid, int cell) const {
    const auto room =
        std::ranges::find_if(m_rooms, [&](auto& place) { return place.grid == grid && place.cell == cell; });
    return room == m_rooms.end() ? nullptr : &*room;
}

Object& FarmScene::PictureOf(const RoomPlace& room) const { return m_houses->Child(int(&room - m_rooms.data())); }

}  // namespace tundrel
