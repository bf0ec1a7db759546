#include "farm/rooms/construction_building.h"

#include <algorithm>
#include <utility>

#include "engine/base/clock.h"
#include "engine/render/camera.h"
#include "engine/scene/animator.h"
#include "engine/scene/template.h"
#include "engine/scene/type.h"
#include "engine/scene/world.h"
#include "farm/base_grid_system.h"
#include "farm/base_room.h"
#include "farm/characters/gestures.h"
#include "farm/rooms/room_comfort.h"
#include "farm/rooms/room_feast.h"
#include "farm/scene/farm_scene.h"
#include "framework/farm_in_sight.h"
#include "framework/spectacle.h"
#include "items/kinds/building.h"
#include "scenes/play_sound.h"

namespace tundrel {

using namespace engine;

static const KnownType<ConstructionBuilding> known;

static double s_nextFeast = 0;  // of several rooms each has its moment
static const world::OnReset s_onReset([] { s_nextFeast = 0; });

ConstructionBuilding& ConstructionBuilding::Of(BaseRoom& room) {
    const auto site = room.object().GetInChildren<ConstructionBuilding>(true);
    return site ? *site : *Template("farm/BuildingSite").Copy(&room.object()).Get<ConstructionBuilding>();
}

void ConstructionBuilding::InitConstruction(int cells) {
    for (const auto& old : m_scaffold)
        if (old) old->Destroy();
    m_scaffold.clear();
    m_isReady = false;
    m_feast = 0;
    const auto cell = BaseGridSystem::Instance->cellSize;
    for (int first = 0; first < cells; first += 2) {
        auto& piece = m_piece->Copy(&object());
        piece.SetPosition({cell.x * float(first), 0, 0});
        if (cells - first == 1) piece.SetScale({0.5f, 1, 1});
        piece.SetActive(true);
        m_scaffold.push_back(&piece);
    }
}

void ConstructionBuilding::Celebrate(const Building& room) {
    m_isReady = true;
    m_feast = std::max(room.GetUsedCells(), int(room.GridIndicies->size()));
}

void ConstructionBuilding::Frame() {
    if (m_isReady && IsInSight()) FoldAway();
}

/// Of a long row one window is enough.
bool ConstructionBuilding::IsInSight() const {
    if (FarmScene::Instance && !FarmScene::Instance->IsOpen()) return false;
    if (!IsFarmAtHand()) return false;
    const auto camera = Camera::Main();
    if (!camera) return true;
    const Vec2 screen = camera->PixelSize(), cell = BaseGridSystem::Instance->cellSize;
    for (int i = 0; i < std::max(m_feast, 1); ++i) {
        const Vec2 middle = cell * (Vec2(i, 0) + 0.5f);
        const Vec3 seen = camera->WorldToScreen(object().WorldPosition() + Vec3(middle, 0));
        if (seen.z > 0 && seen.x > 0 && seen.y > 0 && seen.x < screen.x && seen.y < screen.y) return true;
    }
    return false;
}

void ConstructionBuilding::FoldAway() {
    constexpr float Apart = 0.35f, LiesThere = 0.1f, Falls = RoomFeast::ScaffoldFalls;
    if (m_feast > 0) {
        if (clock::Now() < s_nextFeast) return;
        s_nextFeast = clock::Now() + double(Apart);
        Spectacle::Begin(RoomFeast::All);
        PresentComforts(Room(), Falls + RoomFeast::LevelAfter + RoomFeast::LevelIsLarge);
        After(Falls, [this, cells = std::exchange(m_feast, 0)] { TouchGround(cells); });
    }
    m_isReady = false;
    for (const auto& piece : std::exchange(m_scaffold, {})) {
        if (!piece) continue;
        piece->Get<Animator>()->SetBool("IsReady", true);
        piece->Destroy(Falls + LiesThere);
    }
}

/// All rooms around feel it.
void ConstructionBuilding::TouchGround(int cells) {
    PlaySound(SoundType::Base_UnderConstruction);
    const float width = BaseGridSystem::Instance->cellSize.x * float(cells);
    for (const float share : {0.12f, 0.37f, 0.63f, 0.88f})
        gestures::Dust(object().WorldPosition() + Vec3(share * width, 0, 0));
    for (const auto& member : Room().Group()) {
        member->GiveWay();
        for (const auto& neighbour : member->ConnectedBaseRooms())
            if (neighbour->m_buildingData->controllerRoom() != Room().m_buildingData->controllerRoom())
                neighbour->GiveWay();
    }
    RoomFeast::Begin(Room(), cells);
}

BaseRoom& ConstructionBuilding::Room() const { return *object().Parent()->Get<BaseRoom>(); }

}  // namespace tundrel
