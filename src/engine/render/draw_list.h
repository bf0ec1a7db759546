#pragma once

#include <vector>

#include "engine/render/material.h"
#include "engine/render/text.h"
#include "engine/render/texture.h"

namespace engine {

struct Area;
struct Quad;
struct Trace;
struct Run;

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
    /// Stretched over `area`; with borders as a nine-slice whose corners are `cornerScale` of their drawn size.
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

    /// A quad of its own making, for particles and other crowds: lower left corner, and the ways to the lower right and
    /// upper left one.
    struct Shape {
        Vec3 origin, right, up;
    };
    void Draw(const Sprite& sprite, const Shape& shape, const Paint& paint);
    /// Free triangles: each corner is a place and a point of the sprite, 0 to 1 from its lower left corner.
    struct Corner {
        Vec3 at;
        Vec2 point;
    };
    void Draw(const Sprite& sprite, const std::vector<Corner>& corners, const Paint& paint);

    DrawList();
    ~DrawList();

private:
    friend struct Painter;
    friend struct FigurePainter;
    friend class KeptPicture;
    struct Source {
        const Texture& texture;
        float scale;                     // pixels of the screen for one of its own
        const Sprite* sprite = nullptr;  // for its mask
    };
    Quad& Add(Run& state, const Source& source, const Shape& shape, Vec4 edges, const Paint& paint);
    void Piece(const Source& source, Box pixels, Box area, const Box& fill, const Mat4& place, const Paint& paint);
    bool Crop(Shape& shape, Vec4& edges, const Material* material, int& clip) const;
    float PixelsPerUnit(const Mat4& place) const;
    float ScaleOf(const Box& pixels, Vec2 size, const Mat4& place) const;
    static void Show(const Texture& texture, float scale, const Paint& paint);
    bool IsBlind();  // without a screen it only counts that there is something
    Run StateOf(const Texture& texture, const Paint& paint) const;
    static bool IsEmpty(const Texture& texture, const Box& pixels);
    void NoteSolid(const Run& state, const Texture& texture, Vec4 edges, const Paint& paint);
    void MakeLevels() const;  // of textures that are shown small
    void Arrange();           // all is there: finds its order, and where each quad lies
    Area AreaOf(int clip) const;

    struct Solid {
        std::uint32_t quad;
        Vec4 part;  // left, low, right, high, in shares of the quad
    };
    std::vector<Quad> m_quads;
    std::vector<Run> m_runs;
    std::vector<Solid> m_solids;  // in the order of their quads: what lies below these parts can't be seen
    std::vector<const Run*> m_order;
    std::vector<Trace> m_traces;  // of each quad
    std::vector<Box> m_clips;     // on the screen, each within the one it was pushed into
    std::vector<int> m_openClips;
    Mat4 m_view{1};  // from the list's space to the screen's, -1 to 1
    Vec2 m_pixels{1};
    Vec2 m_corner{0};        // of a flat list: the pixel at which its picture begins
    bool m_isFlat = true;    // pixels, no camera
    bool m_hasWall = false;  // figures throw shadows
    float m_distance = 0;    // of the Visual that draws now
    bool m_hasDrawn = false;
};

}  // namespace engine
