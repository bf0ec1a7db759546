#pragma once

#include <vector>

#include "engine/scene/object.h"

namespace tundrel {

/// Something cut out of paper that stands up in a picture, from its foot: what is on it is "Cut". It has a small life
/// of its own while one looks.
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

/// A picture in which all that stands rises as soon as it is shown, one after the other.
class PaperPicture : public engine::Component {
public:
    static std::vector<engine::Ref<PaperSheet>> SheetsOf(const engine::Object& picture);
    static bool IsSeen() { return s_seen && s_seen->IsActive(); }
    static float Rise(const engine::Object& picture);  ///< the far ones first; seconds until all stand

private:
    void Shown() override;

    static inline engine::Ref<engine::Object> s_seen;

    BOOST_DESCRIBE_CLASS(PaperPicture, (engine::Component), (), (), ())
};

}  // namespace tundrel
