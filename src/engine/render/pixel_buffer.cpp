#include "engine/render/pixel_buffer.h"

#include <SDL.h>

#include "engine/render/gl.h"
#include "engine/render/painter.h"

namespace engine {

static GLenum FormatOfWindow() {
    constexpr GLenum BlueFirst = 0x80E1;  // GL_BGRA_EXT
    SDL_Window* window = SDL_GL_GetCurrentWindow();
    const std::uint32_t format = window ? SDL_GetWindowPixelFormat(window) : SDL_PIXELFORMAT_UNKNOWN;
    const bool isBlueFirst = format == SDL_PIXELFORMAT_XRGB8888 || format == SDL_PIXELFORMAT_ARGB8888;
    return isBlueFirst && SDL_GL_ExtensionSupported("GL_EXT_texture_format_BGRA8888") ? BlueFirst : GL_RGBA;
}

bool PixelBuffer::Fit(Vec2 wanted) {
    if (size == wanted) return false;
    const GLenum format = FormatOfWindow();
    if (!framebuffer) {
        glGenFramebuffers(1, &framebuffer);
        glGenTextures(1, &m_pixels);
    }
    size = wanted;
    glActiveTexture(GL_TEXTURE0);
    glBindTexture(GL_TEXTURE_2D, m_pixels);
    glTexImage2D(GL_TEXTURE_2D, 0, GLint(format), GLsizei(size.x), GLsizei(size.y), 0, format, GL_UNSIGNED_BYTE,
                 nullptr);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, GL_NEAREST);
    glBindFramebuffer(GL_FRAMEBUFFER, framebuffer);
    glFramebufferTexture2D(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, m_pixels, 0);
    return true;
}

void Copy(const Canvas2D& from, const Canvas2D& to, std::span<const Area> areas) {
    glDisable(GL_SCISSOR_TEST);
    glBindFramebuffer(GL_READ_FRAMEBUFFER, from.framebuffer);
    glBindFramebuffer(GL_DRAW_FRAMEBUFFER, to.framebuffer);
    for (const Area& area : areas) {
        const int low = to.FirstRow(area), high = low + area.high - area.low;
        glBlitFramebuffer(area.left, low, area.right, high, area.left, low, area.right, high, GL_COLOR_BUFFER_BIT,
                          GL_NEAREST);
    }
}

}  // namespace engine
