#include "farm/rooms/room_comfort.h"

#include "data/building_lookups.h"
#include "engine/render/sprite_renderer.h"
#include "engine/scene/tween.h"
#include "engine/scene/type.h"
#include "farm/base_room.h"
#include "items/kinds/building.h"

namespace tundrel {

using namespace engine;

namespace {

const KnownType<RoomComfort> known;

unsigned LevelOf(const RoomComfort& comfort, const Building& room) {
    return comfort.Level > 0 ? comfort.Level : BuildingLookups::MaxBuildingLevel(room.ItemTypeName());
}

void Show(Object& walls, const Building& room, unsigned level) {
    const bool isFirst = walls.Get<SpriteRenderer>()->IsEnabled();
    for (const auto& comfort : walls.GetAllInChildren<RoomComfort>(true))
        comfort->object().SetActive(level > 1 && level >= LevelOf(*comfort, room) &&
                                    (comfort->Until == 0 || level < comfort->Until) && (isFirst || !comfort->Once));
}

void Breathe(SpriteRenderer& picture) {
    picture.Tint.a = 0.25f;
    Tween::Of(picture, &SpriteRenderer::Tint, &SpriteRenderer::Tint, Color(), 0.8f)
        .Ease(Ease::InOutSine)
        .LoopForthAndBack();
}

Ref<Object> GlowBehind(const SpriteRenderer& picture, const Object& pattern) {
    constexpr float Around = 0.25f;
    const Box box = picture.Bounds();
    Object& glow = pattern.Copy(&picture.object());
    glow.SetPosition(Vec3(box.min + box.size / 2.0f, 0));
    glow.SetActive(true);
    auto& light = *glow.Get<SpriteRenderer>();
    light.Size = box.size + 2 * Around;
    Breathe(light);
    return &glow;
}

Ref<Object> WallsOf(const BaseRoom& room) { return room.object().Find("Walls"); }

}  // namespace

void ShowComforts(Object& walls, const Building& room) { Show(walls, room, room.Level()); }

void PresentComforts(const BaseRoom& room, float after) {
    constexpr float Unfolds = 0.45f, Shines = 3;
    const Building& building = *room.m_buildingData;
    for (const auto& member : room.Group()) {
        const auto walls = WallsOf(*member);
        if (!walls) continue;
        for (const auto& comfort : walls->GetAllInChildren<RoomComfort>()) {
            if (LevelOf(*comfort, building) != building.Level()) continue;
            Object& thing = comfort->object();
            GlowBehind(*thing.Get<SpriteRenderer>(), *walls->Find("Glow"))->Destroy(after + Shines);
            const Vec3 size = thing.Scale();
            thing.SetScale(Vec3(0));
            Tween::Scale(thing, size, Unfolds).Ease(Ease::OutBack).Delay(after);
        }
    }
}

ComfortsToCome::ComfortsToCome(const Building& room) {
    const auto body = BaseRoom::Of(room);
    const unsigned next = room.Level() + 1;
    if (!body || next > BuildingLookups::MaxBuildingLevel(room.ItemTypeName())) return;
    m_rooms = body->Group();
    for (const auto& member : m_rooms) {
        const auto walls = WallsOf(*member);
        Show(*walls, room, next);
        for (const auto& comfort : walls->GetAllInChildren<RoomComfort>()) {
            if (LevelOf(*comfort, room) != next) continue;
            auto& picture = *comfort->object().Get<SpriteRenderer>();
            Breathe(picture);
            m_glows.push_back(GlowBehind(picture, *walls->Find("Glow")));
        }
    }
}

ComfortsToCome::~ComfortsToCome() {
    for (const auto& glow : m_glows)
        if (glow) glow->Destroy();
    for (const auto& member : m_rooms) {
        const auto walls = member ? WallsOf(*member) : nullptr;
        if (!walls) continue;
        for (const auto& comfort : walls->GetAllInChildren<RoomComfort>()) {
            auto& picture = *comfort->object().Get<SpriteRenderer>();
            Tween::KillAll(picture);
            picture.Tint = {};
        }
        ShowComforts(*walls, *member->m_buildingData);
    }
}

}  // namespace tundrel
