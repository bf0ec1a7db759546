#pragma once

#include <hb.h>

#include <memory>
#include <string>

#include "engine/base/math.h"
#include "engine/render/texture.h"

struct FT_FaceRec_;

namespace engine {

/// A letter as a white bitmap, in pixels; the colour comes when it is drawn.
struct GlyphPicture {
    std::shared_ptr<Texture> texture;  // none for a space
    int left = 0, top = 0;             // of the bitmap's upper left corner, from the letter's origin
};

/// A font file. Shapes in shares of its size, draws in pixels.
class Font {
public:
    explicit Font(std::string bytes);  ///< throws when it is no font
    ~Font();
    Font(const Font&) = delete;

    bool Has(char32_t letter) const;
    float CapHeight() const { return m_capHeight; }  ///< share of the size
    float UnitsPerEm() const { return m_unitsPerEm; }
    hb_font_t* Shaper() const { return m_shaper; }

    /// `outline`: pixels round the letter; 0 is the letter itself.
    const GlyphPicture& Glyph(unsigned index, int pixelSize, float outline) const;
    /// Called between frames: forgets all bitmaps when they take too much room.
    static void CleanUp();
    static void Forget();

private:
    std::string m_bytes;
    FT_FaceRec_* m_face = nullptr;
    hb_font_t* m_shaper = nullptr;
    float m_unitsPerEm = 1000;
    float m_capHeight = 0.7f;
    int m_id = 0;
};

namespace fonts {
/// The font that has the letter: the given one if it can.
const Font& For(char32_t letter, const Font& wanted);
}  // namespace fonts

}  // namespace engine
