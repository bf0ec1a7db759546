#pragma once

#include <vector>

#include "engine/base/math.h"

namespace tundrel {

/// How a view moves that is pushed by a finger: it stays under the finger, slides on when it is let go, and gives a
/// little at the edge of the land. `Within` answers the nearest place that the view may have.
class Glide {
public:
    /// With each frame under a finger, which wants to have the view so much farther.
    template <class Within>
    engine::Vec2 Follow(engine::Vec2 place, engine::Vec2 way, Within within) {
        const engine::Vec2 wanted = place + way, edge = within(wanted);
        return Note(place, edge + Give(wanted - edge));
    }
    /// With each frame without one.
    template <class Within>
    engine::Vec2 SlideOn(engine::Vec2 place, Within within) {
        const engine::Vec2 next = place + Run(), edge = within(next);
        return edge + ComeBack(next - edge);
    }
    void Stop();  ///< somebody else leads the view

private:
    struct Move {
        engine::Vec2 way;
        float seconds;
    };
    static engine::Vec2 Give(engine::Vec2 beyond);
    engine::Vec2 Note(engine::Vec2 from, engine::Vec2 to);
    engine::Vec2 Run();
    engine::Vec2 ComeBack(engine::Vec2 beyond);

    std::vector<Move> m_last;  // under the finger
    engine::Vec2 m_speed{0};
};

}  // namespace tundrel
