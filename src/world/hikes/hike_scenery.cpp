#include "world/hikes/hike_scenery.h"

#include <algorithm>
#include <cmath>

#include "engine/scene/tween.h"

namespace tundrel {

using namespace engine;

namespace {

constexpr float PixelsOfUnit = 67, DrawnUnit = 100;
constexpr float Lifted = 0.4f;  // the ground lies so much higher than it was drawn
constexpr float AirTile = 320;
constexpr int BehindTheWay = -1000, StoneOrder = 50;

SpriteRenderer& Put(const std::string& sprite, Object& parent, Vec2 place, int order) {
    Object& thing = Object::Make(sprite, &parent);
    thing.SetPosition(HikeScenery::At(place));
    auto& picture = thing.Add<SpriteRenderer>();
    picture.SetSprite(sprite);
    picture.Order = order;
    return picture;
}

}  // namespace

Vec3 HikeScenery::At(Vec2 place) { return Vec3(OnSheet(place) / DrawnUnit, 0); }

Vec2 HikeScenery::OnSheet(Vec2 place) {
    return {place.x - HikeMapFile::ScreenWidth / 2, HikeMapFile::ScreenHeight / 2 - place.y};
}

float HikeScenery::CameraAt(float x) { return (x - HikeMapFile::ScreenWidth / 2) / PixelsOfUnit; }

void HikeScenery::Build(Object& map, const HikeMapFile& file) {
    map.SetScale(Vec3(DrawnUnit / PixelsOfUnit));
    AnchorIdx = file.anchor;
    for (int i = 0; i < int(file.layers.size()); ++i) AddLayer(map, file, i);
    Ground().SetPosition({0, Lifted, 0});
    LayStones(file);
    AddForks(file.path);
    InteractionCanvas = &AddSheet("Pins", PinOrder);
    m_buttons = &AddSheet("Buttons", ButtonOrder);
}

Canvas& HikeScenery::AddSheet(const char* name, int order) {
    Object& sheet = Object::Make(name, &Ground());
    sheet.Add<Rect>().SetSize({0, 0});
    auto& canvas = sheet.Add<Canvas>();
    canvas.SetKind(Canvas::Kind::World);
    canvas.SetOrder(order);
    sheet.SetPosition(Vec3(0));  // until now it has covered the screen
    sheet.SetScale(Vec3(1 / DrawnUnit));
    return canvas;
}

void HikeScenery::AddLayer(Object& map, const HikeMapFile& file, int index) {
    constexpr float Width = HikeMapFile::ScreenWidth;
    const auto& layer = file.layers[std::size_t(index)];
    Object& parent = Object::Make("Layer", &map);
    HikeLayer.push_back(&parent);
    LayerOffset.push_back(layer.offset);
    int order = (index > file.anchor ? InFront : BehindTheWay) + index * 20;
    // What moves with the camera is passed more slowly, so it needs not be as long as the way.
    const float last = (file.screens - 1) * Width * (1 - layer.offset) + Width;
    for (const auto& thing : layer.things) {
        if (thing.drift != Vec2(0)) {
            AddAir(parent, thing, order++);
            continue;
        }
        if (!thing.isOnEachScreen) {
            Put(thing.sprite, parent, thing.place, order++).object().SetScale(Vec3(thing.scale));
            continue;
        }
        for (float x = -Width; x <= last; x += Width)
            Put(thing.sprite, parent, {x + thing.place.x, thing.place.y}, order);
        ++order;
    }
}

void HikeScenery::AddAir(Object& layer, const HikeMapFile::Thing& thing, int order) {
    Object& air = Object::Make("Air", &layer);
    m_air.emplace_back(&air, thing.drift);
    for (float x = -2 * AirTile; x < thing.width; x += AirTile)
        for (float y = -2 * AirTile; y < HikeMapFile::ScreenHeight + AirTile; y += AirTile)
            Put(thing.sprite, air, {x, y}, order);
}

void HikeScenery::MoveAir(double seconds) {
    const auto along = [&](float speed) {
        const double way = std::fmod(seconds * double(speed), double(AirTile));
        return float(way < 0 ? way + double(AirTile) : way) / DrawnUnit;
    };
    for (const auto& [air, speed] : m_air) air->SetPosition({along(speed.x), -along(speed.y), 0});
}

void HikeScenery::LayStones(const HikeMapFile& file) {
    const auto& places = file.path.hikeWaypoints;
    for (int to = 0; to < int(places.size()); ++to)
        for (const auto& way : places[std::size_t(to)].InConnection) {
            auto& stretch = m_way.emplace_back(Stretch{to == 0 ? HikeWaypoint::None : way.HikeWaypointID, to, {}});
            if (way.Look.empty()) continue;
            for (std::size_t i = 0; i < way.Parts.size(); ++i) {
                auto& stone = Put(way.Look, Ground(), way.Parts[i], StoneOrder);
                stone.Tint = file.disabledPathColor;
                stone.object().SetScale(Vec3(1 + (float(i % 3) - 1) * 0.08f));  // no two are the same
                stone.object().SetRotationZ(float(i * 37 % 13) - 6);
                stretch.stones.push_back(&stone);
            }
        }
}

Object& HikeScenery::PutOnTheWay(const std::string& sprite, Vec2 place) const {
    return Put(sprite, Ground(), place, StoneOrder + 2).object();
}

/// The stones of a way that can be opened, up to where both are one again.
void HikeScenery::AddForks(const HikePathData& path) {
    constexpr float Finger = 24;
    for (int i = 0; i < int(path.hikeWaypoints.size()); ++i) {
        const auto& head = path.hikeWaypoints[std::size_t(i)];
        if (head.LockedIndex == HikeWaypoint::None) continue;
        Vec2 least = head.Place, most = head.Place;
        for (int at = 0; at < int(path.hikeWaypoints.size()); ++at) {
            const auto& place = path.hikeWaypoints[std::size_t(at)];
            if (at != i && place.PreCheckID != i) continue;
            for (const Vec2 stone : place.InConnection[0].Parts) {
                least = glm::min(least, stone);
                most = glm::max(most, stone);
            }
        }
        Object& box = Object::Make("Way" + std::to_string(i), &Ground());
        box.SetPosition(At((least + most) / 2.0f));
        auto& collider = box.Add<BoxCollider>();
        collider.Size = Vec3((most - least + 2 * Finger) / DrawnUnit, 0.2f);
        m_forks.emplace_back(i, &collider);
    }
}

void HikeScenery::MoveLayers(float cameraX) {
    const float ground = Ground().Position().x;
    for (std::size_t i = 0; i < HikeLayer.size(); ++i) {
        if (int(i) == AnchorIdx) continue;
        const Vec3 place = HikeLayer[i]->Position();
        HikeLayer[i]->SetPosition({ground + cameraX * LayerOffset[i] * PixelsOfUnit / DrawnUnit, place.y, place.z});
    }
}

/// Stone after stone.
void HikeScenery::ShowRoute(const HikeRoute& route, const HikeMapFile& file) {
    constexpr float OneAfterTheOther = 0.03f, Change = 0.12f;
    const auto& taken = route.currentAllowedPath;
    for (auto& stretch : m_way) {
        const auto here = std::ranges::find(taken, stretch.to);
        const int before = here == taken.end() || here == taken.begin() ? HikeWaypoint::None : *(here - 1);
        const bool isTaken = here != taken.end() && before == stretch.from;
        if (std::exchange(stretch.isTaken, isTaken) == isTaken) continue;
        const Color& color = isTaken ? file.currentPathColor : file.disabledPathColor;
        for (const auto& stone : stretch.stones) stone->Order = StoneOrder + isTaken;  // both ways share the last one
        for (std::size_t i = 0; i < stretch.stones.size(); ++i)
            Tween::Of(*stretch.stones[i], &SpriteRenderer::Tint, &SpriteRenderer::Tint, color, Change)
                .Delay(float(i) * OneAfterTheOther);
    }
}

}  // namespace tundrel
