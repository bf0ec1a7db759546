#pragma once

#include <memory>
#include <string>

#include "engine/ui/graphic.h"

namespace engine {

class Sprite;
class Texture;

/// A sprite in a rectangle. Sprites with borders keep their corners: their middle stretches.
class Image : public Graphic {
public:
    enum class FillFrom { None, Left, Right, Bottom, Top, Round };

    const std::shared_ptr<const Sprite>& GetSprite() const { return m_shown; }
    void SetSprite(std::shared_ptr<const Sprite> sprite);
    void SetSprite(const std::string& name);

    /// How much of it is seen, 0 to 1.
    float Fill() const { return m_fill; }
    void SetFill(float fill);
    /// The rectangle gets the size at which the sprite was drawn.
    void SetNativeSize();

    Vec2 PreferredSize() const override;
    void Paint(UiPainter& painter) override;

private:
    std::string m_sprite;
    std::shared_ptr<const Sprite> m_shown;
    FillFrom m_fillFrom = FillFrom::None;
    float m_fill = 1;
    bool m_keepAspect = false;
};

/// Any texture: a snapshot, a video, a loaded picture.
class RawImage : public Graphic {
public:
    void SetTexture(std::shared_ptr<Texture> texture) { m_texture = std::move(texture); }
    const std::shared_ptr<Texture>& GetTexture() const { return m_texture; }
    void SetPart(Box part) { m_part = part; }    ///< which part of the texture is seen, from 0,0 to 1,1

    Vec2 PreferredSize() const override;
    void Paint(UiPainter& painter) override;

private:
    std::shared_ptr<Texture> m_texture;
    Box m_part{{0, 0}, {1, 1}};
};

}  // namespace engine
