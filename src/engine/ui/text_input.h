#pragma once

#include <boost/describe/class.hpp>
#include <cmath>
#include <string>

#include "engine/ui/button.h"
#include "engine/ui/text.h"

namespace engine {

/// A line that the player writes. What is longer than its label moves under the label's parent, a mask, so that the
/// caret is always seen; when nobody writes, all of it is seen in smaller letters. The first tap marks the whole text,
/// so that the next letter takes its place; after that a finger places the caret and drags it along.
class TextInput : public Control {
public:
    Calls<const std::string&> OnChange;  ///< after each letter, and when code sets another text
    Calls<> OnBegin;                     ///< the player starts to write
    Calls<> OnTap;                       ///< each tap on it, also while the player writes
    Calls<const std::string&> OnEnd;     ///< done; comes before the panel's Hidden when that ends it. After the
                                         ///< Escape key it is the old text

    const std::string& GetText() const { return m_text; }
    /// Shows another text. Neither begins nor ends the writing.
    void SetText(const std::string& text);
    /// The text as it was when the player began to write.
    const std::string& OldText() const { return m_oldText; }

    bool IsWriting() const { return m_writing; }
    void Begin();
    void End();

    bool Takes(PointerEvent::Kind kind) const override;
    void OnPointer(const PointerEvent& event) override;
    bool WantsDrag(Vec2 way) const override { return std::abs(way.x) > std::abs(way.y); }

private:
    void Hidden() override;
    void Frame() override;
    void ShowState() override;
    void ReadKeys();
    void PressKey(const std::string& key);
    void Insert(const std::string& typed);
    void Erase(int letter);
    void Mark(bool on);
    void Change(std::string text, int caret);
    void PlaceCaret(Vec2 screenPoint);
    void Scroll();

    std::string m_text;
    int m_maxLetters = 0;  // 0: any number
    Ref<Text> m_label;
    Ref<Text> m_hint;  // seen while there is no text
    Ref<Rect> m_caret;
    Ref<Rect> m_marked;  // seen behind the letters while all of them are marked

    std::string m_oldText;
    bool m_writing = false;
    bool m_isMarked = false;
    int m_place = 0;       // letters before the caret
    float m_scrolled = 0;  // how far the label was moved
    int m_blinksAt = -1;   // the caret's place since it last began to blink
    double m_blinksSince = 0;

    BOOST_DESCRIBE_CLASS(TextInput, (Control), (), (),
                         (m_text, m_maxLetters, m_label, m_hint, m_caret, m_marked, m_scrolled))
};

}  // namespace engine
