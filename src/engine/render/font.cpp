/*
 * Turns the letters of font files into white pictures, their shape in alpha, and keeps them for
 * reuse. Font::Glyph looks in one cache that all fonts share, and calls Draw only when nothing
 * lies under its key. The named list below holds the loaded fonts and finds one by name or by
 * letter. What Glyph returns is a reference into the cache: it holds until Forget, a CleanUp that
 * empties the cache, or the end of its font.
 */
#include "engine/render/font.h"

#include <ft2build.h>
#include FT_FREETYPE_H
#include FT_GLYPH_H
#include FT_STROKER_H
#include FT_TRUETYPE_TABLES_H
#include <hb-ot.h>

#include <algorithm>
#include <cmath>
#include <stdexcept>
#include <unordered_map>
#include <vector>

#include "engine/base/log.h"
#include "engine/base/supply.h"
#include "engine/render/text.h"
#include "engine/render/texture_store.h"

namespace engine {
namespace {

// Checked only in CleanUp, so the cache may grow past it in between.
constexpr long MostPixels = 3'000'000;  // about three pages

struct Cache {
    std::unordered_map<std::uint64_t, GlyphPicture> glyphs;
    long pixels = 0;
};

Cache& Glyphs() {
    // Never deleted, so that ~Font can still reach it while the program ends.
    static auto* cache = new Cache;
    return *cache;
}

FT_Library Library() {
    static FT_Library library = [] {
        FT_Library made = nullptr;
        FT_Init_FreeType(&made);
        return made;
    }();
    return library;
}

// The font has its own place on the heap: pointers from Find stay good when the vector grows.
struct Named {
    std::string name;
    std::unique_ptr<Font> font;
};
std::vector<Named>& Fonts() {
    static auto* fonts = new std::vector<Named>;
    return *fonts;
}

GlyphPicture Draw(FT_Face face, unsigned index, int pixelSize, float outline) {
    GlyphPicture picture;
    FT_Set_Pixel_Sizes(face, 0, FT_UInt(pixelSize));
    if (FT_Load_Glyph(face, index, FT_LOAD_NO_HINTING | FT_LOAD_NO_BITMAP)) return picture;
    FT_Glyph glyph = nullptr;
    if (FT_Get_Glyph(face->glyph, &glyph)) return picture;
    if (outline > 0) {
        FT_Stroker stroker = nullptr;
        FT_Stroker_New(Library(), &stroker);
        // FreeType counts in 64ths of a pixel: an outline of 1.5 becomes 96.
        FT_Stroker_Set(stroker, FT_Fixed(std::lround(outline * 64)), FT_STROKER_LINECAP_ROUND,
                       FT_STROKER_LINEJOIN_ROUND, 0);
        // Takes the outer border only; filled, it covers the letter as well. The old glyph is
        // freed and `glyph` replaced.
        FT_Glyph_StrokeBorder(&glyph, stroker, false, true);
        FT_Stroker_Done(stroker);
    }
    if (FT_Glyph_To_Bitmap(&glyph, FT_RENDER_MODE_NORMAL, nullptr, true) == 0) {
        const auto* drawn = reinterpret_cast<FT_BitmapGlyph>(glyph);
        const FT_Bitmap& bitmap = drawn->bitmap;
        if (bitmap.width && bitmap.rows) {
            // An empty pixel all round keeps the edge soft.
            const int width = int(bitmap.width) + 2, height = int(bitmap.rows) + 2;
            std::vector<std::uint8_t> solid(std::size_t(width) * height);
            for (int y = 0; y < int(bitmap.rows); ++y)
                std::copy_n(bitmap.buffer + y * bitmap.pitch, bitmap.width, &solid[std::size_t(y + 1) * width + 1]);
            // The function owns its copy of the coverage, as the bitmap is freed below.
            picture.texture = TextureStore::Make(width, height, [width, height, solid = std::move(solid)] {
                Picture pixels(width, height);
                std::ranges::fill(pixels.pixels, std::uint8_t(255));
                for (std::size_t i = 0; i < solid.size(); ++i) pixels.pixels[i * 4 + 3] = solid[i];
                return pixels;
            });
            // Makes up for the empty pixel: the corner moves one to the left and one up.
            picture.left = drawn->left - 1;
            picture.top = drawn->top + 1;
        }
    }
    FT_Done_Glyph(glyph);
    return picture;
}

}  // namespace

Font::Font(std::string bytes) : m_bytes(std::move(bytes)) {
    static int count = 0;
    m_id = ++count;
    const auto* data = reinterpret_cast<const FT_Byte*>(m_bytes.data());
    if (FT_New_Memory_Face(Library(), data, FT_Long(m_bytes.size()), 0, &m_face) || !FT_IS_SCALABLE(m_face)) {
        // A constructor that throws gets no destructor call, so the face has to go here.
        if (m_face) FT_Done_Face(m_face);
        throw std::runtime_error("this is no font file");
    }
    m_unitsPerEm = m_face->units_per_EM;
    if (const auto* table = static_cast<TT_OS2*>(FT_Get_Sfnt_Table(m_face, FT_SFNT_OS2));
        table && table->sCapHeight > 0)
        m_capHeight = table->sCapHeight / m_unitsPerEm;

    // Neither library copies the bytes, so m_bytes must stay unchanged as long as the face and the
    // shaper live.
    hb_blob_t* blob =
        hb_blob_create(m_bytes.data(), unsigned(m_bytes.size()), HB_MEMORY_MODE_READONLY, nullptr, nullptr);
    hb_face_t* face = hb_face_create(blob, 0);
    m_shaper = hb_font_create(face);
    // The shaper holds its own reference to the face, and the face one to the blob.
    hb_face_destroy(face);
    hb_blob_destroy(blob);
}

Font::~Font() {
    std::erase_if(Glyphs().glyphs, [&](auto& entry) { return int(entry.first >> 48) == m_id; });
    hb_font_destroy(m_shaper);
    FT_Done_Face(m_face);
}

bool Font::Has(char32_t letter) const { return FT_Get_Char_Index(m_face, letter) != 0; }

const GlyphPicture& Font::Glyph(unsigned index, int pixelSize, float outline) const {
    const auto quarters = std::uint64_t(std::clamp(std::lround(outline * 4), 0l, 255l));
    // Font 1, glyph 5, size 32 and outline 1.5 (6 quarters) give 0x0001000500002006. The size must
    // stay below 2^24, or it runs into the glyph's bits.
    const std::uint64_t key =
        std::uint64_t(m_id) << 48 | std::uint64_t(index & 0xffff) << 32 | std::uint64_t(pixelSize) << 8 | quarters;
    Cache& cache = Glyphs();
    auto [found, isNew] = cache.glyphs.try_emplace(key);
    if (isNew) {
        // Draws the rounded outline, so the picture suits all widths that share the key. A glyph
        // that fails stays as an empty entry and isn't tried again.
        found->second = Draw(m_face, index, pixelSize, float(quarters) / 4);
        if (const auto& texture = found->second.texture)
            cache.pixels += (texture->Width() + 6) * (texture->Height() + 6);
    }
    return found->second;
}

void Font::CleanUp() {
    if (Glyphs().pixels >= MostPixels) Forget();
}

void Font::Forget() { Glyphs() = {}; }

namespace fonts {

void Add(const std::string& name, std::string bytes) {
    // Read before the name is looked up: bad bytes throw even for a known name. A known name keeps
    // its first font.
    auto font = std::make_unique<Font>(std::move(bytes));
    auto known = std::ranges::find(Fonts(), name, &Named::name);
    if (known == Fonts().end()) Fonts().push_back({name, std::move(font)});
}

const Font* Find(const std::string& name) {
    auto& all = Fonts();
    // Asks only while there is no font at all; later an unknown name gets the first one.
    if (all.empty()) supply::Fetch(supply::Kind::Font, name);
    auto known = std::ranges::find(all, name, &Named::name);
    if (known != all.end()) return known->font.get();
    return all.empty() ? nullptr : all.front().font.get();
}

const Font& For(char32_t letter, const Font& wanted) {
    // Spaces and control characters stay with the wanted font. For others the earliest added font
    // that has the letter wins.
    if (letter <= ' ' || wanted.Has(letter)) return wanted;
    for (auto& [name, font] : Fonts())
        if (font->Has(letter)) return *font;
    return wanted;
}

}  // namespace fonts
}  // namespace engine
