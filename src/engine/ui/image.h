#pragma once

#include <boost/describe/enum.hpp>
#include <string>

#include "engine/ui/graphic.h"

namespace engine {

class Camera;

/// A sprite in a rectangle, or a plain colour. The rectangle is the paper: its shadow falls beyond. Sprites with
/// borders keep their corners, their middle stretches. What shows its sprite in the sprite's own proportions stays
/// empty until it has one: `SetSprite("")` clears a used cell until the next icon has come.
class Image : public Graphic {
public:
    enum class Side { Left, Right, Bottom, Top, Around };  ///< the last one like a clock, from twelve

    SpriteRef GetSprite() const;
    const std::string& SpriteName() const { return m_sprite; }
    bool IsPlain() const { return m_sprite.empty(); }  ///< only its colour
    void SetSprite(SpriteRef sprite);
    void SetSprite(const std::string& name);  ///< looked up when it is first needed; its bundle may come later

    /// How much of it is seen, 0 to 1, from the side where it begins.
    float FillAmount() const { return m_fill; }
    void SetFillAmount(float fill);

    Vec2 PreferredSize(float width = 0) const override;
    void Draw(DrawList& list, const Box& area, int order) override;

private:
    friend class Control;
    void DrawTiles(DrawList& list, const Sprite& sprite, const Box& area, const Paint& paint) const;
    void DrawAround(DrawList& list, const Sprite& sprite, const Box& area, const Paint& paint) const;

    std::string m_sprite;
    mutable SpriteRef m_found;
    mutable int m_lookedUp = -1;
    Side m_fillFrom = Side::Left;
    float m_fill = 1;
    bool m_keepAspect = false;
    bool m_asDrawn = false;   // in its own size, its pivot in the middle of the rectangle
    bool m_tiled = false;     // side by side in its own size, as often as it fits along the longer side: hems
    SpriteRef m_stateSprite;  // shown instead while it is pressed or switched off
    float m_sunk = 0;         // so much lower is its upper edge then

    BOOST_DESCRIBE_NESTED_ENUM(Side, Left, Right, Bottom, Top, Around)
    BOOST_DESCRIBE_CLASS(Image, (Graphic), (), (),
                         (m_sprite, m_found, m_fillFrom, m_fill, m_keepAspect, m_asDrawn, m_tiled))
};

/// Any texture: a snapshot, a video, a loaded picture. A layout has it show what a camera sees, such as somebody on a
/// stage of his own: `<RawImage camera="Eye"/>` and, on the object "Eye", `<Camera target="512,512"/>`.
class RawImage : public Graphic {
public:
    void SetTexture(std::shared_ptr<Texture> texture);
    std::shared_ptr<Texture> GetTexture() const;
    void SetPart(const Box& part) { m_part = part; }  ///< shares of the texture, from its lower left corner
    /// The picture is larger than its element: by this share of the width on each side, and of the height above.
    void SetOverhang(Vec2 share) { m_overhang = share; }

    Vec2 PreferredSize(float width = 0) const override;
    void Draw(DrawList& list, const Box& area, int order) override;

private:
    std::shared_ptr<Texture> m_texture;
    Ref<Camera> m_camera;  // instead of it
    Box m_part{{0, 0}, {1, 1}};
    Vec2 m_overhang{0};

    BOOST_DESCRIBE_CLASS(RawImage, (Graphic), (), (), (m_texture, m_camera, m_part))
};

}  // namespace engine
