#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "engine/render/picture.h"

namespace engine {

struct Sprite;
struct TextureArray;  // the pages on the graphics side
struct PictureShape;

/// Makes the pixels of a picture, each time they are needed: it costs memory only while it is drawn. Several threads
/// may ask at once.
using PixelSource = std::function<Picture()>;

/// What was drawn may go before the frame is out: its pixels stay until then.
struct AfterTheFrame {
    void operator()(TextureArray* array) const;
};
using OwnArray = std::unique_ptr<TextureArray, AfterTheFrame>;

/// A picture that can be drawn. All but the largest share pages, so that a whole screen can go out in one call.
class Texture {
public:
    static std::shared_ptr<Texture> Make(Picture picture);
    virtual ~Texture();
    Texture(const Texture&) = delete;
    Texture& operator=(const Texture&) = delete;

    int Width() const { return m_width; }
    int Height() const { return m_height; }

protected:
    friend struct TextureStore;
    friend class DrawList;

    /// What a picture can be, and what it becomes. Only TextureStore changes it.
    enum class State : std::uint8_t {
        Away,     ///< nothing but its source; once it is drawn: Wanted
        Unseen,   ///< on a page, but not drawn since the last look; drawn again: Shown, after a few seconds: Away
        Wanted,   ///< drawn, and not there yet; before the frame is out it goes up: Shown
        Shown,    ///< on a page; with the next look: Unseen
        Misfit,   ///< on a page in a size that won't do; before the frame is out it goes up anew: Shown
        Kept,     ///< on a page, drawn or not, until device::KeepHidden ends
        Painted,  ///< by a camera or the game, into an array of its own; for good
    };

    /// Where it is, and how large it lies there: about as large as it is shown. Scales are pixels of the screen for one
    /// of the picture.
    struct Stay {
        static constexpr float Always = 1e9f;
        State state = State::Away;
        std::int8_t halved = 0;    // so often
        std::int8_t fitting = -1;  // so often it should be; -1: as it is
        int x = 0, y = 0;          // of its first row and column
        const TextureArray* array = nullptr;
        OwnArray own;          // unless it shares its page with others
        float shown = 0;       // the largest scale since the last look
        float sharp = Always;  // up to this scale
        double neededAt = 0;   // when it was last too large for half the size
        double unseenSince = 0;
        std::shared_ptr<const PictureShape> shape;  // known once it was unpacked
    };

    Texture(int width, int height, PixelSource read);
    /// Painted. The first row is the lowest.
    Texture(int width, int height);

    const int m_width, m_height;
    const std::uint32_t m_number;  // its own since birth
    const PixelSource m_read;      // none for what is painted
    mutable Stay m_stay;           // whoever draws a picture doesn't change it, but it comes and goes
};

/// A stack of equal pictures, such as the gradients or the patterns of the coats; a material picks one by its index.
class TextureStack {
public:
    explicit TextureStack(std::vector<Picture> slices);
    /// The sprites "name#0", "name#1" and so on; all must be as large as the first.
    static std::shared_ptr<TextureStack> Named(const std::string& name);
    ~TextureStack();
    TextureStack(const TextureStack&) = delete;
    int Count() const { return int(m_slices.size() + m_sprites.size()); }

private:
    friend struct TextureStore;
    std::vector<Picture> m_slices;                         // given as pictures,
    std::vector<std::shared_ptr<const Sprite>> m_sprites;  // or as sprites
    mutable OwnArray m_array;                              // made when it is first drawn
};

/// A part of a texture with all that is needed to draw it.
struct Sprite {
    std::string name;
    std::shared_ptr<Texture> texture;
    Box pixels;        // x and y of the upper left corner, from the top
    Vec2 pivot{0.5f};  // share of the size, from the lower left corner
    float scale = 1;   // pixels a drawn unit
    Vec4 border{0};    // left, bottom, right, top in pixels: what a stretched sprite keeps unstretched
    Vec4 air{0};       // left, bottom, right, top in pixels: shadow and nothing around what is solid
    std::shared_ptr<const Sprite> mask;    // which colour of a coat goes where: red, green, blue; white stays
    std::shared_ptr<const Sprite> line;    // its silhouette, grown by the outline
    std::shared_ptr<const Sprite> shadow;  // the same, soft

    Vec2 DrawnSize() const { return pixels.size / scale; }  ///< in units of the drawing, which are those of panels
    Vec2 Size() const { return DrawnSize() / 100.f; }       ///< in the world
    /// Its edges in the page as the graphics side takes them, kept for crowds that draw it all the time.
    struct Packed {
        int version = -1;
        std::uint16_t edges[4], mask[2];
        std::uint8_t layer, maskLayer;
        std::uint32_t picture;
    };
    mutable Packed packed;
    /// The whole texture, centre pivot.
    static std::shared_ptr<const Sprite> Of(std::shared_ptr<Texture> texture);
};
using SpriteRef = std::shared_ptr<const Sprite>;

/// One line of an atlas description as the asset build writes it.
struct SpriteInfo {
    std::string name;  // "body"; "body.mask" and "body.line" belong to it
    int page = 0;
    int x = 0, y = 0, w = 0, h = 0;                              // pixels on the page, from its upper left corner
    float pivotX = 0.5f, pivotY = 0.5f;                          // share of the size, from the lower left corner
    float scale = 1;                                             // pixels a drawn unit
    float left = 0, bottom = 0, right = 0, top = 0;              // nine-slice borders in pixels
    float airLeft = 0, airBottom = 0, airRight = 0, airTop = 0;  // pixels around what is solid
};

/// The sprites of all opened bundles by name. A sprite lives as long as somebody holds it.
namespace sprites {
/// `owner` is what Remove takes later: the bundle's name. A name that exists already is replaced.
void Add(const std::string& owner, std::vector<Picture> pages, const std::vector<SpriteInfo>& list);
void Remove(const std::string& owner);
SpriteRef Find(const std::string& name);  ///< none when no opened bundle has it
/// The same for what is to be seen: the log says once of each name that there is no such picture.
SpriteRef FindShown(const std::string& name);
std::vector<std::string> Names();  ///< in order
int Version();                     ///< changes with each Add and Remove: time to look again
}  // namespace sprites

}  // namespace engine
