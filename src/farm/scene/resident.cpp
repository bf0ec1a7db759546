/*
 * Gathers the residents from all object trees anew on each call, and finds the one whose box a ray
 * meets first.
 */
#include "farm/scene/resident.h"

#include <algorithm>
#include <iterator>
#include <limits>

#include "engine/scene/world.h"

namespace tundrel {

using namespace engine;

std::vector<Ref<Resident>> Resident::All() {
    std::vector<Ref<Resident>> all;
    for (Object* root : world::Roots()) std::ranges::copy(root->GetAllInChildren<Resident>(), std::back_inserter(all));
    return all;
}

Ref<Resident> Resident::Under(const Ray& ray) {
    Ref<Resident> nearest;
    float distance = std::numeric_limits<float>::max();
    for (const auto& resident : All()) {
        const auto body = resident->object().GetInChildren<BoxCollider>();
        // A resident without a box counts as missed.
        const auto hit = body ? body->Hit(ray) : std::nullopt;
        // At equal distance the one found first stays.
        if (!hit || hit->distance >= distance) continue;
        nearest = resident;
        distance = hit->distance;
    }
    return nearest;
}

}  // namespace tundrel
