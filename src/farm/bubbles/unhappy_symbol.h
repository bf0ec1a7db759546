#pragma once

#include <string>
#include <vector>

#include "engine/scene/object.h"

namespace tundrel {

/// What somebody misses, as the bubble over him shows it: one of these pictures.
class UnhappySymbol : public engine::Component {
public:
    std::vector<std::string> UnhappyHumanSprites, UnhappyAlpacaSprites;

    void PickSymbol(engine::Vec3 target);  ///< turns happy and flies to that place of the interface

    BOOST_DESCRIBE_CLASS(UnhappySymbol, (engine::Component), (UnhappyHumanSprites, UnhappyAlpacaSprites), (), ())
};

}  // namespace tundrel
