/*
 * Draws the frames round a room and its group: one for selecting and hovering, one for a room with
 * something to collect, and a lock where dropping is refused. Both frames get their size from
 * PlaceOfAll, which joins the boxes of the group, and Surround fits the picture to it. The grid
 * and the room's building must exist, as the box is built from cell size and cell count.
 */
#include "farm/rooms/selection_behaviour.h"

#include "engine/scene/tween.h"
#include "engine/scene/type.h"
#include "farm/base_grid_system.h"
#include "farm/base_room.h"
#include "items/kinds/building.h"

namespace tundrel {

using engine::Color;
using engine::Tween;
using engine::Vec2;
using engine::Vec3;

namespace {

const engine::KnownType<SelectionBehaviour> known;

engine::Box PlaceOf(const BaseRoom& room) {
    const Vec2 cell = BaseGridSystem::Instance->cellSize;
    // The room's position is the lower left corner. Three cells of 2 by 3 units give a box of 6 by
    // 3.
    return {Vec2(room.object().WorldPosition()), cell * Vec2(room.m_buildingData->GetGridIndicies().size(), 1)};
}

engine::Box PlaceOfAll(const BaseRoom& room) {
    engine::Box all = PlaceOf(room);
    for (const auto& member : room.Group()) {
        const auto place = PlaceOf(*member);
        const Vec2 low = glm::min(all.min, place.min);
        all = {low, glm::max(all.max(), place.max()) - low};
    }
    return all;
}

/// The frame is drawn round a square of 1.6 units: what lies beyond that stays as it is.
void Surround(engine::SpriteRenderer& frame, const engine::Box& place) {
    // A picture drawn 2 units wide has 0.4 beyond the square, so a place 6 wide gives a frame of
    // 6.4. The pivot terms cancel that growth, which keeps the frame's upper left corner at the
    // same distance from the place's corner at any size.
    if (!frame.GetSprite()) return;
    const Vec2 drawn = frame.GetSprite()->Size(), pivot = frame.GetSprite()->pivot;
    frame.Size = drawn - 1.6f + place.size;
    const Vec2 upperLeft(place.min.x, place.max().y);
    const Vec2 border(pivot.x * drawn.x, (pivot.y - 1) * drawn.y);  // from 0,0 to the upper left of the picture
    frame.object().SetWorldPosition(
        {upperLeft - border + Vec2(pivot.x * frame.Size.x, (pivot.y - 1) * frame.Size.y), 0});
}

Color ColorOf(SelectionState state) {
    switch (state) {
        case SelectionState::Selected:
            return {};
        case SelectionState::Hover:
            return Color::Hex(0xB9D19C);
        case SelectionState::SelfHover:
            return Color::Hex(0xFAE4C3);
        case SelectionState::NotAllowedHover:
            return Color::Hex(0xEC7760);
    }
    return {};
}

}  // namespace

void SelectionBehaviour::SetSelection(SelectionState state, const BaseRoom& room) {
    // Read before the frame is switched on, as it decides whether to fade in. A frame already
    // shown changes colour at once.
    const bool wasThere = m_frame->object().IsActiveSelf();
    Surround(*m_frame, PlaceOfAll(room));
    m_frame->object().SetActive(true);
    // A fade still running would go on writing the old colour over the new Tint.
    Tween::KillAll(*m_frame);
    m_frame->Tint = ColorOf(state);
    if (!wasThere) {
        m_frame->Tint.a = 0;
        Tween::Of(*m_frame, &engine::SpriteRenderer::Tint, &engine::SpriteRenderer::Tint, ColorOf(state), 0.15f);
    }
    m_lock->SetWorldPosition(CenterOfBorder(room));
    m_lock->SetActive(state == SelectionState::NotAllowedHover);
}

void SelectionBehaviour::DisableSelection() {
    m_frame->object().SetActive(false);
    m_lock->SetActive(false);
}

void SelectionBehaviour::SetReadyEventState(bool isReady, const BaseRoom& room) {
    // The controller alone shows this frame, so a group gets one and not one for each room.
    isReady = isReady && room.IsController();
    if (isReady) Surround(*m_ready, PlaceOfAll(room));
    m_ready->object().SetActive(isReady);
}

engine::Box SelectionBehaviour::Border(const BaseRoom& room) { return PlaceOfAll(room); }
Vec3 SelectionBehaviour::CenterOfBorder(const BaseRoom& room) const { return {Border(room).center(), 0}; }

std::vector<Vec3> SelectionBehaviour::BorderPositions(const BaseRoom& room) const {
    std::vector<Vec3> middles;
    for (const auto& member : room.Group()) middles.push_back({PlaceOf(*member).center(), 0});
    return middles;
}

}  // namespace tundrel
