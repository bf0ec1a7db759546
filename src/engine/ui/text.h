#pragma once

#include <boost/describe/class.hpp>
#include <string>

#include "engine/render/text.h"
#include "engine/ui/graphic.h"

namespace engine {

/// Writing on an element: colour tags `<color=#RRGGBB>`, links `<link=ID>`, letters that appear one by one. A layout
/// gives it its words by their key, so that they follow the player's language: `<Text key="SingleWords/Refill"/>`.
class Text : public Graphic {
public:
    Text();

    const std::string& GetText() const;
    void SetText(std::string text);
    void SetKey(std::string key);
    const std::string& Key() const { return m_key; }
    /// Off for names and messages that players typed: they are shown letter by letter as they stand.
    void SetTags(bool on);

    float FontSize() const { return m_fontSize; }
    void SetFontSize(float size);
    /// Smaller letters rather than words that do not fit in. What players typed ends with "…" where that is not enough.
    void SetShrink(bool on);
    void SetOutline(const Color& color, float width);  ///< round each letter; 0 is none

    /// Only the first characters are seen; below 0 all. Tags do not count.
    void SetVisibleCharacters(int count) { m_block.Visible = count; }
    int CharacterCount() const { return Block().CharacterCount(); }

    /// One line, or the lines that a width needs.
    Vec2 PreferredSize(float width = 0) const override;
    /// All of it is seen, no word is split, and the letters are large enough to read. Words are long in some languages.
    bool Fits() const;
    Box Bounds() const;                          ///< of the letters, in the element's own coordinates
    std::string LinkAt(Vec2 screenPoint) const;  ///< the link's id, or an empty text
    Vec2 Caret(int character) const;             ///< lower end of the gap before that character
    int CharacterAt(Vec2 screenPoint) const;     ///< the gap nearest to the point

    void Draw(DrawList& list, const Box& area, int order) override;

private:
    const TextBlock& Block() const;
    const TextBlock& Block(Vec2 area) const;
    TextStyle Style() const;
    void Changed();
    void Forget() const;

    mutable std::string m_text;
    std::string m_key;           // of the words that it shows; empty: its own text
    mutable int m_spokenIn = 0;  // the language, as they are counted, in which the text was looked up
    std::string m_font;          // empty: the heavy one
    float m_fontSize = 20;
    AlignX m_alignX = AlignX::Center;
    AlignY m_alignY = AlignY::Middle;
    bool m_wrap = true;
    bool m_tags = true;
    bool m_shrink = false;
    Color m_outlineColor;
    float m_outline = 0;

    mutable TextBlock m_block;
    mutable float m_shrunkTo = 0;  // 0: not yet known
    mutable Vec2 m_shrunkFor{0};
    mutable std::string m_cut;  // what is seen of a name that is too long even so
    mutable float m_measuredWidth = -1;
    mutable Vec2 m_measured{0};

    BOOST_DESCRIBE_CLASS(Text, (Graphic), (), (),
                         (m_text, m_key, m_font, m_fontSize, m_alignX, m_alignY, m_wrap, m_tags, m_shrink,
                          m_outlineColor, m_outline))
};

namespace ui {

/// Where keys find their words; what has none shows its key. Called anew after each change of language.
void SetWords(const std::string* (*find)(std::string_view key));

}  // namespace ui
}  // namespace engine
