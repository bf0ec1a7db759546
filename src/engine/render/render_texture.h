#pragma once

#include <functional>
#include <memory>

#include "engine/render/kept_picture.h"
#include "engine/render/texture.h"

namespace engine {

class DrawList;
struct Canvas2D;

/// A texture that cameras draw into. Taken from a pool, and back in it when nobody holds it any more.
class RenderTexture : public Texture {
public:
    static std::shared_ptr<RenderTexture> Get(int width = 256, int height = 256);
    /// The same, a quarter lighter: for what is never shown at less than half of its size.
    static std::shared_ptr<RenderTexture> GetLarge(int width, int height);
    /// The same, but it takes no memory before a camera draws into it.
    static std::shared_ptr<RenderTexture> Later(int width, int height);
    ~RenderTexture() override;

    /// Anew with what the call draws of the screen, from this pixel on.
    void Paint(Vec2 corner, const std::function<void(DrawList&)>& draw);

    Picture Read() const;

private:
    friend struct Painter;
    RenderTexture(int width, int height);
    static void CleanUp();  // what nobody took again for a while goes
    Canvas2D Canvas();      // makes it on the graphics side, once there is one

    unsigned m_framebuffer = 0;
    bool m_isShownSmall = true;
    KeptPicture m_kept;
};

/// A small picture that the game paints itself, pixel by pixel; (0,0) is the lower left one. What changed goes up once
/// a frame, with the next picture that is drawn.
class MaskTexture : public Texture {
public:
    static std::shared_ptr<MaskTexture> Make(int width, int height);
    ~MaskTexture() override;

    void Clear(Color color = {0, 0, 0, 0});
    Color Get(int x, int y) const;  ///< exactly what was set when its values are 0 or 1; throws outside
    void Set(int x, int y, Color color);
    void Apply();  ///< shows what was set, from the next drawing on

private:
    friend class KeptPicture;
    MaskTexture(int width, int height);
    static void UploadAll();

    Picture m_picture;
    bool m_changed = true;
};

}  // namespace engine
