#pragma once

#include <boost/describe.hpp>
#include <string>
#include <utility>

#include "engine/render/material.h"
#include "engine/render/text.h"
#include "engine/render/texture.h"
#include "engine/render/visual.h"

namespace engine {

/// A picture in the world: its pivot lies on the object, 100 drawn units are one of the world.
class SpriteRenderer : public Visual {
public:
    void SetSprite(SpriteRef sprite);
    void SetSprite(const std::string& name);  ///< also one whose bundle is not open yet
    const SpriteRef& GetSprite() const;
    const std::string& SpriteName() const { return m_sprite; }  ///< of one that was set by name

    Color Tint;
    Vec2 Size{0};      ///< stretched to it, with its borders kept; 0 is the size as drawn
    MaterialRef Look;  ///< none draws it plain

    /// In the object's own coordinates.
    Box Bounds() const;
    void Draw(DrawList& list) override;

private:
    std::string m_sprite;
    mutable SpriteRef m_shown;
    mutable int m_lookedUp = -1;

    BOOST_DESCRIBE_CLASS(SpriteRenderer, (Visual), (Tint, Size, Look), (), (m_sprite, m_shown))
};

/// Writing in the world: its area is centred on the object. Sizes are in panel units, 100 to one of the world.
/// A layout gives it its style as to the texts of panels: `<WorldText fontSize="40" color="#2E8B3D"/>`.
class WorldText : public Visual {
public:
    WorldText();

    void SetText(const std::string& text) { m_text = text; }
    const std::string& GetText() const { return m_text; }
    TextStyle Style;
    Vec2 Area{400, 100};
    Color Tint;
    int VisibleLetters = -1;

    void Draw(DrawList& list) override;

    // Of its style
    void SetFont(std::string font) { Style.font = std::move(font); }
    void SetFontSize(float size) { Style.size = size; }
    void SetColor(Color color) { Style.color = color; }  ///< of the letters; the tint also colours their outline
    void SetAlignX(AlignX align) { Style.alignX = align; }
    void SetAlignY(AlignY align) { Style.alignY = align; }
    void SetOutline(float width) { Style.outline = width; }
    void SetOutlineColor(Color color) { Style.outlineColor = color; }

private:
    std::string m_text;
    TextBlock m_block;

    BOOST_DESCRIBE_CLASS(WorldText, (Visual), (Style, Area, Tint, VisibleLetters), (), (m_text))
};

}  // namespace engine
