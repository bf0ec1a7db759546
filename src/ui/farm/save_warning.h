#pragma once

#include "engine/scene/object.h"

namespace tundrel {

/// Says so as long as the farm can't be saved, and goes by itself.
class SaveWarning : public engine::Component {
private:
    void Frame() override;

    engine::Ref<engine::Object> m_notice;

    BOOST_DESCRIBE_CLASS(SaveWarning, (engine::Component), (), (), (m_notice))
};

}  // namespace tundrel
