#pragma once

#include <boost/describe.hpp>
#include <functional>
#include <string>
#include <vector>

#include "engine/render/material.h"
#include "engine/render/texture.h"
#include "engine/render/visual.h"

namespace engine {

/// Read and write them freely: `remaining` 0 ends one.
struct Particle {
    Vec3 position{0};  // in the emitter's coordinates; in the world's if the system stays in the world
    Vec3 velocity{0};
    float remaining = 1;  // seconds to live
    float lifetime = 1;   // when it was born
    Color color;
    float size = 1;            // of the sprite as drawn
    float turn = 0, spin = 0;  // degrees, and degrees a second
};

/// In layouts "time:count" or "time:countxrepeats@interval": "0:5; 0:1x16@0.02".
struct Burst {
    float time = 0;
    int count = 1;
    int repeats = 1;
    float interval = 0;
};
bool FromText(std::string_view text, Burst& burst);

/// Throws sprites about; hiding and showing starts it again. Pairs of numbers are the least and the most of a random
/// value. On a canvas it lies among the elements, in its place between them and cut by their masks; with an order of
/// its own it lies above (or below 0 behind) the whole canvas.
class ParticleSystem : public Visual {
public:
    void SetSprite(const std::string& name);
    void SetSprite(SpriteRef sprite);
    MaterialRef Look;

    float Rate = 0;  ///< particles a second
    std::vector<Burst> Bursts;
    float Duration = 1;  ///< of one round
    bool Loops = false;
    bool PlaysWhenShown = true;
    bool RealTime = false;        ///< goes on at time scale 0
    bool IsHeld = false;          ///< stands still until this is taken back
    bool StaysInWorld = false;    ///< what is in the air does not move with the emitter
    bool DestroysItself = false;  ///< the object goes when all is over

    Vec2 Lifetime{1, 1};
    Vec2 Speed{1, 1};
    Vec2 Direction{0, 360};  ///< degrees, 0 is right, 90 up
    Vec2 StartSize{1, 1};
    Vec2 Turn{0, 0};
    Vec2 Spin{0, 0};
    Color StartColor, OtherColor;  ///< each particle takes one between the two
    Vec3 Offset{0};                ///< where they are born, from the object
    Vec3 Area{0};                  ///< a box round that place
    Vec3 Gravity{0};
    Vec2 Fade{0, 0.3f};    ///< shares of the life in which a particle appears and goes
    bool Shrinks = false;  ///< goes by getting smaller

    void SetColor(Color color) { StartColor = OtherColor = color; }

    void Play();
    void Stop();   ///< no new ones; those in the air end as they would
    void Clear();  ///< all gone at once
    void Emit(int count);
    bool IsPlaying() const { return m_isPlaying; }  ///< more of them are to come
    int Count() const { return int(m_particles.size()); }
    std::vector<Particle>& Particles() { return m_particles; }

    /// After `wait` seconds no more are born; within `flight` seconds all reach the target in the world and end there.
    /// Each call comes exactly once, also when the system is hidden or the target gone: then at once.
    void FlyTo(std::function<Vec3()> target, float wait, float flight, std::function<void()> first,
               std::function<void()> last);

    bool IsOverlay() const override { return m_isOverlay; }
    void Draw(DrawList& list) override;
    bool IsOnSheet() const { return m_isOnSheet; }
    void DrawOnSheet(DrawList& list, int order);  ///< by the canvas, which has this order
    static int CountOnSheets();                   ///< shown ones

private:
    void Shown() override;
    void Hidden() override;
    void Frame() override;
    void DrawAll(DrawList& list, int order);
    void Born(float age);
    void Launch(float from, float to);
    void Fly(float seconds);
    void EndFlight();

    struct Flight {
        std::function<Vec3()> target;
        float wait = 0, length = 0;
        std::function<void()> first, last;
        bool isOn = false;
        bool hasBegun = false;
    };
    std::string m_sprite;
    SpriteRef m_shown;
    int m_lookedUp = -1;
    std::vector<Particle> m_particles;
    Flight m_flight;
    bool m_isPlaying = false;
    bool m_hasPlayed = false;  // since it is shown
    bool m_isOnSheet = false;
    bool m_isOverlay = false;
    float m_time = 0;
    float m_due = 0;  // parts of a particle that the rate still owes

    BOOST_DESCRIBE_CLASS(ParticleSystem, (Visual),
                         (Look, Rate, Bursts, Duration, Loops, PlaysWhenShown, RealTime, StaysInWorld, DestroysItself,
                          Lifetime, Speed, Direction, StartSize, Turn, Spin, StartColor, OtherColor, Offset, Area,
                          Gravity, Fade, Shrinks),
                         (), (m_sprite, m_shown))
};

}  // namespace engine
