/*
 * Lets the player write one line of text between Begin and End. Frame takes the strokes of the
 * keyboard and hands them to Insert, Erase or PressKey; whatever alters the text ends in Change,
 * which sets the caret, refreshes the label and raises OnChange. m_place is the caret, counted in
 * letters and not in bytes, so ByteOf has to translate it before the string is cut. Listeners may
 * end the writing at any change, which is why m_writing is tested again after ReadKeys.
 */
#include "engine/ui/text_input.h"

#include <algorithm>
#include <utility>

#include "engine/base/clock.h"
#include "engine/base/strings.h"
#include "engine/input/pointer.h"
#include "engine/scene/type.h"

namespace engine {

/// Goes before its panel when both are hidden: the panel can still read what was written.
static const KnownType<TextInput> known({.order = 1000});

using Kind = PointerEvent::Kind;

namespace {

// In UTF-8 the bytes after the first of a letter are 10xxxxxx. "né" has three bytes and two first
// ones, so it counts as two letters.
bool IsFirstByte(char c) { return (static_cast<unsigned char>(c) & 0xC0) != 0x80; }

int LettersIn(const std::string& text) { return int(std::ranges::count_if(text, IsFirstByte)); }

/// Where in the text so many letters end.
std::size_t ByteOf(const std::string& text, int letters) {
    // Stops on the first byte of the letter after them, so a cut here splits none: 1 in "éa" gives
    // byte 2. Too large a number gives the end of the text.
    std::size_t at = 0;
    for (; at < text.size(); ++at)
        if (IsFirstByte(text[at]) && letters-- == 0) break;
    return at;
}

/// What a keyboard may send but a line can't hold: control characters, and bytes that are no letter.
std::string Clean(const std::string& typed) {
    std::string clean;
    for (std::size_t i = 0; i < typed.size();) {
        const auto lead = static_cast<unsigned char>(typed[i]);
        const std::size_t length = lead < 0x80                   ? 1
                                   : lead >= 0xF0 && lead < 0xF5 ? 4
                                   : lead >= 0xE0                ? 3
                                   : lead >= 0xC2                ? 2
                                                                 : 0;
        // Leads from 0xF5 on got a length of 3 above and are refused here. After a broken letter
        // only one byte is skipped, so that a good one right behind it is kept: C3 41 leaves "A".
        bool whole = length > 0 && lead < 0xF5 && i + length <= typed.size();
        for (std::size_t k = 1; whole && k < length; ++k) whole = !IsFirstByte(typed[i + k]);
        if (whole && lead >= 0x20 && lead != 0x7F) clean.append(typed, i, length);
        i += whole ? length : 1;
    }
    return clean;
}

}  // namespace

/// Whoever corrects a text while it is written leaves the caret before the same letters.
void TextInput::SetText(const std::string& text) {
    std::string clean = Clean(text);
    // The letters behind the caret are what stays the same. With the caret before "34" in "1234",
    // a correction to "1,234" gives 5 - 2 = 3, again before "34". m_maxLetters does not limit this
    // way in.
    const int behind = m_writing ? LettersIn(m_text) - m_place : 0;
    const int caret = LettersIn(clean) - behind;
    Change(std::move(clean), caret);
}

void TextInput::Change(std::string text, int caret) {
    Mark(false);
    m_place = std::clamp(caret, 0, LettersIn(text));
    const bool changed = text != m_text;
    m_text = std::move(text);
    ShowState();
    // Comes last, so listeners find text, caret and label in step. They get a copy, as they may
    // set another text meanwhile.
    if (changed) OnChange.Raise(std::string(m_text));
}

void TextInput::Insert(const std::string& typed) {
    std::string text = m_isMarked ? "" : m_text, added = Clean(typed);
    const int place = m_isMarked ? 0 : m_place;
    // With room for 5 letters and 3 there, "abcd" is cut to "ab". A text already over the limit
    // leaves room for 0, not less. A limit of 0 is none.
    if (m_maxLetters > 0) added.resize(ByteOf(added, std::max(0, m_maxLetters - LettersIn(text))));
    if (added.empty()) return;
    text.insert(ByteOf(text, place), added);
    Change(std::move(text), place + LettersIn(added));
}

void TextInput::Erase(int letter) {
    if (m_isMarked) return Change({}, 0);
    // Backspace at the beginning asks for -1 and Delete at the end for the letter after the last:
    // both do nothing.
    if (letter < 0 || letter >= LettersIn(m_text)) return;
    std::string text = m_text;
    const std::size_t from = ByteOf(text, letter);
    text.erase(from, ByteOf(text, letter + 1) - from);
    Change(std::move(text), letter);
}

void TextInput::Mark(bool on) {
    m_isMarked = on && !m_text.empty();
    if (m_marked) m_marked->object().SetActive(m_isMarked);
}

void TextInput::Begin() {
    if (m_writing || !IsInteractable() || !object().IsActive()) return;
    m_writing = true;
    // No caret stands at -1, so the first Frame starts the blinking anew.
    m_blinksAt = -1;
    m_oldText = m_text;
    m_place = LettersIn(m_text);
    Mark(true);
    ui::SetFocus(this);
    input::SetWantsText(true);
    ShowState();
    OnBegin.Raise();
}

void TextInput::End() {
    if (!m_writing) return;
    ReadKeys();  // what was typed before that
    // A listener of OnChange may have called End while the keys were read; going on would raise
    // OnEnd twice.
    if (!m_writing) return;
    if (const std::string_view trimmed = Trim(m_text); trimmed != m_text) SetText(std::string(trimmed));
    m_writing = false;
    Mark(false);
    if (ui::Focus() == this) ui::SetFocus(nullptr);
    input::SetWantsText(false);
    ShowState();
    OnEnd.Raise(std::string(m_text));
}

bool TextInput::Takes(Kind kind) const {
    if (kind == Kind::Drag) return m_writing;  // else the list around it has the drag
    return kind == Kind::Click || kind == Kind::Submit || kind == Kind::Cancel || Control::Takes(kind);
}

void TextInput::OnPointer(const PointerEvent& event) {
    if (event.kind == Kind::Cancel && input::WasPressed("Escape")) {
        // Drops the waiting strokes first, or End would read them into the restored text. A Cancel
        // without Escape keeps what was written.
        input::TakeStrokes();
        SetText(std::string(m_oldText));
    }
    if (event.kind == Kind::Submit || event.kind == Kind::Cancel) return End();
    if (event.kind == Kind::Drag) return PlaceCaret(event.position);
    if (event.kind != Kind::Click) return Control::OnPointer(event);
    if (!IsInteractable()) return;
    m_writing ? PlaceCaret(event.position) : Begin();
    OnTap.Raise();
}

/// A finger beyond an end of the line fetches the next letter.
void TextInput::PlaceCaret(Vec2 screenPoint) {
    if (!m_label) return;
    Mark(false);
    const Rect& rect = m_label->GetRect();
    // Adding the shift gives the place as if the label had not moved, so its own edges are those
    // of the visible part. With edges at ±100 and a shift of -50, a finger at 160 is at 110: one
    // letter further.
    const float x = rect.FromScreen(screenPoint).value_or(Vec2(0)).x + m_scrolled;
    const int further = int(x > rect.Local().max().x) - int(x < rect.Local().min.x);
    m_place = m_text.empty() ? 0 : std::clamp(m_label->CharacterAt(screenPoint) + further, 0, LettersIn(m_text));
    Scroll();
}

/// Moves the label as little as needed to show the caret, and back to its beginning when there is none.
void TextInput::Scroll() {
    if (!m_label) return;
    Rect& rect = m_label->GetRect();
    const Box seen = rect.Local();
    const float begin = m_label->Caret(0).x, end = m_label->Caret(LettersIn(m_text)).x;
    float scrolled = 0;
    if (end - begin > seen.size.x) {
        // The shifts that bring the first letter to the left edge and the last to the right. With
        // edges at ±100 and letters from -100 to 200 they are 0 and -100; a caret at 200 needs
        // -100. The text is wider than its place here, so atEnd is the smaller one, as clamp
        // demands.
        const float atBegin = seen.min.x - begin, atEnd = seen.max().x - end;
        const float caret = m_label->Caret(m_place).x;
        scrolled =
            m_writing && !m_isMarked ? std::clamp(m_scrolled, seen.min.x - caret, seen.max().x - caret) : atBegin;
        scrolled = std::clamp(scrolled, atEnd, atBegin);
    }
    if (scrolled == m_scrolled) return;
    rect.SetPosition(rect.Position() + Vec2(scrolled - m_scrolled, 0));
    m_scrolled = scrolled;
}

void TextInput::Hidden() {
    End();
    Control::Hidden();
}

/// All that was typed since the last frame. The key that ends the writing is the last one.
void TextInput::ReadKeys() {
    for (const auto& [key, letters] : input::TakeStrokes()) {
        // Strokes behind this one are dropped, as TakeStrokes has already handed them over. The
        // writing itself ends in End, which OnPointer calls on Submit.
        if (!m_writing || key == "Return" || key == "Tab") return;  // a change can end it, too
        key.empty() ? Insert(letters) : PressKey(key);
    }
}

void TextInput::PressKey(const std::string& key) {
    if (key == "Backspace") return Erase(m_place - 1);
    if (key == "Delete") return Erase(m_place);
    if (key == "Paste") return Insert(input::Clipboard());
    if (key == "Copy" || key == "Cut") input::SetClipboard(m_text);
    if (key == "Cut") return Change({}, 0);
    const int end = LettersIn(m_text);
    if (key == "Left") m_place = m_isMarked ? 0 : std::max(0, m_place - 1);
    if (key == "Right") m_place = std::min(end, m_place + 1);
    if (key == "Home") m_place = 0;
    if (key == "End") m_place = end;
    // After the moves, since Left still asks whether the text was marked.
    if (key == "Left" || key == "Right" || key == "Home" || key == "End") Mark(false);
}

void TextInput::Frame() {
    if (!m_writing) return;
    ReadKeys();
    if (!m_writing) return;
    Scroll();
    if (!m_caret || !m_label) return;
    // Each move of the caret restarts its second, so it is seen for 0.6 s right after a key.
    if (std::exchange(m_blinksAt, m_place) != m_place) m_blinksSince = clock::UnscaledNow();
    const bool isSeen = std::fmod(clock::UnscaledNow() - m_blinksSince, 1.0) < 0.6;
    m_caret->object().SetActive(isSeen && !m_isMarked);
    const float left = m_label->GetRect().Position().x;
    // Counts from the label's position, shift included, so Scroll must have run. It fits only if
    // caret and label hang on the same anchor.
    m_caret->SetPosition({left + m_label->Caret(m_place).x, m_caret->Position().y});
    if (!m_isMarked || !m_marked) return;
    const float begin = m_label->Caret(0).x, end = m_label->Caret(LettersIn(m_text)).x;
    m_marked->SetPosition({left + (begin + end) / 2, m_marked->Position().y});
    m_marked->SetSize({end - begin + 8, m_marked->Size().y});
}

void TextInput::ShowState() {
    Control::ShowState();
    if (m_label) {
        m_label->SetTags(false);
        // While writing, the letters keep their size and the line scrolls; at rest they may shrink
        // to fit.
        m_label->SetShrink(!m_writing);
        m_label->SetText(m_text);
        Scroll();
    }
    if (m_hint) m_hint->object().SetActive(m_text.empty() && !m_writing);
    if (m_caret && !m_writing) m_caret->object().SetActive(false);
}

}  // namespace engine
