#pragma once

#include <boost/describe.hpp>
#include <string>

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

private:
    std::string m_text;
    TextBlock m_block;

    BOOST_DESCRIBE_CLASS(WorldText, (Visual), (Style, Area, Tint, VisibleLetters), (), (m_text))
};

}  // namespace engine
