#pragma once

#include <array>
#include <boost/describe.hpp>
#include <vector>

#include "engine/render/draw_list.h"
#include "engine/render/visual.h"

namespace engine {

/// A sprite on a grid of points that can be bent. Each shape says where the points go, the game how far: 0 to 100.
class Mesh : public Visual {
public:
    /// `columns` and `rows` of cells over the whole sprite. Shapes are forgotten.
    void SetSprite(SpriteRef sprite, int columns = 1, int rows = 1);
    MaterialRef Look;
    Color Tint;

    /// `move` gets each point, 0,0 to 1,1 from the lower left corner, and gives its way in sprite sizes. Returns the
    /// shape's number.
    int AddShape(Vec2 (*move)(Vec2 point));
    float Shape(int shape) const { return m_weights.at(std::size_t(shape)); }
    void SetShape(int shape, float percent);

    void Draw(DrawList& list) override;

private:
    SpriteRef m_shown;
    int m_columns = 1, m_rows = 1;
    std::vector<std::vector<Vec2>> m_shapes;
    std::vector<float> m_weights;
    std::vector<DrawList::Corner> m_corners;

    BOOST_DESCRIBE_CLASS(Mesh, (Visual), (Look, Tint), (), (m_shown, m_columns, m_rows, m_shapes, m_weights))
};

}  // namespace engine
