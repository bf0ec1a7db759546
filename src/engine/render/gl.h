#pragma once

#include <GLES3/gl3.h>

#include <algorithm>
#include <cstdint>
#include <cstring>
#include <functional>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "engine/render/material.h"
#include "engine/render/page_plan.h"
#include "engine/render/sprite_source.h"
#include "engine/render/texture.h"

/// Shared by the files that talk to OpenGL; nobody else includes it.
namespace engine {

/// A GL texture array. Only what cameras paint has mip levels: pictures lie there as large as they are shown.
struct TextureArray {
    GLuint id = 0;  // 0 also when the context was lost
    int width = 0, height = 0, layers = 0, levels = 0;
    const TextureArray* block = nullptr;  // of shared pages: they are layers of it, and own nothing themselves
    int layer = 0;
    mutable std::uint32_t version = 0;  // another one whenever what it shows has changed, but for pictures on pages

    TextureArray();
    TextureArray(const TextureArray&) = delete;
    ~TextureArray();
    void Create(int newWidth, int newHeight, int newLayers, int newLevels, GLenum filter);

    /// Smaller copies of what a camera draws cost more than the drawing: only who shows it small has them made.
    void DropLevels() const;
    void MakeLevels() const;
    mutable bool lacksLevels = false;
    void Changed() const { version = ++s_versions; }

private:
    static inline std::uint32_t s_versions = 0;
};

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

/// All pixels of a picture as the graphics side takes them: colour times alpha.
std::vector<std::uint32_t> Multiplied(const Picture& picture);

/// Where small pictures lie together on large pages. Pictures go up when they are first drawn, all at once, and are let
/// go of when nobody has drawn them for a while.
struct TextureStore {
    // 4 MB: larger pages take too long to make for one frame, and more of them stays unused.
    static constexpr int PageWidth = 2048, PageHeight = 512;
    static constexpr int MostHalved = 3;
    static constexpr long WorkOfFrame = long(PageWidth) * PageHeight;  // pixels that go up without a halt
    // Pages are layers of few arrays, so that a whole screen can go out in one call. The first array takes all that is
    // shown at once on most screens; what is too much for it comes in small ones, which go again.
    static constexpr int FirstBlock = 6, OtherBlock = 2;
    struct Page;

    static std::shared_ptr<Texture> Make(int width, int height, PixelSource read);
    static PixelSource SourceOf(const Texture& texture);
    static Picture Read(const Texture& texture);  ///< unpacks it

    static void Want(const Texture& texture);
    /// What comes after so many pixels is left until it is next drawn; true when nothing was.
    static bool UploadWanted(long most = 1L << 40);
    static inline int stacks = 0;              ///< made so far
    static inline int uploads = 0;             ///< whoever made a list while this changed must begin anew
    static inline bool hasNew = false;         ///< made since the last drawing
    static inline bool isHurried = false;      ///< what draws now can't begin anew
    static inline bool isTight = false;        ///< what isn't drawn now makes room at once
    static void Free(const Texture& texture);  ///< its place stays as it is until CleanUp
    static void KeepHidden(bool on);           ///< see device::KeepHidden
    static void CleanUp();                     ///< before a frame: no list shows any more what has gone
    static const Texture& White();
    static const TextureArray* Array(const TextureStack& stack);  ///< none while there is no context
    /// Edges of a part of the texture in its page: left, lower, right, upper.
    static Vec4 Edges(const Texture& texture, const Box& pixels);
    static std::uint32_t NumberOf(const Texture& texture) { return texture.m_number; }
    static int PageCount();
    /// Before it is drawn: how many pixels of the screen one of its own takes.
    static void Show(const Texture& texture, float scale) {
        texture.m_shown = texture.m_array ? std::max(texture.m_shown, scale) : scale;
        if (scale > texture.m_sharp) NoteBlurred(texture);
    }
    static inline bool isExact = false;  ///< what draws now is drawn only once: nothing may be blurred
    /// Nobody has looked for long: all that `look` finds gets its size at once.
    static void FitNow(const std::function<void()>& look);
    static const TextureArray* Array(const Texture& texture) {
        if (!texture.m_array) Want(texture);
        return texture.m_array;
    }
    // For the first texture of a run: pages of one block are the same, and a quad's layer tells which.
    static const TextureArray* Pages(const Texture& texture) {
        const TextureArray* array = Array(texture);
        return array->block ? array->block : array;
    }
    static std::uint8_t PageLayer(const Texture& texture) { return std::uint8_t(Array(texture)->layer); }
    /// The same with its size there, for effects that count in pixels of the drawing.
    static std::uint8_t LayerAndSize(const Texture& texture) {
        return std::uint8_t(PageLayer(texture) | texture.m_halved << 6);
    }
    static const Sprite::Packed& Pack(const Sprite& sprite) {
        return sprite.packed.version == PlacesVersion() ? sprite.packed : PackAnew(sprite);
    }
    static void Forget();  ///< all pages are gone: what is packed goes up again, the rest shows nothing

private:
    static int PlacesVersion() { return sprites::Version() + s_moves; }  // both only grow
    static inline int s_moves = 0;                                       // of pictures that left their places
    static const Sprite::Packed& PackAnew(const Sprite& sprite);
    static std::vector<std::uint32_t> Unpack(const Texture& texture);
    static void Write(const Texture& texture, const std::vector<std::uint32_t>& pixels);
    static void WriteAll(std::span<const Texture* const> textures);
    static void SetHalved(const Texture& texture, int halved);
    static void NoteBlurred(const Texture& texture);
    static void NoteTooLarge(const Texture& texture);
    static bool Fit();
    static void LetGo(const Texture& texture, const TextureArray* array);
    static void LeavePlace(const Texture& texture, const TextureArray* array);
    static void LetGoOfUnseen();
    static void AskWhoDraws();
    static void LetGoOfUnclaimed(double patience, long smallest = 0);
    static void MakeRoom();
    static void GiveBack();
    static void Tidy();
    static void DropABlock();
    static void AddBlock();
    static bool Place(const Texture& texture, const Page* before = nullptr);
    static PagePlan::Cells CellsOf(const Texture& texture);
    static long FindPlace(const Texture& texture);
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
