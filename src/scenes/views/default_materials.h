#pragma once

#include <boost/describe.hpp>

#include "engine/scene/component.h"
#include "engine/scene/routine.h"

namespace tundrel {

/// Gives the sprite of its object the material that all items share, as soon as there is one.
class SpriteDefaultMaterialReplace : public engine::Component {
public:
    bool useBlueChannelMaterial = false;  // takes the colours of a look

private:
    void Created() override;
    void DelayedLoad();

    BOOST_DESCRIBE_CLASS(SpriteDefaultMaterialReplace, (engine::Component), (useBlueChannelMaterial), (), ())
};

}  // namespace tundrel
