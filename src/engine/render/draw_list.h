#pragma once

#include <cstdint>
#include <vector>

#include "engine/render/material.h"
#include "engine/render/text.h"
#include "engine/render/texture.h"

namespace engine {

/// How something is laid down: higher orders lie on top; equal ones by distance, then as they came.
struct Paint {
    Color color;
    int order = 0;
    const Material* material = nullptr;
};

/// All that one camera or the overlay draws in one frame. Coordinates are those of `place`: world units below a camera,
/// pixels from the bottom left on the overlay. Whatever one Visual draws with one order stays in the order it came.
class DrawList {
public:
    /// In its own size, its pivot at the origin of `place`.
    void Draw(const Sprite& sprite, const Mat4& place, const Paint& paint = {});
    /// Stretched over `area`; with borders as a nine-slice whose corners are `cornerScale` of their pixels large.
    /// `fill` (shares of the area) draws only that part and leaves the rest out: a progress bar.
    void Draw(const Sprite& sprite, const Box& area, const Mat4& place, const Paint& paint = {}, float cornerScale = 1,
              const Box& fill = {Vec2(0), Vec2(1)});
    /// A texture over `area`; `part` are shares of the texture, from its lower left corner.
    void Draw(const Texture& texture, const Box& area, const Mat4& place, const Paint& paint = {},
              const Box& part = {Vec2(0), Vec2(1)});
    void Fill(const Box& area, const Mat4& place, const Paint& paint);
    /// `place` puts the lower left corner of the text's area. The paint's colour multiplies those of the text.
    void Draw(const TextBlock& text, const Mat4& place, const Paint& paint = {});

    /// Nothing outside of `area` is drawn until PopClip; clips inside clips meet.
    void PushClip(const Box& area, const Mat4& place);
    void PopClip();
    /// Can any of it be seen? Saves the work for rows that are scrolled away.
    bool Sees(const Box& area, const Mat4& place) const;

private:
    friend struct Painter;
    friend class Rig;
    friend class ParticleSystem;
    friend class Mesh;

    /// A parallelogram as the graphics side takes it.
    struct Quad {
        float origin[3], right[3], up[3];
        std::uint16_t uv[4];
        std::uint16_t mask[2];
        std::uint8_t layer, maskLayer;
        std::uint16_t material;
        std::uint8_t color[4];
        float extra;
    };
    static_assert(sizeof(Quad) == 60);
    struct State {
        const Material* material;   // the effect and its textures
        unsigned texture;
        int clip;
    };
    struct Run {
        std::uint64_t key;
        std::uint32_t first, count;
        std::uint32_t state;
    };
    std::vector<Quad> m_quads;
    std::vector<State> m_states;
    std::vector<Run> m_runs;
};

}  // namespace engine
