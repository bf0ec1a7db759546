#include "farm/rooms/construction_building.h"

#include <algorithm>
#include <utility>

#include "engine/base/clock.h"
#include "engine/render/camera.h"
#include "engine/render/sprite_renderer.h"
#include "engine/scene/template.h"
#include "engine/scene/tween.h"
#include "engine/scene/type.h"
#include "engine/scene/world.h"
#include "farm/base_grid_system.h"
#include "farm/base_room.h"
#include "farm/characters/gestures.h"
#include "farm/rooms/room_comfort.h"
#include "farm/scene/farm_scene.h"
#include "framework/farm_in_sight.h"
#include "framework/spectacle.h"
#include "items/kinds/building.h"
#include "scenes/object_pooler.h"
#include "scenes/play_sound.h"

namespace tundrel {

using namespace engine;

static const KnownType<ConstructionBuilding> known("ConstructionBuilding");

constexpr float Falls = 0.25f;  // seconds until the scaffold touches the ground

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
    m_feast = {};
    const auto cell = BaseGridSystem::Instance->cellSize;
    for (int first = 0; first < cells; first += 2) {
        auto& piece = m_piece->Copy(&object());
        piece.SetPosition({cell.x * float(first), 0, 0});
        piece.Get<SpriteRenderer>()->Size = {cell.x * float(std::min(2, cells - first)), cell.y};
        piece.SetActive(true);
        m_scaffold.push_back(&piece);
        // Somebody hammers behind it
        Tween::Sequence()
            .Interval(0.5f + 0.17f * float(first))
            .Append(Tween::ScaleY(piece, 1.015f, 0.06f))
            .Append(Tween::ScaleY(piece, 1, 0.14f))
            .Interval(0.5f)
            .Loop();
    }
}

void ConstructionBuilding::Celebrate(const Building& room) {
    m_isReady = true;
    m_feast = {std::max(room.GetUsedCells(), int(room.GridIndicies->size())), room.ItemTypeName()};
}

void ConstructionBuilding::Frame() {
    if (m_isReady && IsInSight()) FoldAway();
}

bool ConstructionBuilding::IsInSight() const {
    if (FarmScene::Instance && !FarmScene::Instance->IsOpen()) return false;
    if (!IsFarmFree() && !DoesSomebodyTalk()) return false;
    const auto camera = Camera::Main();
    if (!camera) return true;
    const Vec2 middle = BaseGridSystem::Instance->cellSize * Vec2(std::max(m_feast.cells, 1), 1) / 2.0f;
    const Vec3 seen = camera->WorldToScreen(object().WorldPosition() + Vec3(middle, 0));
    const Vec2 screen = camera->PixelSize();
    return seen.z > 0 && seen.x > 0 && seen.y > 0 && seen.x < screen.x && seen.y < screen.y;
}

void ConstructionBuilding::FoldAway() {
    constexpr float Apart = 0.35f, BeforeOthersSpeak = 1.2f, PaperIsThin = 1.1f;
    if (m_feast.cells > 0) {
        if (clock::Now() < s_nextFeast) return;
        s_nextFeast = clock::Now() + double(Apart);
        Spectacle::Begin(Falls + BeforeOthersSpeak);
        if (const auto room = object().Parent()->Get<BaseRoom>()) PresentComforts(*room, Falls + PaperIsThin);
        SwitchLightOn(BaseGridSystem::Instance->cellSize.x * float(m_feast.cells));
        After(Falls, [this, feast = std::exchange(m_feast, {})] { Begin(feast); });
    }
    m_isReady = false;
    for (const auto& piece : std::exchange(m_scaffold, {})) {
        if (!piece) continue;
        Tween::KillAll(*piece);
        Tween::ScaleY(*piece, 0, Falls).Ease(Ease::InQuad);
        piece->Destroy(Falls);
    }
}

/// It is dark behind the falling scaffold. Then the lamp flickers, and it is bright.
void ConstructionBuilding::SwitchLightOn(float width) {
    constexpr unsigned Night = 0x5B3129, Lamp = 0xF8D077;
    Object& light = m_light->Copy(&object());
    auto& shine = *light.Get<SpriteRenderer>();
    shine.Size = {width, BaseGridSystem::Instance->cellSize.y};
    light.SetActive(true);
    auto flickering = Tween::Sequence();
    const auto shines = [&](unsigned color, float from, float to, float seconds) {
        flickering.Append(Tween::Call([&shine, color, from] { shine.Tint = Color::Hex(color, from); }))
            .Append(Tween::Of(shine, &SpriteRenderer::Tint, &SpriteRenderer::Tint, Color::Hex(color, to), seconds));
    };
    shines(Night, 0, 0.6f, 0.08f);
    shines(Night, 0.6f, 0.6f, Falls - 0.08f);
    shines(Lamp, 0.5f, 0.2f, 0.07f);
    shines(Night, 0.45f, 0.4f, 0.07f);
    shines(Lamp, 0.7f, 0, 0.5f);
    flickering.With(light);
    light.Destroy(1);
}

void ConstructionBuilding::Begin(const Feast& feast) {
    constexpr float GarlandHangs = 6, PaperFalls = 4;
    const Vec2 cell = BaseGridSystem::Instance->cellSize;
    const Vec3 corner = object().WorldPosition();
    for (int i = 0; i < feast.cells; ++i) {
        Object& garland = m_garland->Copy(object().Parent());
        garland.SetPosition({cell.x * (float(i) + 0.5f), cell.y, 0});
        garland.SetActive(true);
        garland.Destroy(GarlandHangs);
    }
    for (float x = cell.x; x < cell.x * float(feast.cells) + 0.1f; x += 2 * cell.x) {
        gestures::Dust(corner + Vec3(x, 0, 0));
        if (const auto pool = ObjectPooler::instance)
            pool->SpawnFromPool("FX_RoomFinish", corner + Vec3(x, cell.y / 2, 0), Quat(1, 0, 0, 0), PaperFalls);
    }
    gestures::Cheer(corner + Vec3(cell * Vec2(feast.cells, 1) / 2.0f, 0));
    if (const auto audio = AudioManager::Instance) {
        audio->PlayOneShot(SoundType::Construction_Complete);
        audio->After(0.5f, [audio, sound = AudioManager::GetRoomSpecificSoundType(feast.roomType)] {
            audio->PlayOneShot(sound);
        });
    }
}

}  // namespace tundrel
