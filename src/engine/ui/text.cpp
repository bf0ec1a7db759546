/*
 * Finds the words of a text element, fits them into its area and draws them. GetText looks a key
 * up only when it is read and the language has changed since; measuring and drawing both start
 * there. Block lays the letters out for an area and, if asked to, seeks the largest size that
 * fits. The results are kept in mutable fields until Forget drops them; Changed does so too and
 * also tells the layout.
 */
#include "engine/ui/text.h"

#include <algorithm>
#include <glm/gtc/matrix_transform.hpp>

#include "engine/base/strings.h"
#include "engine/scene/type.h"
#include "engine/ui/layout.h"

namespace engine {

static const KnownType<Text> known;

namespace {
constexpr float Readable = 18;  // on a phone, without effort

const std::string* (*s_findWords)(std::string_view key) = nullptr;
// Starts at 1, so that an m_spokenIn of 0 stands for words that were not looked up yet.
int s_languages = 1;  // spoken until now

bool IsWhole(const TextBlock& block, Vec2 area) {
    const Vec2 size = block.PreferredSize();
    return size.x <= area.x + 0.5f && size.y <= area.y + 0.5f && !block.SplitsWord();
}
}  // namespace

Text::Text() {
    TakesPresses = false;
    m_color = Color::Hex(0x5B3129);
}

void ui::SetWords(const std::string* (*find)(std::string_view key)) {
    s_findWords = find;
    ++s_languages;
    Relayout();
}

const std::string& Text::GetText() const {
    // A key without words is remembered like any other and is not sought again until SetWords is
    // called. New words make the kept sizes wrong, hence Forget; this can run in the middle of
    // measuring, so the layout is not touched.
    if (m_key.empty() || m_spokenIn == s_languages) return m_text;
    const std::string* words = s_findWords ? s_findWords(m_key) : nullptr;
    m_text = words ? *words : m_key;
    m_spokenIn = s_languages;
    Forget();
    return m_text;
}

void Text::SetText(std::string text) {
    // The same words still go on if they came from a key: the key has to go, or the next language
    // would replace them.
    if (text == GetText() && m_key.empty()) return;
    m_key.clear();
    m_text = std::move(text);
    Changed();
}

void Text::SetKey(std::string key) {
    if (key == m_key) return;
    m_key = std::move(key);
    m_spokenIn = 0;
    Changed();
}

void Text::SetTags(bool on) {
    if (on == m_tags) return;
    m_tags = on;
    Changed();
}

void Text::SetFontSize(float size) {
    if (size == m_fontSize) return;
    m_fontSize = size;
    Changed();
}

void Text::SetShrink(bool on) {
    if (on == m_shrink) return;
    m_shrink = on;
    Changed();
}

void Text::SetOutline(const Color& color, float width) {
    m_outlineColor = color;
    m_outline = width;
    Changed();
}

void Text::Forget() const {
    m_measuredWidth = -1;
    m_shrunkTo = 0;
    m_cut.clear();
}

void Text::Changed() {
    Forget();
    GetRect().Touch();
}

TextStyle Text::Style() const {
    return {.font = m_font,
            .size = m_fontSize,
            .color = {ColorNow().r, ColorNow().g, ColorNow().b, 1},
            .outlineColor = m_outlineColor,
            .outline = m_outline,
            .alignX = m_alignX,
            .alignY = m_alignY,
            .wrap = m_wrap,
            .tags = m_tags};
}

Vec2 Text::PreferredSize(float width) const {
    // Must come before the test of the width, as new words reset m_measuredWidth. The size is that
    // of the full letters, also where Block shrinks them.
    const std::string& text = GetText();
    if (width != m_measuredWidth) {
        m_measured = text.empty() ? Vec2(0) : TextBlock::Measure(text, Style(), m_wrap ? width : 0);
        m_measuredWidth = width;
    }
    return m_measured;
}

const TextBlock& Text::Block(Vec2 area) const {
    const std::string& text = GetText();
    TextStyle style = Style();
    if (!m_shrink || (m_shrunkTo != 0 && m_shrunkFor == area)) {
        if (m_shrink) style.size = m_shrunkTo;
        m_block.Set(m_cut.empty() ? text : m_cut, style, area);
        return m_block;
    }
    m_shrunkFor = area;
    m_cut.clear();
    // From 24 it tries 24, 23 and so on to 18. A font size below 19 is tried just once, as the
    // next step would be under Readable.
    for (m_shrunkTo = m_fontSize;; m_shrunkTo -= 1) {
        style.size = m_shrunkTo;
        m_block.Set(text, style, area);
        if (IsWhole(m_block, area)) return m_block;
        if (m_shrunkTo - 1 < Readable) break;
    }
    const bool isTyped = !m_tags && !m_wrap;  // longer than any place that was made for it
    for (std::string begin = text; isTyped && !begin.empty() && !IsWhole(m_block, area);) {
        while ((static_cast<unsigned char>(begin.back()) & 0xC0) == 0x80) begin.pop_back();
        begin.pop_back();
        m_cut = std::string(Trim(begin)) + "…";
        m_block.Set(m_cut, style, area);
    }
    return m_block;
}

bool Text::Fits() const {
    const Vec2 area = GetRect().Size();
    const TextBlock& block = Block(area);
    // A cut name is whole in its block, yet part of it is missing. Block has to run first, since
    // it fills m_cut.
    return IsWhole(block, area) && m_cut.empty() && (!m_shrink || m_shrunkTo >= std::min(m_fontSize, Readable));
}

const TextBlock& Text::Block() const { return Block(GetRect().Size()); }

Box Text::Bounds() const {
    // The block counts from the lower left corner of the area, the element from its pivot. At 200
    // by 60 with the pivot in the middle, 10,5 becomes -90,-25.
    const Box letters = Block().Bounds();
    return {letters.min + GetRect().Local().min, letters.size};
}

std::string Text::LinkAt(Vec2 screenPoint) const {
    const auto point = GetRect().FromScreen(screenPoint);
    if (!point) return {};
    return Block().LinkAt(*point - GetRect().Local().min).value_or(std::string());
}

Vec2 Text::Caret(int character) const { return Block().Caret(character) + GetRect().Local().min; }

int Text::CharacterAt(Vec2 screenPoint) const {
    const auto point = GetRect().FromScreen(screenPoint);
    return point ? Block().CharacterAt(*point - GetRect().Local().min) : 0;
}

void Text::Draw(DrawList& list, const Box& area, int order) {
    if (GetText().empty()) return;
    const Mat4 place = glm::translate(object().WorldMatrix(), Vec3(area.min, 0));
    // The colour belongs to the letters: tags give some of them another one.
    Paint paint = PaintWith(order);
    paint.color = {1, 1, 1, paint.color.a};
    list.Draw(Block(area.size), place, paint);
}

}  // namespace engine
