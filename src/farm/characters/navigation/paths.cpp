#include "engine/base/log.h"
#include "farm/base_room.h"
#include "farm/characters/navigation/navigation_manager.h"
#include "farm/jobs/process_manager.h"
#include "items/kinds/building.h"
#include "items/kinds/character.h"

// From room to room.
namespace tundrel {

using engine::Shared;
using Path = std::vector<PathElement>;

engine::Vec3 PathElement::Place() const { return engine::Vec3(frame->WorldMatrix() * engine::Vec4(offset, 1)); }

void NavigationManager::Append(Path& path, const Shared<Building>& room, const PathRoute& route) {
    for (const auto& point : route.Elements) path.push_back({room, &route.object(), point});
}

bool NavigationManager::RecursivePath(Path& path, const Shared<Building>& current, const Shared<Building>& target,
                                      int& touchedRooms) const {
    if (!current || !target || !current->SpawnedMesh) return false;
    if (current == target) return true;
    const auto steps = m_ways.Find(*current, *target);
    const int rooms = int(steps.size()) - 1;  // without the first one
    if (steps.empty() || rooms >= touchedRooms) return false;
    touchedRooms = rooms;
    path.reserve(path.size() + 4 * steps.size());
    for (const auto& step : steps)
        if (step.path) Append(path, step.room, *step.path);
    return true;
}

Path NavigationManager::GetPath(const Shared<Building>& target, const Shared<Building>& start, int& touchedRooms,
                                const Path& before) const {
    if (!target || !start) {
        engine::log::Error("rooms not found");
        return {};
    }
    Path path = before;
    if (const auto room = BaseRoom::Of(start))
        for (const auto& point : room->GetFreerunTransformsForLeaving())
            path.push_back({start, start->SpawnedMesh, point - start->SpawnedMesh->WorldPosition()});
    RecursivePath(path, start, target, touchedRooms);
    return path;
}

Path NavigationManager::GetPath(const RoomSlot& slot, const Shared<Building>& start, int& touchedRooms,
                                const Path& before) const {
    const auto& character = slot.assignedDynamic();
    const auto target = character ? character->GetPlacedBuilding() : nullptr;
    auto path = GetPath(target, start, touchedRooms, before);
    if (target && start) path.push_back({target, &slot.object()});
    return path;
}

}  // namespace tundrel
