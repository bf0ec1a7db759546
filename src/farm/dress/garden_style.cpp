#include <cmath>

#include "engine/scene/type.h"
#include "farm/dress/style_item.h"

namespace tundrel {

using namespace engine;

static const KnownType<GardenStyle> known;

void GardenStyle::Build(const FarmPlan& farm) {
    if (farm.rooms.empty()) return;
    const Vec3 column(farm.rooms.front().column, 0, 0);
    for (const auto& room : farm.rooms) {
        if (room.type == "Entrance") Put(*m_yard, Vec3(room.corner, 0));
        if (room.corner.y == 0)
            for (Vec3 place(room.corner, 0); place.x < room.Right() - 0.1f; place += column) PutBed(place);
    }
    Put(*m_leftEnd, {LeftEnd(farm), 0, 0});
    Put(*m_rightEnd, {RightEnd(farm), 0, 0});

    enum Beside { RoomBefore = 1, RoomAfter, Both, Nothing };  // as the columns of a grid are counted
    const GridId field(1), farmhouse(2), all(-1);
    const auto putBorders = [&](GridId grid, Beside beside, bool left, bool right) {
        for (const Vec3 place : farm.outline.GetFieldsPos(beside, grid)) {
            if (left) Put(*m_border, place);
            if (right) Put(*m_border, place + column, true);
        }
    };
    putBorders(field, RoomBefore, true, false);
    putBorders(field, RoomAfter, false, true);
    putBorders(farmhouse, RoomBefore, false, true);
    putBorders(farmhouse, RoomAfter, true, false);
    putBorders(all, Both, true, true);
    for (const Vec3 place : farm.outline.GetFieldsPos(Nothing, all)) Put(*m_meadow, place);
}

/// The same cell always has the same flowers.
void GardenStyle::PutBed(Vec3 place) {
    const int number = int(std::lround(place.x / 2.5f)), count = m_beds->ChildCount();
    for (const Object* plant : m_beds->Child((number % count + count) % count).Children())
        Put(*plant, place).SetParent(&*m_plants);
}

}  // namespace tundrel
