#pragma once

#include "engine/render/sprite_renderer.h"

namespace tundrel {

/// A picture that joins its own ends, side by side as far as one can see: hills, fences, the edge of the grass.
class Frieze : public engine::Visual {
public:
    int Count = 1;    // so many, to the right of the object
    float Step = 15;  // from one to the next
    float Below = 0;  // so deep the ground goes on in one colour
    engine::Color Ground;
    float Alpha = 1;

    void SetSprite(const std::string& name);
    const std::string& SpriteName() const { return m_sprite; }
    void Draw(engine::DrawList& list) override;

private:
    std::string m_sprite;
    engine::SpriteRef m_found;

    BOOST_DESCRIBE_CLASS(Frieze, (engine::Visual), (Count, Step, Below, Ground, Alpha), (), (m_sprite, m_found))
};

/// The sky: it fills what the main camera sees, however wide that is, and goes with it.
class Sky : public engine::Component {
private:
    void LateFrame() override;
    BOOST_DESCRIBE_CLASS(Sky, (engine::Component), (), (), ())
};

}  // namespace tundrel
