#pragma once

#include <vector>

#include "engine/render/draw_list.h"
#include "engine/render/visual.h"

namespace tundrel {

/// A piece of road or thread that is laid again and again along a smooth line. What is drawn on it lies crosswise: its
/// left and right edge join.
class Ribbon : public engine::Visual {
public:
    void Lay(engine::SpriteRef piece, const std::vector<engine::Vec2>& through);
    float Length() const { return m_trace.empty() ? 0 : m_trace.back().along; }
    engine::Vec2 At(float along) const;
    float Nearest(engine::Vec2 place) const;  ///< how far along the line that is

    float End = 1e9f;  ///< only so much of it is seen, from its beginning

    void Draw(engine::DrawList& list) override;

private:
    struct Point {
        engine::Vec2 at;
        float along;
    };
    struct Part {  // short enough to be left out as a whole when it can't be seen
        engine::Box area;
        float from, to;
        std::vector<engine::DrawList::Corner> corners;
    };
    static std::vector<Point> Trace(const std::vector<engine::Vec2>& through);
    engine::Vec2 Across(float along) const;

    engine::SpriteRef m_piece;
    std::vector<Point> m_trace;
    std::vector<Part> m_parts;
    float m_step = 0.1f;

    BOOST_DESCRIBE_CLASS(Ribbon, (engine::Visual), (End), (), ())
};

}  // namespace tundrel
