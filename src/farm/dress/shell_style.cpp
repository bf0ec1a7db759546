#include <algorithm>
#include <cmath>

#include "engine/render/sprite_renderer.h"
#include "engine/scene/type.h"
#include "farm/dress/style_item.h"
#include "farm/scene/farm_layers.h"
#include "farm/scene/outdoors.h"

namespace tundrel {

using namespace engine;

static const KnownType<HouseStyle> knownHouse;
static const KnownType<BarnStyle> knownBarn;

static constexpr float Near = 0.01f;  // rooms join without a gap

/// Pieces of one column pop up together, so they hang on it.
SpriteRenderer& ShellStyle::PutPiece(const std::string& name, Vec2 place, int order) {
    auto& column = m_columns[int(std::lround(place.x / 2.5f))];
    if (!column) column = &PutGroup({place.x, 0, 0});
    Object& object = Object::Make(name, &*column);
    object.SetPosition(Vec3(place, 0) - column->Position());
    auto& picture = object.Add<SpriteRenderer>();
    picture.SetSprite(Piece(m_isBarn ? "barn-" + name : name));
    picture.Order = order;
    return picture;
}

void ShellStyle::Build(const FarmPlan& farm) {
    m_columns.clear();
    for (const auto& room : farm.rooms)
        if (room.isBarn == m_isBarn && !room.IsOpenAir()) BuildFrame(room, farm.rooms);
    for (const auto& run : FeetOf(farm.rooms))
        if (run.isBarn == m_isBarn) BuildFoot(run);
    std::vector<RoofRun> roofs = RoofsOver(farm.rooms);
    std::erase_if(roofs, [this](const RoofRun& run) { return run.isBarn != m_isBarn; });
    for (const auto& run : roofs) BuildRoof(run);
    Adorn(farm, roofs);
}

void ShellStyle::BuildFrame(const RoomPlace& room, const std::vector<RoomPlace>& rooms) {
    using farm_layers::Shells;
    PutPiece("frame-room", {room.corner.x, room.Top()}, Shells).Size = {room.width, room.height};
    for (float x = room.corner.x; x < room.Right() - Near; x += room.column)
        PutPiece("frame-ornament", {x, room.corner.y}, Shells + 1);
    if (!HasRoomAt(rooms, room.corner.x - room.column / 2, room.corner.y)) PutPiece("frame-left", room.corner, Shells);
    if (!HasRoomAt(rooms, room.Right() + room.column / 2, room.corner.y))
        PutPiece("frame-right", {room.Right(), room.corner.y}, Shells);
}

/// It is drawn one unit wide, and keeps what hangs over on both sides.
void ShellStyle::BuildFoot(const RoofRun& run) {
    auto& picture = PutPiece("frame-foot", {run.left, 0}, farm_layers::Shells - 1);
    const auto& drawn = picture.GetSprite();
    if (!drawn) return;
    const Vec2 size = drawn->Size();
    picture.Size = {size.x - 1 + run.right - run.left, size.y};
    const float overhang = drawn->pivot.x * size.x;
    picture.object().SetWorldPosition({run.left - overhang + drawn->pivot.x * picture.Size.x, 0, 0});
}

/// A roof that leans against a higher house has a piece of its wall.
void ShellStyle::BuildRoof(const RoofRun& run) {
    const float cell = run.column;
    const int count = int(std::lround((run.right - run.left) / cell));
    for (int i = 0; i < count; ++i) {
        const bool isFirst = i == 0, isLast = i == count - 1;
        const bool endsLeft = isFirst && run.leftFree, endsRight = isLast && run.rightFree;
        const bool leansLeft = isFirst && !run.leftFree, leansRight = isLast && !run.rightFree;
        std::string shape = endsLeft == endsRight ? "roof-middle" : endsLeft ? "roof-left" : "roof-right";
        if (shape == "roof-middle" && (leansLeft || leansRight))
            if (const char* wall = leansLeft && leansRight ? "roof-between" : "roof-inside"; HasPiece(wall))
                shape = wall;
        const bool isMirrored = shape == "roof-inside" && leansRight;
        auto& picture = PutPiece(shape, {run.left + cell * float(i + isMirrored), run.bottom}, farm_layers::Roofs);
        const float joined = isLast ? 1 : 1 + 0.02f / cell;  // no sky between two pieces
        picture.object().SetScale({isMirrored ? -joined : joined, 1, 1});
    }
}

// --- The farmhouse

void HouseStyle::Adorn(const FarmPlan& farm, const std::vector<RoofRun>& roofs) {
    using farm_layers::Roofs;
    const auto smokeOver = [this](SpriteRenderer& chimney, float height) {
        Object& smoke = Object::Make("Smoke", &chimney.object());
        smoke.SetPosition({0, height, 0});
        smoke.Add<Smoke>().SetSprite(Piece("smoke"));
    };
    bool hasChimney = false;
    for (const auto& run : roofs) {
        if (run.right - run.left < 3 * run.column - Near) continue;
        PutPiece("dormer", {(run.left + run.right) / 2, run.bottom}, Roofs + 2);
        smokeOver(PutPiece("chimney", {std::lerp(run.left, run.right, 0.83f), run.bottom}, Roofs - 1), 2.1f);
        hasChimney = true;
    }
    // No roof has room for one: then it stands beside the house, from the ground up
    const auto floors = farm.outline.GetMaxLeftSideUps(BuildingType::Farmhouse);
    if (!hasChimney && !floors.empty()) {
        for (const Vec3 floor : floors) PutPiece("chimney-floor", Vec2(floor), farm_layers::Shells - 2);
        const Vec2 top = Vec2(floors.back()) + Vec2(0, 3);
        smokeOver(PutPiece("chimney-head", top, Roofs - 1), 2.1f);
    }
    if (HasRoomAt(farm.rooms, -0.1f, 0)) Put(*m_entrance);
}

// --- The barn

/// Its vane turns on the highest roof; of several that are as high, on the first.
void BarnStyle::Adorn(const FarmPlan&, const std::vector<RoofRun>& roofs) {
    const auto highest = std::ranges::max_element(roofs, {}, &RoofRun::bottom);
    if (highest == roofs.end()) return;
    const auto& [left, right, bottom, leftFree, rightFree, grid, isBarn, cell] = *highest;
    if (right - left < 2 * cell - Near) return;
    PutPiece("dormer", {(left + right) / 2, bottom}, farm_layers::Roofs + 2);
    if (right - left > 3 * cell - Near) PutPiece("vane", {left + cell * 0.95f, bottom}, farm_layers::Roofs - 1);
}

}  // namespace tundrel
