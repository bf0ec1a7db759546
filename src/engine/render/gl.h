#pragma once

#include <GLES3/gl3.h>

#include <algorithm>
#include <cstdint>
#include <cstring>
#include <string>
#include <string_view>
#include <vector>

#include "engine/render/material.h"
#include "engine/render/picture.h"

/// Shared by the files that talk to OpenGL; nobody else includes it.
namespace engine {

struct TextureArray;

/// Is there a context to talk to?
bool HasGl();
bool BringGl();  ///< the same, for what can't be drawn later: see device::OpenWhenNeeded

/// Sums tell whether anything has changed: equal bytes in the same order have the same one.
inline std::uint64_t Mix(std::uint64_t sum, std::uint64_t value) {
    sum = (sum ^ value) * 0x9E3779B97F4A7C15ull;
    return sum ^ sum >> 32;
}
template <class T>
std::uint64_t SumOf(const T& value, std::uint64_t sum) {
    std::uint64_t words[(sizeof(T) + 7) / 8] = {};
    std::memcpy(words, &value, sizeof value);
    for (std::uint64_t word : words) sum = Mix(sum, word);
    return sum;
}

// Shares of 0 to 1 in whole numbers.
inline std::uint16_t Share16(float share) { return std::uint16_t(int(std::clamp(share, 0.f, 1.f) * 65535.f + 0.5f)); }
inline std::uint8_t Share8(float share) { return std::uint8_t(int(std::clamp(share, 0.f, 1.f) * 255.f + 0.5f)); }
constexpr std::uint8_t NoMask = 255;  // in place of the mask's layer

/// The largest parts of a picture that hide all or nothing of what lies below: left, upper, right and lower edge.
struct PictureShape {
    Vec4 solid{0};  // hides all
    Vec4 empty{0};  // hides nothing: the middle of a frame
    static PictureShape Of(const Picture& picture);
};

/// One quad as the graphics side takes it.
struct Quad {
    float origin[3], right[3], up[3];
    std::uint16_t uv[4];    // left, lower, right and upper edge, in shares of the page
    std::uint16_t mask[2];  // left and lower edge of the mask
    std::uint8_t layer, maskLayer;
    std::uint16_t material;
    std::uint8_t color[4];
    std::uint32_t picture;  // which one lies there: places are used again. The graphics side needn't know
};
static_assert(sizeof(Quad) == 60);

/// Pixels from the lower left corner; the right and the upper edge lie outside.
struct Area {
    int left = 0, low = 0, right = 0, high = 0;
    bool IsEmpty() const { return left >= right || low >= high; }
    int Size() const { return (right - left) * (high - low); }
    void Include(int x, int y) {
        left = std::min(left, x), low = std::min(low, y), right = std::max(right, x + 1), high = std::max(high, y + 1);
    }
    bool operator==(const Area&) const = default;
    Area Join(const Area& other) const {
        return {std::min(left, other.left), std::min(low, other.low), std::max(right, other.right),
                std::max(high, other.high)};
    }
    Area Meet(const Area& other) const {
        return {std::max(left, other.left), std::max(low, other.low), std::min(right, other.right),
                std::min(high, other.high)};
    }
};

/// What a quad does to the picture.
struct Trace {
    std::uint64_t sum = 0;  // of all that it looks like
    Area shown;
    Area hides;  // all that lies below
};

/// Quads that can go out in one call: the same effect, textures and clip.
struct Run {
    /// A figure's shadow is drawn in two steps: its soft silhouettes into the screen's alpha, then the colour where
    /// they are. Fill: only a colour, no picture. Ground: the same in place of all that was there. Kept: what was
    /// there before things moved over it. Triangles: each quad is a corner; uv says where it is in the page, mask where
    /// in the mesh.
    enum class Kind : std::uint8_t { Plain, Fill, Ground, Kept, Figure, Shadow, ShadowArea, Triangles };
    std::uint64_t key = 0;  // order, then distance: far ones first
    std::uint32_t first = 0, count = 0;
    const struct EffectInfo* effect = nullptr;
    const TextureArray* textures[4] = {};  // the page, the material's own texture and its two stacks
    int clip = -1;
    Kind kind = Kind::Plain;

    std::uint32_t Step() const { return kind == Kind::Triangles ? 3 : 1; }  // quads that belong together
    bool SameState(const Run& other) const {
        return effect == other.effect && clip == other.clip && kind == other.kind && textures[0] == other.textures[0] &&
               textures[1] == other.textures[1] && textures[2] == other.textures[2] && textures[3] == other.textures[3];
    }
};

/// The next quads are drawn within an area.
struct Call {
    Area area;
    const class DrawList* list = nullptr;
    const Run* run = nullptr;
    std::uint32_t first = 0, count = 0;
    bool HasStateOf(const Call& other) const { return list == other.list && run->SameState(*other.run); }
};

/// A way of drawing a surface: its code, and its values with their places in a material's rows. Each is a file in
/// shaders/, and tools/shaders/make.py tells what can stand there.
struct EffectInfo {
    struct Value {
        Name name;
        int row, column;  // column 4: the whole row
        Vec4 start;
    };
    enum Slot { Own = 1, StackA = 2, StackB = 3 };
    struct TextureSlot {
        Name name;
        Slot slot;
        int offset = -1;  // the row whose first two numbers move it
    };
    std::string name;
    const char *corners, *surface;  // its shaders
    std::vector<Value> values;
    std::vector<TextureSlot> textures;
    std::vector<std::pair<int, int>> speeds;  // row and column: it moves by itself unless these are 0
    bool showsPart = false;                   // of its picture: larger than the rest would be

    static const EffectInfo& Find(std::string_view name);  ///< "Sprite" with a warning for an unknown one
    static const std::vector<EffectInfo>& All();
};

/// The values of all materials in one texture: a row each.
struct MaterialStore {
    /// Its row, with what changed. It stays as it is until the frame is out: lists that wait to be drawn hold it.
    static int Slot(const Material& material);
    static std::uint64_t Sum(int slot);  ///< of all it is drawn with, the time too where it moves by itself
    static void Free(Material& material);
    static void CleanUp();   ///< before a frame
    static GLuint Upload();  ///< the texture with all of them
    static void Forget();    ///< the context is gone: all go up again
};

}  // namespace engine
