#include "engine/render/rehearsal.h"

#include <array>

#include "engine/base/clock.h"
#include "engine/render/device.h"
#include "engine/render/draw_list.h"
#include "engine/render/gl.h"
#include "engine/render/kept_picture.h"
#include "engine/render/painter.h"
#include "engine/render/render_texture.h"
#include "engine/render/texture_store.h"

namespace engine {

static constexpr Vec2 Size{8};
static constexpr Box All{Vec2(0), Size};

Rehearsal::Rehearsal() : m_texture(RenderTexture::Later(int(Size.x), int(Size.y))) {
    const auto onScreen = [this](const Draw& draw) { m_steps.push_back([this, draw] { OnScreen(draw); }); };
    // Portraits are drawn into a texture, and so are panels that slide away.
    const auto away = [this](const Draw& draw) {
        m_steps.push_back([this, draw] { m_texture->Paint(Vec2(0), draw); });
    };
    const auto stack = std::make_shared<TextureStack>(std::vector{Picture(8, 8, Color{})});
    const auto mask = MaskTexture::Make(6, 6);
    const auto effect = [&](const char* name) {
        const auto material = Material::Make(name);
        for (const char* slot : {"_GradientTexture", "_PatternTexture"}) material->Set(slot, stack);
        for (const char* slot : {"_Blend", "_BlendTex"}) material->Set(slot, mask);
        return material;
    };
    const auto show = [](const std::shared_ptr<Texture>& texture, const MaterialRef& material, Vec2 size = Size) {
        return [=](DrawList& list) { list.Draw(*texture, {Vec2(0), size}, Mat4(1), {.material = material.get()}); };
    };

    const auto picture = Texture::Make(Picture(8, 8, Color{}));
    const auto tall = Texture::Make(Picture(20, TextureStore::PageHeight + 100, Color{}));  // too large for a page
    const Vec2 tallSize(tall->Width(), tall->Height());
    const auto drawn = RenderTexture::Get(6, 6);  // by a camera; it is shown large or small
    const auto coat = effect("Coat"), cutout = effect("Cutout"), shorn = effect("Shear");
    for (const auto& material : {coat, cutout}) {
        onScreen(show(picture, material));
        away(show(picture, material));
    }
    away(show(tall, coat, tallSize));
    for (const char* name : {"Progress", "Portrait", "Rays", "Drag", "Fade"}) onScreen(show(picture, effect(name)));
    onScreen([](DrawList& list) { Painter::RehearseShadow(list, All, {}); });
    onScreen(show(drawn, nullptr, Vec2(1)));
    for (const Vec2 size : {Vec2(6), Vec2(1)}) onScreen(show(drawn, shorn, size));
    m_longOnes = m_steps.size();

    away([](DrawList& list) { list.Fill(All, Mat4(1), {}); });
    away(show(picture, nullptr));
    for (const char* name : {"Progress", "Portrait", "Rays"}) away(show(picture, effect(name)));
    onScreen([sprite = Sprite::Of(picture)](DrawList& list) {
        const std::vector<DrawList::Corner> corners{
            {Vec3(0), Vec2(0)}, {Vec3(8, 0, 0), Vec2(1, 0)}, {Vec3(0, 8, 0), Vec2(0, 1)}};
        list.Draw(*sprite, corners, {});
    });
    away(show(tall, nullptr, tallSize));
    onScreen(show(drawn, nullptr, Vec2(6)));
    away(show(drawn, nullptr, Vec2(6)));
    onScreen(show(RenderTexture::GetLarge(6, 6), nullptr));
    const auto heads = RenderTexture::GetLarge(8, 8);
    onScreen(show(heads, effect("Portrait")));
    away(show(heads, effect("Portrait")));
}

bool Rehearsal::GoOn() {
    constexpr int Pause = 8;  // frames
    const bool isLong = m_next < m_longOnes;
    const bool isTime = m_next == 0 ? device::LastFrame().quads > 1 : isLong || clock::Frame() % Pause == 0;
    if (!HasGl() || m_steps.empty() || !isTime) return false;
    m_steps[m_next++]();
    if (m_next == m_steps.size()) m_steps.clear();
    return isLong;
}

void Rehearsal::OnScreen(const Draw& draw) {
    m_screen.Fit(Size);
    m_copy.Fit(Size);
    const Canvas2D canvas{m_screen.framebuffer, Size, true}, copy{m_copy.framebuffer, Size, true};
    DrawList list;
    for (int round = 0; round < 2; ++round) {  // new pictures find their place after the first one
        Painter::Begin(list, canvas, nullptr);
        draw(list);
        TextureStore::UploadWanted();
    }
    const KeptPicture::Layer layer{&list, Color{0, 0, 0, 0}};
    KeptPicture().Draw({&layer, 1}, canvas);
    Copy(canvas, copy, std::array{Area{0, 0, int(Size.x), int(Size.y)}});
}

}  // namespace engine
