#include "farm/rooms/construction_building.h"

#include <algorithm>

#include "engine/render/sprite_renderer.h"
#include "engine/scene/tween.h"
#include "engine/scene/type.h"
#include "farm/base_grid_system.h"

namespace tundrel {

using engine::Tween;

static const engine::KnownType<ConstructionBuilding> known("ConstructionBuilding");

void ConstructionBuilding::InitConstruction(int cells) {
    for (const auto& old : m_scaffold)
        if (old) old->Destroy();
    m_scaffold.clear();
    const auto cell = BaseGridSystem::Instance->cellSize;
    for (int first = 0; first < cells; first += 2) {
        auto& piece = m_piece->Copy(&object());
        piece.SetPosition({cell.x * float(first), 0, 0});
        piece.Get<engine::SpriteRenderer>()->Size = {cell.x * float(std::min(2, cells - first)), cell.y};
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

void ConstructionBuilding::CompleteSequence() {
    for (const auto& piece : m_scaffold) {
        if (!piece) continue;
        Tween::KillAll(*piece);
        Tween::ScaleY(*piece, 0, Falls).Ease(engine::Ease::InQuad);
        piece->Destroy(Falls);
    }
    m_scaffold.clear();
}

}  // namespace tundrel
