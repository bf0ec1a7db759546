#pragma once

#include <vector>

#include "engine/base/shared.h"
#include "engine/input/picking.h"

namespace tundrel {

class Character;

/// Whoever lives on the farm, two-legged or four-legged, and answers a tap on its body.
class Resident : public engine::Component {
public:
    virtual void Answer() = 0;

    /// Who comes when a room is ready though nobody counts him; none while he can't.
    virtual engine::Shared<Character> Guest() const { return nullptr; }
    virtual void RunToCheer(std::vector<engine::Vec3>, float) {}  ///< there, in so many seconds

    static std::vector<engine::Ref<Resident>> All();
    /// The nearest one that the ray meets, or none.
    static engine::Ref<Resident> Under(const engine::Ray& ray);

    BOOST_DESCRIBE_CLASS(Resident, (engine::Component), (), (), ())
};

}  // namespace tundrel
