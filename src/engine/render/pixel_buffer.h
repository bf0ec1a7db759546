#pragma once

#include <GLES3/gl3.h>

#include <span>

#include "engine/base/math.h"

namespace engine {

struct Area;

/// Pixels that can be drawn into and copied from.
struct PixelBuffer {
    GLuint framebuffer = 0;
    Vec2 size{0};

    bool Fit(Vec2 wanted);         ///< false when it has that size already
    void Forget() { *this = {}; }  ///< the context is gone

private:
    GLuint m_pixels = 0;
};

/// From one framebuffer to the same place in another one.
void Copy(GLuint from, GLuint to, std::span<const Area> areas);

}  // namespace engine
