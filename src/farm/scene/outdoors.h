#pragma once

#include <vector>

#include "engine/render/sprite_renderer.h"
#include "engine/scene/object.h"
#include "farm/scene/resident.h"

namespace tundrel {

/// A breeze that goes over all that grows below the object, from left to right.
class Breeze : public engine::Component {
public:
    float Degrees = 2;

private:
    void Frame() override;
    BOOST_DESCRIBE_CLASS(Breeze, (engine::Component), (Degrees), (), ())
};

/// Floats along and comes back on the other side: clouds, and who travels between them.
class Drift : public engine::Component {
public:
    float Speed = 0.2f, From = -40, To = 70;
    float Bob = 0;   // up and down by so much
    float Rock = 0;  // and to both sides by so many degrees

private:
    void Created() override { m_height = object().Position().y; }
    void Frame() override;

    float m_height = 0;
    BOOST_DESCRIBE_CLASS(Drift, (engine::Component), (Speed, From, To, Bob, Rock), (), ())
};

/// Puffs that rise from a chimney one after the other, grow and are gone.
class Smoke : public engine::Component {
public:
    void SetSprite(const std::string& puff);

private:
    void Created() override;
    void Frame() override;

    std::vector<engine::Ref<engine::SpriteRenderer>> m_puffs;
    BOOST_DESCRIBE_CLASS(Smoke, (engine::Component), (), (), ())
};

/// A hen or a chick: pecks, looks, and hops a little way.
class Hen : public Resident {
public:
    float Range = 1;  // so far from where it began
    std::string Voice = "hen";

    void Answer() override;  ///< flutters up

private:
    void Created() override;
    void Shown() override;
    engine::Routine Live();
    engine::Routine Flutter();

    engine::Vec3 m_home{0};
    engine::RoutineHandle m_life;
    BOOST_DESCRIBE_CLASS(Hen, (Resident), (Range, Voice), (), ())
};

}  // namespace tundrel
