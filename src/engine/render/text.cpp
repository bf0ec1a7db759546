/*
 * Turns tagged UTF-8 text into placed glyphs, caret positions and link boxes. In TextBlock::Set,
 * Reader makes a list of letters with their looks, BreakIntoLines has runs of them shaped into
 * glyphs and divided into lines, and Set then places the lines from the top down. A letter's index
 * in that list ties the steps together: glyphs carry it, and carets are counted by it. Coordinates
 * start at the lower left corner of the area, with y upwards. LinkAt, Caret and CharacterAt answer
 * from the last Set.
 */
#include "engine/render/text.h"

#include <algorithm>
#include <cmath>

#include "engine/render/draw_list.h"
#include "engine/render/font.h"
#include "engine/scene/values.h"

namespace engine {
namespace {

constexpr float LineHeight = 1.25f;  // shares of the size

struct Letter {
    char32_t code;
    Color color;
    // True while no color tag covers the letter: it then follows the style's colour, which can
    // change without a new layout.
    bool plain;
    int link;
    float size;
};

// Reads one character and moves `at` past it, by at least one byte. The bytes C3 A9 give 3 * 64 +
// 41 = 233, an é. A sequence cut short ends before the first byte that does not belong to it and
// becomes U+FFFD; that byte is then read on its own.
char32_t Decode(std::string_view text, std::size_t& at) {
    const auto first = static_cast<unsigned char>(text[at++]);
    int more = first >= 0xF0 ? 3 : first >= 0xE0 ? 2 : first >= 0xC0 ? 1 : 0;
    char32_t code = more == 3 ? first & 7u : more == 2 ? first & 15u : more == 1 ? first & 31u : first;
    for (; more && at < text.size() && (text[at] & 0xC0) == 0x80; --more) code = code << 6 | (text[at++] & 0x3Fu);
    return more || (first >= 0x80 && first < 0xC0) ? U'\uFFFD' : code;
}

/// Reads the tags; what is none stays in the text.
struct Reader {
    const TextStyle& style;
    std::vector<Letter>& letters;
    std::vector<std::string>& links;
    std::vector<Letter> open;  // how the text looked before each open tag
    Letter look;

    Reader(const TextStyle& style, std::vector<Letter>& letters, std::vector<std::string>& links)
        : style(style), letters(letters), links(links), look{0, Color{}, true, -1, style.size} {}

    void Read(std::string_view text) {
        for (std::size_t at = 0; at < text.size();) {
            // A doubled bracket stands for one: the first is skipped here, the second is read as a
            // letter.
            if (style.tags && text.substr(at, 2) == "<<")
                ++at;
            else if (style.tags && text[at] == '<')
                if (auto end = text.find('>', at); end != text.npos && Tag(text.substr(at + 1, end - at - 1))) {
                    at = end + 1;
                    continue;
                }
            const char32_t code = Decode(text, at);
            if (code != '\r') Put(code);
        }
    }

    void Put(char32_t code) {
        letters.push_back(look);
        letters.back().code = code;
    }

    // Tells whether the tag was understood; if not, Read leaves it in the text with its brackets.
    bool Tag(std::string_view tag) {
        if (tag == "br") return Put('\n'), true;
        // A closing tag takes back the newest open one, whatever its name. With none open it
        // vanishes without effect.
        if (tag == "/color" || tag == "/link" || tag == "/size" || tag == "/b" || tag == "/i") {
            if (!open.empty()) look = open.back(), open.pop_back();
            return true;
        }
        Letter next = look;
        const std::size_t equals = tag.find('=');
        const std::string_view name = tag.substr(0, equals);
        std::string_view value = equals == tag.npos ? std::string_view() : tag.substr(equals + 1);
        if (value.size() > 1 && value.front() == '"' && value.back() == '"') value = value.substr(1, value.size() - 2);
        if (name == "color" && FromText(value, next.color))
            next.plain = false;
        else if (name == "link" && !value.empty())
            next.link = int(links.size()), links.emplace_back(value);
        else if (name == "size" && FromText(value, next.size))
            next.size = std::clamp(next.size, 1.f, 1000.f);
        else if (tag != "b" && tag != "i")
            return false;  // one weight, no slope: they change nothing
        // Tags for b and i are pushed as well, or their closing tags would end some other tag.
        open.push_back(look);
        look = next;
        return true;
    }
};

struct Shaped {
    const Font* font;
    unsigned index;
    int letter;
    float size;
    float advance;
    Vec2 shift;
};

/// Letters of one font and size, joined and kerned.
void Shape(const std::vector<Letter>& letters, int first, int last, const Font& font, float spacing,
           std::vector<Shaped>& out) {
    static hb_buffer_t* buffer = hb_buffer_create();
    hb_buffer_clear_contents(buffer);
    // The letter's index goes in as its cluster and comes back with the glyph, as letters and
    // glyphs need not pair one to one.
    for (int i = first; i < last; ++i)
        hb_buffer_add(buffer, letters[i].code == '\t' ? ' ' : letters[i].code, unsigned(i));
    hb_buffer_set_content_type(buffer, HB_BUFFER_CONTENT_TYPE_UNICODE);
    hb_buffer_guess_segment_properties(buffer);
    // Every letter appears on its own, so none are joined to one.
    static const hb_feature_t features[] = {{HB_TAG('l', 'i', 'g', 'a'), 0, 0, unsigned(-1)}};
    hb_shape(font.Shaper(), buffer, features, 1);
    unsigned count = 0;
    const hb_glyph_info_t* infos = hb_buffer_get_glyph_infos(buffer, &count);
    const hb_glyph_position_t* places = hb_buffer_get_glyph_positions(buffer, &count);
    // From font units to those of the text: at size 40 and 1000 units per em, an advance of 600
    // becomes 24.
    const float size = letters[first].size, scale = size / font.UnitsPerEm();
    for (unsigned i = 0; i < count; ++i)
        out.push_back({&font, infos[i].codepoint, int(infos[i].cluster), size, places[i].x_advance * scale + spacing,
                       Vec2(places[i].x_offset, places[i].y_offset) * scale});
}

bool IsSpace(char32_t code) { return code == ' ' || code == '\t'; }
bool IsDigit(char32_t code) { return code >= '0' && code <= '9'; }

struct Line {
    int first, last;  // of the shaped ones
    float width, size;
    bool splitsWord = false;
};

/// Where a line ends: at the last gap that fits, or inside a word that is longer than the line. "3 702" is one word.
Line NextLine(const std::vector<Shaped>& shaped, const std::vector<Letter>& letters, int first, int end, float width) {
    const auto codeOf = [&](int i) { return letters[shaped[i].letter].code; };
    const auto isInNumber = [&](int i) {
        return i > first && i + 1 < end && IsDigit(codeOf(i - 1)) && IsDigit(codeOf(i + 1));
    };
    // `at` is the width so far, `fitting` the width up to the last gap without its spaces. With
    // advances of 10 and a width of 35, "ab cd" breaks before the c: the line holds 3 glyphs, but
    // its width is 20.
    float at = 0, size = 0, fitting = 0, fittingSize = 0;
    int gap = -1;
    for (int i = first; i < end; ++i) {
        const char32_t code = codeOf(i);
        const bool isSpace = IsSpace(code) && !isInNumber(i);
        // Spaces at a gap may hang over the end. Asking for i > first gives each line at least one
        // glyph, without which the callers' loops would not end. A width of 0 means no wrapping.
        if (!isSpace && width > 0 && at + shaped[i].advance > width + 0.01f && i > first) {
            if (gap > first) return {first, gap, fitting, fittingSize};
            return {first, i, at, size, true};
        }
        if (isSpace && (i == first || !IsSpace(codeOf(i - 1)))) fitting = at, fittingSize = size;
        at += shaped[i].advance;
        size = std::max(size, shaped[i].size);
        if (isSpace)
            gap = i + 1;
        else if (code == '-' || code == 0x2013)
            gap = i + 1, fitting = at, fittingSize = size;
    }
    // Spaces at its end take no room.
    float trailing = 0;
    for (int i = end; i > first && IsSpace(codeOf(i - 1)); --i) trailing += shaped[i - 1].advance;
    return {first, end, at - trailing, size};
}

/// Words stand in lines of about one length: none is left alone below a long one.
void EvenOut(std::vector<Line>& lines, std::size_t start, const std::vector<Shaped>& shaped,
             const std::vector<Letter>& letters, float width) {
    constexpr std::size_t Most = 4;  // more is a story
    constexpr int Tries = 7;
    const std::size_t count = lines.size() - start;
    if (width <= 0 || count < 2 || count > Most) return;
    const int first = lines[start].first, last = lines.back().last;
    // Searches for the narrowest width that needs no more lines, by halving the span between one
    // taken as too narrow and one that fits. For 2 lines in 400 the first try is (133 + 400) / 2,
    // about 267; seven tries bring the span of 267 down to about 2.
    float tooNarrow = width / float(count + 1);
    for (int i = 0; i < Tries; ++i) {
        const float tried = (tooNarrow + width) / 2;
        std::vector<Line> even;
        bool fits = true;
        for (int at = first; at < last && fits; at = even.back().last) {
            even.push_back(NextLine(shaped, letters, at, last, tried));
            // A word too long for the full width is split in each try as well, so such a paragraph
            // stays as it was.
            fits = even.size() <= count && !even.back().splitsWord;
        }
        if (!fits) {
            tooNarrow = tried;
            continue;
        }
        width = tried;
        // Narrower lines are not fewer, so the new ones take the places of the old one for one.
        std::ranges::copy(even, lines.begin() + std::ptrdiff_t(start));
    }
}

/// Paragraph by paragraph: runs of one font and size are shaped, then broken into lines.
std::vector<Line> BreakIntoLines(const std::vector<Letter>& letters, const Font& font, const TextStyle& style,
                                 float width, std::vector<Shaped>& shaped) {
    std::vector<Line> lines;
    const int count = int(letters.size());
    // Runs up to and including count: an empty text still has one line, and a break at the very
    // end opens another.
    for (int start = 0, end = 0; start <= count; start = end + 1) {
        end = start;
        while (end < count && letters[end].code != '\n') ++end;
        const int first = int(shaped.size());
        for (int i = start; i < end;) {
            const Font& used = fonts::For(letters[i].code, font);
            int next = i + 1;
            // A run goes on across a change of colour or link, so that kerning does too. Fonts are
            // compared by address.
            while (next < end && letters[next].size == letters[i].size &&
                   &fonts::For(letters[next].code, font) == &used)
                ++next;
            Shape(letters, i, next, used, style.letterSpacing, shaped);
            i = next;
        }
        const int last = int(shaped.size());
        // Without glyphs there is no size to take the height from, so the style's is used.
        if (first == last) lines.push_back({first, last, 0, style.size});
        const std::size_t paragraph = lines.size();
        for (int at = first; at < last;) {
            lines.push_back(NextLine(shaped, letters, at, last, width));
            at = lines.back().last;
        }
        if (first < last) EvenOut(lines, paragraph, shaped, letters, width);
    }
    return lines;
}

}  // namespace

void TextBlock::Set(std::string_view text, const TextStyle& style, Vec2 area) {
    // A colour that changes in every frame shapes nothing anew.
    m_style.color = style.color;
    m_style.outlineColor = style.outlineColor;
    if (text == m_text && style == m_style && area == m_area) return;
    m_text = text;
    m_style = style;
    m_area = area;
    m_glyphs.clear();
    m_links.clear();
    m_carets.clear();
    m_preferred = Vec2(0);
    m_bounds = {};
    m_lines = 0;
    m_splitsWord = false;

    std::vector<Letter> letters;
    std::vector<std::string> links;
    Reader(style, letters, links).Read(text);
    m_characters = int(letters.size());
    const Font* font = fonts::Find(style.font);
    if (!font) return;

    std::vector<Shaped> shaped;
    const auto lines = BreakIntoLines(letters, *font, style, style.wrap ? area.x : 0, shaped);
    float height = 0;
    for (const Line& line : lines) {
        m_preferred.x = std::max(m_preferred.x, line.width);
        height += line.size * LineHeight * style.lineSpacing;
        m_splitsWord = m_splitsWord || line.splitsWord;
    }
    m_preferred.y = height;
    m_lines = int(lines.size());

    float top = area.y;
    // In an area 100 high, a text of 50 goes from 75 down to 25.
    if (style.alignY == AlignY::Middle) top = (area.y + height) / 2;
    if (style.alignY == AlignY::Bottom) top = height;
    Vec2 low(1e9f), high(-1e9f);
    // One more than there are letters, for the caret behind the last. -1 marks those that no glyph
    // sets; they are filled in at the end.
    m_carets.assign(letters.size() + 1, Vec2(-1));
    for (const Line& line : lines) {
        // At size 40 with a line spacing of 1 this is 50. If capitals take 0.7 of the size, or 28,
        // the base lies 39 below the top, which leaves 11 above them and 11 below.
        const float lineHeight = line.size * LineHeight * style.lineSpacing;
        // The capitals stand in the middle of their line, so that a word on a button looks centred.
        const float base = top - (lineHeight + font->CapHeight() * line.size) / 2;
        float x = 0;
        if (style.alignX == AlignX::Center) x = (area.x - line.width) / 2;
        if (style.alignX == AlignX::Right) x = area.x - line.width;
        low = glm::min(low, Vec2(x, top - lineHeight));
        high = glm::max(high, Vec2(x + line.width, top));
        const float lower = base - 0.2f * line.size;
        for (int i = line.first; i < line.last; ++i) {
            const Shaped& glyph = shaped[i];
            const Letter& letter = letters[glyph.letter];
            m_glyphs.push_back({glyph.font, glyph.index, Vec2(x, base) + glyph.shift, glyph.size, letter.color,
                                glyph.letter, letter.plain});
            // The next letter, if it has a glyph, overwrites the second of these. So where a line
            // wraps, the caret stands at the start of the new line, while before a line break it
            // stays behind the last letter.
            m_carets[glyph.letter] = {x, lower};
            m_carets[glyph.letter + 1] = {x + glyph.advance, lower};
            if (letter.link >= 0) {
                const Box box{{x, top - lineHeight}, {glyph.advance, lineHeight}};
                // Neighbouring glyphs of a link share one box; where the link runs on in the next
                // line, it gets another there.
                Link* last = m_links.empty() ? nullptr : &m_links.back();
                if (last && last->id == links[letter.link] && last->area.min.y == box.min.y)
                    last->area.size.x = box.max().x - last->area.min.x;
                else
                    m_links.push_back({links[letter.link], box});
            }
            x += glyph.advance;
        }
        top -= lineHeight;
    }
    // After a line break, and in an empty text, the caret stands where the next letter would.
    const float start = style.alignX == AlignX::Center ? area.x / 2 : style.alignX == AlignX::Right ? area.x : 0;
    for (Vec2& caret : m_carets)
        if (caret.x == -1 && caret.y == -1)
            caret = {start, &caret == &m_carets.back() ? high.y - height + 0.1f * style.size : low.y};
    if (!letters.empty()) m_bounds = {low, high - low};
}

std::optional<std::string> TextBlock::LinkAt(Vec2 point) const {
    for (const Link& link : m_links)
        if (link.area.Contains(point)) return link.id;
    return std::nullopt;
}

Vec2 TextBlock::Caret(int character) const {
    if (m_carets.empty()) return {0, 0};
    return m_carets[std::size_t(std::clamp(character, 0, int(m_carets.size()) - 1))];
}

int TextBlock::CharacterAt(Vec2 point) const {
    int best = 0;
    float nearest = 1e30f;
    for (int i = 0; i < int(m_carets.size()); ++i) {
        const Vec2 middle = m_carets[i] + Vec2(0, 0.5f * m_style.size);
        // Up to 0.6 of the size above or below the caret's middle only x counts; beyond that,
        // height weighs four times. At size 40, a point 34 above the middle adds 4 * (34 - 24) =
        // 40, so carets in the line pointed at are preferred.
        const float away =
            std::abs(middle.x - point.x) + 4 * std::max(0.f, std::abs(middle.y - point.y) - 0.6f * m_style.size);
        if (away < nearest) nearest = away, best = i;
    }
    return best;
}

Vec2 TextBlock::Measure(std::string_view text, const TextStyle& style, float width) {
    TextBlock block;
    TextStyle measured = style;
    measured.wrap = width > 0 && style.wrap;
    // The area's height can be 0, since the preferred size comes from the lines alone.
    block.Set(text, measured, {width, 0});
    return block.PreferredSize();
}

}  // namespace engine
