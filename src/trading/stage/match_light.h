#pragma once

#include "engine/render/sprite_renderer.h"

namespace tundrel {

/// It is evening in the market, and one lamp is on: over whoever is being won over, or over a hero who acts. When the
/// next guest may decide the day, it grows darker around him.
class MatchLight : public engine::Component {
private:
    void Frame() override;

    engine::Ref<engine::SpriteRenderer> m_evening;
    engine::Ref<engine::Object> m_lamp;

    BOOST_DESCRIBE_CLASS(MatchLight, (engine::Component), (), (), (m_evening, m_lamp))
};

}  // namespace tundrel
