#pragma once

#include "engine/scene/object.h"

namespace tundrel {

/// The lucky wheel on the near bank turns by itself once, as long as the player has never done it.
class FirstTurn : public engine::Component {
private:
    void Shown() override;
    void Turn();

    engine::Ref<engine::Object> m_disc;
    BOOST_DESCRIBE_CLASS(FirstTurn, (engine::Component), (), (), (m_disc))
};

}  // namespace tundrel
