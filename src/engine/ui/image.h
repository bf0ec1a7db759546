#pragma once

#include <boost/describe/enum.hpp>
#include <string>

#include "engine/ui/graphic.h"

namespace engine {

/// A sprite in a rectangle, or a plain colour. Sprites with borders keep their corners: their middle stretches.
class Image : public Graphic {
public:
    enum class Side { Left, Right, Bottom, Top };

    SpriteRef GetSprite() const;
    void SetSprite(SpriteRef sprite);
    void SetSprite(const std::string& name);  ///< looked up when it is first needed; its bundle may come later

    /// How much of it is seen, 0 to 1, from the side where it begins.
    float FillAmount() const { return m_fill; }
    void SetFillAmount(float fill);
    /// The rectangle gets the size at which the sprite was drawn.
    void SetNativeSize();

    Vec2 PreferredSize(float width = 0) const override;
    void Draw(DrawList& list, const Box& area, int order) override;

private:
    friend class Control;

    std::string m_sprite;
    mutable SpriteRef m_found;
    mutable int m_lookedUp = -1;
    Side m_fillFrom = Side::Left;
    float m_fill = 1;
    bool m_keepAspect = false;
    SpriteRef m_stateSprite;  // shown instead while it is pressed or switched off

    BOOST_DESCRIBE_NESTED_ENUM(Side, Left, Right, Bottom, Top)
    BOOST_DESCRIBE_CLASS(Image, (Graphic), (), (), (m_sprite, m_fillFrom, m_fill, m_keepAspect))
};

/// Any texture: a snapshot, a video, a loaded picture.
class RawImage : public Graphic {
public:
    void SetTexture(std::shared_ptr<Texture> texture) { m_texture = std::move(texture); }
    const std::shared_ptr<Texture>& GetTexture() const { return m_texture; }
    void SetPart(const Box& part) { m_part = part; }  ///< shares of the texture, from its lower left corner

    Vec2 PreferredSize(float width = 0) const override;
    void Draw(DrawList& list, const Box& area, int order) override;

private:
    std::shared_ptr<Texture> m_texture;
    Box m_part{{0, 0}, {1, 1}};

    BOOST_DESCRIBE_CLASS(RawImage, (Graphic), (), (), (m_part))
};

}  // namespace engine
