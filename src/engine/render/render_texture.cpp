#include "engine/render/render_texture.h"

#include <algorithm>
#include <bit>
#include <stdexcept>

#include "engine/base/clock.h"
#include "engine/render/device.h"
#include "engine/render/gl.h"
#include "engine/render/painter.h"
#include "engine/render/texture_store.h"

namespace engine {

namespace device {
Counts& Counting();
}

namespace {

/// What nobody uses at the moment. Panels open and close all the time, so it is kept for the next one of that size.
struct Spare {
    OwnArray array;
    GLuint framebuffer;
    int lastFrame;  // which may still show it
};
std::vector<Spare>& Spares() {
    static auto* spares = new std::vector<Spare>;
    std::erase_if(*spares, [](const Spare& spare) { return !spare.array->id; });
    return *spares;
}
constexpr std::size_t MostSpares = 16;
constexpr long MostSparePixels = 1'000'000;

std::vector<MaskTexture*>& Masks() {
    static auto* masks = new std::vector<MaskTexture*>;
    return *masks;
}

void CheckSize(int width, int height) {
    if (width < 1 || height < 1 || width > 8192 || height > 8192)
        throw std::invalid_argument("no texture is " + std::to_string(width) + " x " + std::to_string(height) +
                                    " pixels large");
}

}  // namespace

RenderTexture::RenderTexture(int width, int height) : Texture(width, height) {}

void RenderTexture::CleanUp() {
    constexpr int Stays = 20 * 60;  // frames
    std::erase_if(Spares(), [](const Spare& spare) {
        if (clock::Frame() - spare.lastFrame < Stays) return false;
        glDeleteFramebuffers(1, &spare.framebuffer);
        return true;
    });
}

std::shared_ptr<RenderTexture> RenderTexture::Get(int width, int height) {
    const auto texture = Later(width, height);
    texture->Canvas();
    return texture;
}

std::shared_ptr<RenderTexture> RenderTexture::GetLarge(int width, int height) {
    const auto texture = Later(width, height);
    texture->m_isShownSmall = false;
    texture->Canvas();
    return texture;
}

std::shared_ptr<RenderTexture> RenderTexture::Later(int width, int height) {
    CheckSize(width, height);
    return std::shared_ptr<RenderTexture>(new RenderTexture(width, height));
}

RenderTexture::~RenderTexture() {
    if (!m_stay.own->id || !HasGl()) return;
    auto& spares = Spares();
    spares.push_back({std::move(m_stay.own), m_framebuffer, clock::Frame()});
    long pixels = 0;
    for (const Spare& spare : spares) pixels += long(spare.array->width) * spare.array->height;
    while (spares.size() > MostSpares || pixels > MostSparePixels) {
        pixels -= long(spares.front().array->width) * spares.front().array->height;
        glDeleteFramebuffers(1, &spares.front().framebuffer);
        spares.erase(spares.begin());
    }
}

Canvas2D RenderTexture::Canvas() {
    if (!m_stay.own->id && HasGl()) {
        const int levels = m_isShownSmall ? std::bit_width(unsigned(std::max(m_width, m_height))) : 1;
        auto& spares = Spares();
        auto spare = std::ranges::find_if(spares, [&](auto& one) {
            return one.array->width == m_width && one.array->height == m_height && one.array->levels == levels &&
                   one.lastFrame != clock::Frame();
        });
        if (spare != spares.end()) {
            m_stay.own = std::move(spare->array);
            m_framebuffer = spare->framebuffer;
            spares.erase(spare);
        } else {
            m_stay.own->Create(m_width, m_height, 1, levels, GL_LINEAR);
            glGenFramebuffers(1, &m_framebuffer);
        }
        m_stay.array = m_stay.own.get();
        glBindFramebuffer(GL_FRAMEBUFFER, m_framebuffer);
        glFramebufferTextureLayer(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, m_stay.own->id, 0, 0);
        glDisable(GL_SCISSOR_TEST);
        glClearColor(0, 0, 0, 0);
        glClear(GL_COLOR_BUFFER_BIT);
        m_stay.own->DropLevels();
        m_stay.own->Changed();
        m_kept.Forget();
    }
    return {m_framebuffer, Vec2(m_width, m_height), false};
}

void RenderTexture::Paint(Vec2 corner, const std::function<void(DrawList&)>& draw) {
    if (HasGl()) Painter::DrawInto(*this, corner, draw);
}

Picture RenderTexture::Read() const {
    Picture picture(m_width, m_height);
    if (m_stay.own->id) ReadPixels({m_framebuffer, Vec2(m_width, m_height), false}, picture);
    return picture;
}

MaskTexture::MaskTexture(int width, int height) : Texture(width, height), m_picture(width, height) {
    Masks().push_back(this);
}

std::shared_ptr<MaskTexture> MaskTexture::Make(int width, int height) {
    CheckSize(width, height);
    return std::shared_ptr<MaskTexture>(new MaskTexture(width, height));
}

MaskTexture::~MaskTexture() { std::erase(Masks(), this); }

void MaskTexture::Clear(Color color) { m_picture = Picture(m_width, m_height, color); }
Color MaskTexture::Get(int x, int y) const { return m_picture.At(x, y); }
void MaskTexture::Set(int x, int y, Color color) { m_picture.Set(x, y, color); }
void MaskTexture::Apply() { m_changed = true; }

void MaskTexture::UploadAll() {
    if (!HasGl()) return;
    for (MaskTexture* mask : Masks()) {
        TextureArray& own = *mask->m_stay.own;
        if (!mask->m_changed && own.id) continue;
        mask->m_changed = false;
        if (!own.id) own.Create(mask->m_width, mask->m_height, 1, 1, GL_LINEAR);
        own.Changed();
        glActiveTexture(GL_TEXTURE0);
        glBindTexture(GL_TEXTURE_2D_ARRAY, own.id);
        glTexSubImage3D(GL_TEXTURE_2D_ARRAY, 0, 0, 0, 0, own.width, own.height, 1, GL_RGBA, GL_UNSIGNED_BYTE,
                        Multiplied(mask->m_picture).data());
        ++device::Counting().uploads;
    }
}

}  // namespace engine
