#pragma once

#include <optional>

#include "engine/render/device.h"
#include "engine/scene/component.h"

namespace tundrel {

/// What lies over everything while one place gives way to another.
class SceneCover : public engine::Component {
public:
    static inline engine::Ref<SceneCover> Instance;  ///< none while the player sees the game

    virtual engine::Routine Leave() = 0;  ///< once all is there

protected:
    void Created() override { Instance = this; }

    std::optional<engine::device::Cover> m_cover;  // nothing below it need be drawn

    BOOST_DESCRIBE_CLASS(SceneCover, (engine::Component), (), (), ())
};

}  // namespace tundrel
