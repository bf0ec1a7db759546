#include "engine/render/mesh.h"

#include <algorithm>

#include "engine/scene/object.h"
#include "engine/scene/type.h"

namespace engine {
namespace {

const KnownType<Mesh> known("Mesh");

}  // namespace

void Mesh::SetSprite(SpriteRef sprite, int columns, int rows) {
    m_shown = std::move(sprite);
    m_columns = std::max(1, columns);
    m_rows = std::max(1, rows);
    m_shapes.clear();
    m_weights.clear();
}

int Mesh::AddShape(Vec2 (*move)(Vec2 point)) {
    auto& shape = m_shapes.emplace_back();
    for (int row = 0; row <= m_rows; ++row)
        for (int column = 0; column <= m_columns; ++column)
            shape.push_back(move({float(column) / float(m_columns), float(row) / float(m_rows)}));
    m_weights.push_back(0);
    return int(m_shapes.size()) - 1;
}

void Mesh::SetShape(int shape, float percent) { m_weights.at(std::size_t(shape)) = std::clamp(percent, 0.f, 100.f); }

void Mesh::Draw(DrawList& list) {
    if (!m_shown || Tint.a <= 0) return;
    const Mat4& place = object().WorldMatrix();
    const Vec2 size = m_shown->Size();
    Vec2 low(1e9f), high(-1e9f);
    auto corner = [&](int column, int row) {
        const Vec2 point(float(column) / float(m_columns), float(row) / float(m_rows));
        Vec2 at = point - m_shown->pivot;
        for (std::size_t i = 0; i < m_shapes.size(); ++i)
            at += m_shapes[i][std::size_t(row * (m_columns + 1) + column)] * (m_weights[i] / 100);
        low = glm::min(low, at * size);
        high = glm::max(high, at * size);
        return DrawList::Corner{Vec3(place * Vec4(at * size, 0, 1)), point};
    };
    m_corners.clear();
    for (int row = 0; row < m_rows; ++row)
        for (int column = 0; column < m_columns; ++column)
            for (auto [x, y] : {std::pair(0, 0), {1, 0}, {0, 1}, {0, 1}, {1, 0}, {1, 1}})
                m_corners.push_back(corner(column + x, row + y));
    if (list.Sees({low, high - low}, place)) list.Draw(*m_shown, m_corners, {Tint, Order, Look.get()});
}

}  // namespace engine
