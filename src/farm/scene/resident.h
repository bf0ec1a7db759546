#pragma once

#include "engine/input/picking.h"

namespace tundrel {

/// Whoever lives on the farm, two-legged or four-legged, and answers a tap on its body.
class Resident : public engine::Component {
public:
    virtual void Answer() = 0;

    /// The nearest one that the ray meets, or none.
    static engine::Ref<Resident> Under(const engine::Ray& ray);

    BOOST_DESCRIBE_CLASS(Resident, (engine::Component), (), (), ())
};

}  // namespace tundrel
