#include "farm/scene/resident.h"

#include <limits>

#include "engine/scene/world.h"

namespace tundrel {

using namespace engine;

Ref<Resident> Resident::Under(const Ray& ray) {
    Ref<Resident> nearest;
    float distance = std::numeric_limits<float>::max();
    for (Object* root : world::Roots())
        for (const auto& resident : root->GetAllInChildren<Resident>()) {
            const auto body = resident->object().GetInChildren<BoxCollider>();
            const auto hit = body ? body->Hit(ray) : std::nullopt;
            if (!hit || hit->distance >= distance) continue;
            nearest = resident;
            distance = hit->distance;
        }
    return nearest;
}

}  // namespace tundrel
