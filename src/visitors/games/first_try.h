#pragma once

#include "engine/ui/graphic.h"

namespace tundrel {

/// A hand shows what the player's finger is to do: it goes its way again and again, and waits while he tries himself.
class FirstTry : public engine::Component {
public:
    void Show(const engine::Rect& from, const engine::Rect& to);
    void Show(engine::Vec2 from, engine::Vec2 to);  ///< within the panel
    void End() { object().SetActive(false); }       ///< he knows how

private:
    void Frame() override;

    engine::Vec2 m_from{0}, m_to{0};
    double m_since = 0;
    engine::Ref<engine::Graphic> m_way, m_hand;

    BOOST_DESCRIBE_CLASS(FirstTry, (engine::Component), (), (), (m_way, m_hand))
};

}  // namespace tundrel
