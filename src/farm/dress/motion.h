#pragma once

#include "engine/render/sprite_renderer.h"
#include "engine/scene/object.h"

// What moves in some looks only.
namespace tundrel {

/// Turns for ever, like the sails of a mill: against the clock, with a breath of wind in it.
class Sails : public engine::Component {
public:
    float Speed = 16;  // degrees a second

private:
    void Frame() override;
    BOOST_DESCRIBE_CLASS(Sails, (engine::Component), (Speed), (), ())
};

/// What falls from the sky, behind the houses: its pictures take turns. Sugar tumbles, rain falls straight.
class Falling : public engine::Component {
public:
    int Count = 60;
    float Speed = 1.1f, Sway = 0.3f, Tumble = 50;
    float Left = -30, Width = 75, Top = 18, Height = 17;

private:
    void Created() override;
    void Frame() override;

    std::vector<engine::Ref<engine::SpriteRenderer>> m_kinds;
    std::vector<engine::Ref<engine::Object>> m_pieces;
    BOOST_DESCRIBE_CLASS(Falling, (engine::Component), (Count, Speed, Sway, Tumble, Left, Width, Top, Height), (),
                         (m_kinds))
};

/// Flaps a few times, then glides; at the ends of its way it turns round.
class Gull : public engine::Component {
public:
    float Speed = 1.2f, Range = 30, Bob = 0.3f;

private:
    void Created() override { m_home = object().Position(); }
    void Frame() override;

    engine::Vec3 m_home{0};
    engine::Ref<engine::Object> m_wingsUp, m_wingsDown;
    BOOST_DESCRIBE_CLASS(Gull, (engine::Component), (Speed, Range, Bob), (), (m_wingsUp, m_wingsDown))
};

}  // namespace tundrel
