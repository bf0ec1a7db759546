#include "farm/characters/draworder_manager.h"

#include <algorithm>

#include "engine/base/numbers.h"
#include "engine/scene/type.h"

namespace tundrel {

// Called after all others, so that everybody stands where he will be drawn.
static const engine::KnownType<DraworderManager> known({.order = 2000});

int DraworderManager::SortedElement::CompareTo(const SortedElement* other) const {
    return !other || depth > other->depth ? 1 : depth < other->depth ? -1 : 0;
}

void DraworderManager::RegisterMoveable(const engine::Shared<IMoveable>& moveable) {
    moveables.push_back({moveable, engine::Cast<ISpawnable>(moveable)});
}

void DraworderManager::DeregisterMoveable(const engine::Shared<IMoveable>& moveable) {
    const auto found = std::ranges::find(moveables, moveable, &SortedElement::moveable);
    if (found != moveables.end()) moveables.erase(found);
}

void DraworderManager::LateFrame() {
    std::erase_if(moveables, [](SortedElement& element) {
        const auto view = element.spawnable ? element.spawnable->GetSpawnedMesh() : nullptr;
        if (view) element.depth = engine::ToInt(view->WorldPosition().z * 1000);
        return !view;
    });
    // Hardly anybody changes places from one frame to the next, and equal ones must not flicker.
    for (auto next = moveables.begin(); next != moveables.end(); ++next) {
        const auto place =
            std::upper_bound(moveables.begin(), next, *next, [](auto& a, auto& b) { return a.CompareTo(&b) < 0; });
        std::rotate(place, next, next + 1);
    }
    int counter = 0;
    for (const auto& element : moveables) element.moveable->SetDrawOrder(counter);
}

}  // namespace tundrel
