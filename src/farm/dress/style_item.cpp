#include "farm/dress/style_item.h"

#include <algorithm>
#include <cmath>

#include "engine/render/sprite_renderer.h"
#include "engine/scene/tween.h"
#include "engine/scene/type.h"
#include "farm/scene/frieze.h"

namespace tundrel {

using namespace engine;

static const KnownType<WeatherStyle> knownWeather;
static const KnownType<EnviromentStyle> knownEnviroment;
static const KnownType<GateStyle> knownGate;

static constexpr float Gate = 5.5f;  // where it stands
static constexpr float FadeTime = 0.4f;

float LeftEnd(const FarmPlan& farm) {
    float left = 0;
    for (const auto& room : farm.rooms) left = std::min(left, room.corner.x);
    return left;
}

float RightEnd(const FarmPlan& farm) {
    float right = 0;
    for (const auto& room : farm.rooms) right = std::max(right, room.Right());
    return right;
}

std::string StyleItem::Piece(const std::string& name) const {
    const std::string own = m_look + "-" + name;
    return sprites::Find(own) ? own : sprites::Find(name) ? name : "";
}

void StyleItem::Wear(const std::string& look) {
    m_look = look;
    for (const auto& picture : object().GetAllInChildren<SpriteRenderer>(true))
        picture->SetSprite(Piece(picture->SpriteName()));
    for (const auto& frieze : object().GetAllInChildren<Frieze>(true)) frieze->SetSprite(Piece(frieze->SpriteName()));
}

void StyleItem::Style(const FarmPlan& farm) {
    for (const auto& piece : std::exchange(spawnedObjects, {}))
        if (piece) piece->Destroy();
    Build(farm);
}

Object& StyleItem::Put(const Object& part, Vec3 by, bool isMirrored) {
    Object& copy = part.Copy(&object());
    copy.SetPosition(part.Position() + by);
    if (isMirrored) copy.SetScale(copy.Scale() * Vec3(-1, 1, 1));
    copy.SetActive(true);
    spawnedObjects.push_back(&copy);
    return copy;
}

Object& StyleItem::PutGroup(Vec3 place) {
    Object& group = Object::Make("Group", &object());
    group.SetPosition(place);
    spawnedObjects.push_back(&group);
    return group;
}

// --- One look after another

/// A tree in the yard pops up by itself, a wall with all that hangs on it.
static void GatherPieces(Object& object, std::vector<Object*>& pieces) {
    const bool isOnePiece = object.Name() == "Group" || object.Get<Visual>();
    if (isOnePiece) return pieces.push_back(&object);
    for (Object* child : object.Children()) GatherPieces(*child, pieces);
}

/// Sky and land come and go like light.
static void Fade(Object& scenery, bool isComing, float seconds) {
    for (const auto& picture : scenery.GetAllInChildren<SpriteRenderer>()) {
        Color shown = picture->Tint, gone = shown;
        gone.a = 0;
        if (isComing) picture->Tint = gone;
        Tween::Of(*picture, &SpriteRenderer::Tint, &SpriteRenderer::Tint, isComing ? shown : gone, seconds);
    }
    for (const auto& frieze : scenery.GetAllInChildren<Frieze>()) {
        if (isComing) frieze->Alpha = 0;
        Tween::Of(*frieze, &Frieze::Alpha, &Frieze::Alpha, isComing ? 1.0f : 0.0f, seconds);
    }
}

float StyleItem::Arrive() {
    if (IsScenery()) {
        Fade(object(), true, FadeTime);
        return FadeTime;
    }
    constexpr float EachColumn = 0.04f / 2.5f, All = 0.6f, Up = 0.17f, Back = 0.08f;
    std::vector<Object*> pieces;
    for (const auto& piece : spawnedObjects) GatherPieces(*piece, pieces);
    const auto wayTo = [](const Object* piece) { return std::abs(piece->WorldPosition().x - Gate); };
    float farthest = 1;
    for (const Object* piece : pieces) farthest = std::max(farthest, wayTo(piece));
    for (Object* piece : pieces) {
        const Vec3 size = piece->Scale();
        piece->SetScale({size.x, size.y * 0.01f, size.z});
        Tween::Sequence()
            .Append(
                Tween::ScaleY(*piece, size.y * 1.08f, Up).Delay(wayTo(piece) * std::min(EachColumn, All / farthest)))
            .Append(Tween::ScaleY(*piece, size.y, Back));
    }
    return All + Up + Back;
}

void StyleItem::StepBack() {
    for (const auto& picture : object().GetAllInChildren<Visual>(true)) picture->Order -= 10;
    if (IsScenery()) Fade(object(), false, FadeTime);
}

// --- Country and gate

void EnviromentStyle::Build(const FarmPlan& farm) {
    Put(*m_left, {LeftEnd(farm), 0, 0});
    Put(*m_right, {RightEnd(farm), 0, 0});
}

void GateStyle::Build(const FarmPlan& farm) {
    float column = 0;
    for (const auto& room : farm.rooms) {
        column = room.column;
        if (room.type == "Entrance") Put(*m_gate, Vec3(room.corner, 0));
    }
    for (const Vec3 place : farm.outline.GetFieldsPos(0, GridId(-1))) Put(*m_fence, place);
    Put(*m_end, farm.outline.GetLeftGrid() + Vec3(2 * column, 0, 0), true);
    Put(*m_end, farm.outline.GetRightGrid());
}

}  // namespace tundrel
