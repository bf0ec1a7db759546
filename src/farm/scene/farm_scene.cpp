/*
 * Builds the farm up in steps, opens it to the player and keeps houses and view in line with the
 * rooms. Started locks the interface and queues the build, whose routine dresses the land and then
 * has PutUp load the grids and fit the houses. Frame waits until everything is placed and no cover
 * is left before it opens, and from then on guides the view. Later changes of style come in as an
 * event and go through BuildAnew.
 */
#include "farm/scene/farm_scene.h"

#include <algorithm>
#include <utility>

#include "core/event_bus.h"
#include "engine/scene/type.h"
#include "engine/scene/world.h"
#include "farm/base_grid_system.h"
#include "farm/dress/farm_dress.h"
#include "farm/dress/style_factory.h"
#include "farm/dynamic_manager.h"
#include "farm/scene/camera_behavior.h"
#include "farm/scene/farm_view.h"
#include "game/game_data_manager.h"
#include "items/inventory.h"
#include "items/kinds/building.h"
#include "online/google_mobile_ads_manager.h"
#include "scenes/scene_cover.h"

namespace tundrel {

using namespace engine;

static const KnownType<FarmScene> known({.order = -100});

void FarmScene::Created() {
    Instance = this;
    Bus::StartListening(EventName::UpdateStyle, this, &FarmScene::BuildAnew);
    // Static, so it is registered once, however many farm scenes are created.
    static const world::OnReset onReset([] {
        GameDataManager::IsFarmLoadedAndStyled = {};
        GameDataManager::IsFarmPeopled = {};
    });
    // Without a farm there is nobody to wait for, so this says true, while the next one returns no
    // value and so tells "no farm" from "not ready".
    GameDataManager::IsFarmPeopled = [] { return !Instance || Instance->IsComplete(); };
    GameDataManager::IsFarmLoadedAndStyled = []() -> std::optional<bool> {
        if (!Instance) return std::nullopt;
        return Instance->m_isReady && Instance->m_land->IsDressed();
    };
}

void FarmScene::Started() {
    m_view = world::Find<CameraBehavior>();
    m_panels->SetActive(false);
    Bus::TriggerEvent(EventName::LockUI);
    // The scene may be gone by the time its turn comes, hence the Ref and the test.
    Inventory::QueueAction([farm = Ref<FarmScene>(this)] {
        if (farm) farm->Start(farm->PutUpBehindThePicture());
    });
}

bool FarmScene::IsComplete() const {
    return m_isReady && m_land->IsDressed() && DynamicManager::Instance->AllMeshedArePlaced();
}

void FarmScene::Open() {
    m_isOpen = true;
    Bus::TriggerEvent(EventName::UnLockUI);
    if (const auto films = GoogleMobileAdsManager::Instance) films->InitAds();
}

/// The first picture comes at once; only then the farm takes its time, and not all of it in one frame.
Routine FarmScene::PutUpBehindThePicture() {
    co_await NextFrame();
    m_land->object().SetActive(true);
    StyleFactory::Instance->DressFarm();
    co_await NextFrame();
    PutUp();
}

void FarmScene::PutUp() {
    BaseGridSystem::Instance->ReadyWithLoading();
    DynamicManager::Instance->ReadyWithLoading();
    // Must be set before BuildAnew, which otherwise returns at once; and BeginView needs the rooms
    // that BuildAnew collects.
    m_isReady = true;
    BuildAnew();
    if (m_view) BeginView();
    Bus::TriggerEvent(EventName::UpdateResourceUI);
}

/// Hens scratch beside the task that lies on the near bank, never behind it.
void FarmScene::BeginView() {
    constexpr float Widest = 16.0f / 9;
    // At 16:9 or wider the share is 0.55, at 4:3 it is 0.4125. The eye's z is negative, so the
    // hens go to its left: from x 10 and z -11 to 3.95 or about 5.46.
    const float besideTheTask = 0.55f * std::min(1.0f, m_view->MainCamera().Aspect() / Widest);
    const Vec3 eye = farm_view::Begin(*m_view, m_rooms);
    if (const auto hens = m_land->object().Find("HensByTheHouse"))
        hens->SetPosition({eye.x + besideTheTask * eye.z, 0, 0});
}

/// Rooms have come or gone: the houses round them follow.
void FarmScene::BuildAnew() {
    // The event can arrive before the grids have loaded; PutUp calls this again then.
    if (!m_isReady) return;
    m_rooms.clear();
    for (const auto& grid : BaseGridSystem::Instance->gridSystems)
        for (const auto& room : BaseGridSystem::Instance->GetBuildingsFromGrid(GridId(grid->GridID), ""))
            if (!room->IsField()) m_rooms.push_back(PlaceOf(*room));
    std::ranges::sort(m_rooms, {}, [](auto& room) { return std::pair(room.grid, room.cell); });
    m_land->Fit({m_rooms, Outline::OfOwnFarm()});
    if (m_bounds) farm_view::Fit(*m_bounds, m_rooms);
}

bool FarmScene::IsInSight(const Building& room) {
    // Only fields can be out of sight, and without a scene or bounds everything counts as seen.
    if (!Instance || !Instance->m_bounds || !room.IsField()) return true;
    const Object& view = *Instance->m_bounds;
    // The box's scale is its width: centred on 0 and 80 wide it ends at 40, so a field reaching to
    // 42 is out.
    return PlaceOf(room).Right() <= view.WorldPosition().x + view.Scale().x / 2;
}

void FarmScene::Frame() {
    if (!m_isOpen && IsComplete()) {
        m_panels->SetActive(true);  // got ready behind the first picture, too
        // While a cover stands the panels are already active, but the interface stays locked.
        if (!SceneCover::Instance) Open();
    }
    if (!m_isOpen || !m_view) return;
    farm_view::LookOverRoofs(*m_view, m_rooms);
    if (BaseGridSystem::Instance->baseState == BaseState::BaseIdle) farm_view::StepUpToHouses(*m_view, m_rooms);
}

}  // namespace tundrel
