#include "engine/render/pixel_buffer.h"

#include "engine/render/gl.h"

namespace engine {

bool PixelBuffer::Fit(Vec2 wanted) {
    if (size == wanted) return false;
    if (!framebuffer) {
        glGenFramebuffers(1, &framebuffer);
        glGenRenderbuffers(1, &m_pixels);
    }
    size = wanted;
    glBindRenderbuffer(GL_RENDERBUFFER, m_pixels);
    glRenderbufferStorage(GL_RENDERBUFFER, GL_RGBA8, GLsizei(size.x), GLsizei(size.y));
    glBindFramebuffer(GL_FRAMEBUFFER, framebuffer);
    glFramebufferRenderbuffer(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_RENDERBUFFER, m_pixels);
    return true;
}

void Copy(GLuint from, GLuint to, std::span<const Area> areas) {
    glDisable(GL_SCISSOR_TEST);
    glBindFramebuffer(GL_READ_FRAMEBUFFER, from);
    glBindFramebuffer(GL_DRAW_FRAMEBUFFER, to);
    for (const Area& area : areas)
        glBlitFramebuffer(area.left, area.low, area.right, area.high, area.left, area.low, area.right, area.high,
                          GL_COLOR_BUFFER_BIT, GL_NEAREST);
}

}  // namespace engine
