#pragma once

#include <boost/describe/enum.hpp>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/math.h"

namespace engine {

class Font;

namespace fonts {
/// The bytes are those of a font file. The first one is the default; a missing letter is looked for in the others.
void Add(const std::string& name, std::string bytes);
/// The default for an empty or unknown name; none when there is no font at all.
const Font* Find(const std::string& name);
}  // namespace fonts

enum class AlignX { Left, Center, Right };
enum class AlignY { Top, Middle, Bottom };
BOOST_DESCRIBE_ENUM(AlignX, Left, Center, Right)
BOOST_DESCRIBE_ENUM(AlignY, Top, Middle, Bottom)

struct TextStyle {
    std::string font;
    float size = 24;  // of a line's letters, in the units of the text's place: pixels of the canvas, or world units
    Color color;
    Color outlineColor;
    float outline = 0;  // in the same units; 0 draws none
    AlignX alignX = AlignX::Left;
    AlignY alignY = AlignY::Top;
    bool wrap = true;
    bool tags = true;  // off for what players typed
    float lineSpacing = 1;
    float letterSpacing = 0;

    bool operator==(const TextStyle&) const = default;
};

/// A text that was shaped, wrapped and aligned, ready to be measured and drawn in every frame.
/// Knows `<color=#RRGGBB>`, `<link=ID>`, `<size=N>`, `<br>` and their ends, and drops `<b>` and `<i>`.
/// Other tags are plain text.
class TextBlock {
public:
    /// `area`: width to wrap at and the box to align in. Does nothing when all is as before.
    void Set(std::string_view text, const TextStyle& style, Vec2 area);

    /// With the width given; without wrapping that of the longest line.
    Vec2 PreferredSize() const { return m_preferred; }
    Box Bounds() const { return m_bounds; }              ///< of the letters, from the lower left corner of the area
    int CharacterCount() const { return m_characters; }  ///< without tags
    int LineCount() const { return m_lines; }
    bool SplitsWord() const { return m_splitsWord; }  ///< one is longer than its line
    int Visible = -1;                                 ///< draws only that many characters; -1 draws all
    std::optional<std::string> LinkAt(Vec2 point) const;
    Vec2 Caret(int character) const;    ///< lower end of the gap before that character
    int CharacterAt(Vec2 point) const;  ///< the gap nearest to the point, for a text input

    /// The size a text would take, without keeping it.
    static Vec2 Measure(std::string_view text, const TextStyle& style, float width = 0);

private:
    friend class DrawList;
    struct Glyph {
        const Font* font;
        unsigned index;  // in the font
        Vec2 at;         // its origin on the base line
        float size;
        Color color;
        int character;  // the one it belongs to
        bool plain;     // takes the colour of the style
    };
    struct Link {
        std::string id;
        Box area;
    };
    std::string m_text;
    TextStyle m_style;
    Vec2 m_area{-1};
    std::vector<Glyph> m_glyphs;
    std::vector<Link> m_links;
    std::vector<Vec2> m_carets;
    Vec2 m_preferred{0};
    Box m_bounds;
    int m_characters = 0;
    int m_lines = 0;
    bool m_splitsWord = false;
};

}  // namespace engine
