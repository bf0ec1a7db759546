#pragma once

#include <optional>
#include <string>
#include <vector>

#include "engine/render/device.h"
#include "engine/scene/object.h"

namespace tundrel {

/// A sheet that stands on a page of the book, glued by its foot: what is on it is "Cut". It has a small life of its own
/// while one looks.
class PaperSheet : public engine::Component {
public:
    int order = 0;  ///< the far ones, with low numbers, rise first

    void Lie();
    void Rise(float delay);
    void Fold();
    void Stand();  ///< at once

private:
    void Created() override;
    void Frame() override;

    float seconds = 1;      // of one round
    float hops = 0;         // so high
    float turns = 0;        // so many degrees to each side
    engine::Vec2 moves{0};  // there and back,
    bool once = false;      // or from there to its place
    bool endless = false;   // or ever on
    float m_stood = -1;     // seconds; below 0 it doesn't stand yet
    engine::Vec2 m_place{0};
    engine::Ref<engine::Object> Cut;

    BOOST_DESCRIBE_CLASS(PaperSheet, (engine::Component), (order), (),
                         (seconds, hops, turns, moves, once, endless, Cut))
};

/// The first story, a book of paper that lies on a blanket. The cover opens by itself, all pages at a tap; a tap before
/// everything stands lets it stand at once. The phone's back button is a tap, too.
class IntroAnimationClickBehavior : public engine::Component {
public:
    bool AnimationIsCompleted = false;

    void Begin();

private:
    void Created() override;
    engine::Routine Tell();
    engine::Routine Open();
    engine::Routine Turn(engine::Ref<engine::Object> from, engine::Ref<engine::Object> to);
    engine::Routine StandUp(engine::Ref<engine::Object> page);
    engine::Routine WaitForTap();
    void WalkAway();

    engine::Ref<engine::Object> m_cover, m_book, m_pages, m_corner;
    std::optional<engine::device::Cover> m_blanket;  // nothing else is seen

    BOOST_DESCRIBE_CLASS(IntroAnimationClickBehavior, (engine::Component), (), (), (m_cover, m_book, m_pages, m_corner))
};

}  // namespace tundrel
