#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <span>
#include <vector>

#include "engine/base/math.h"

namespace engine {

class DrawList;
struct Area;
struct Canvas2D;

/// Remembers what a picture shows, and draws only what changed since the last time and can be seen. On the screen what
/// stands still below what moves is drawn once and lies in the ground from then on: a copy of the screen without all
/// that is above it.
class KeptPicture {
public:
    KeptPicture();
    ~KeptPicture();
    KeptPicture& operator=(KeptPicture&&) noexcept;

    struct Layer {
        DrawList* list;
        std::optional<Color> color;  ///< hides the layers below it
    };
    bool Draw(std::span<const Layer> layers, const Canvas2D& canvas);  ///< false when it is there already
    void Forget() { m_sums.clear(); }                                  ///< the next drawing is a whole one

private:
    static std::uint64_t Sum(DrawList& list);
    struct Ground;
    static void Arrange(std::span<const Layer> layers, Ground* ground);
    void KeepGround(std::span<const Layer> layers, const Canvas2D& canvas);
    static void Collect(std::span<const Layer> layers, const Area& part);

    std::uint64_t m_sum = 0;            // of everything
    std::vector<std::uint64_t> m_sums;  // of all that can be seen in each tile, in its order
    Vec2 m_size{0};
    std::unique_ptr<Ground> m_ground;  // the screen's
};

}  // namespace engine
