#pragma once

#include <GLES3/gl3.h>

#include <span>

#include "engine/base/math.h"

namespace engine {

struct Area;
struct Canvas2D;

/// Pixels that can be drawn into, and copied. They are laid out like those of the window, so that nothing has to be
/// turned round on the way there.
struct PixelBuffer {
    GLuint framebuffer = 0;
    Vec2 size{0};

    bool Fit(Vec2 wanted);         ///< false when it has that size already
    void Forget() { *this = {}; }  ///< the context is gone

private:
    GLuint m_pixels = 0;
};

/// From one picture of the screen to the same places in another one.
void Copy(const Canvas2D& from, const Canvas2D& to, std::span<const Area> areas);

}  // namespace engine
