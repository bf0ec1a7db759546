#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/ui/graphic.h"
#include "engine/ui/layout.h"

namespace engine {

struct TextBlock;   // a text that was broken into lines and glyphs

/// Writing on an element: colour tags `<color=#RRGGBB>`, links `<link=id>`, letters that appear one by one.
class Text : public Graphic {
public:
    Text();
    ~Text() override;

    const std::string& GetText() const { return m_text; }
    void SetText(std::string text);
    /// Off for names and messages that players typed: they are shown letter by letter as they stand.
    void SetMarkup(bool on);

    float FontSize() const { return m_fontSize; }
    void SetFontSize(float size);
    void SetAlign(Align across, Align down);

    /// Only the first letters are seen; below 0 all. Tags do not count.
    void SetVisibleLetters(int count) { m_visible = count; }
    int VisibleLetters() const { return m_visible; }
    int LetterCount() const;

    /// One line on a wide enough element; else the height that the lines need at the present width.
    Vec2 PreferredSize() const override;
    Vec2 PreferredSize(float width) const;
    /// Where the letters are, in the element's own coordinates.
    Box TextBounds() const;
    /// The id of the link under a point of the screen, or an empty text.
    std::string LinkAt(Vec2 screenPoint) const;
    /// Where the next letter would stand after so many letters: for cursors.
    Vec2 CaretAt(int letters) const;

    void Paint(UiPainter& painter) override;

private:
    const TextBlock& Block() const;

    std::string m_text;
    float m_fontSize = 20;
    bool m_bold = true;
    bool m_markup = true;
    bool m_wrap = true;
    bool m_shrink = false;         // smaller letters rather than cut or broken ones
    Align m_across = Align::Center;
    Align m_down = Align::Center;
    Color m_outline{0, 0, 0, 0};
    float m_outlineWidth = 0;
    int m_visible = -1;
    mutable std::unique_ptr<TextBlock> m_block;
};

}  // namespace engine
