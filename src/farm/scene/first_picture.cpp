#include "farm/scene/first_picture.h"

#include "engine/render/material.h"
#include "engine/scene/animator.h"
#include "engine/scene/tween.h"
#include "engine/scene/type.h"

namespace tundrel {

using namespace engine;

static const KnownType<FirstPicture> known("FirstPicture");

void FirstPicture::Created() {
    m_alpaca->Coat = Material::Make("Coat");
    m_alpaca->Coat->Set("_Color0", Color::Hex(0xFFF9EE));
    m_alpaca->Coat->Set("_Color1", Color::Hex(0xDD7F2B));
    m_alpaca->Coat->Set("_Color2", Color::Hex(0xFAE4C3));
}

void FirstPicture::OpenWhen(std::function<bool()> isReady, std::function<void()> opened) {
    Start(Play(std::move(isReady), std::move(opened)));
}

Routine FirstPicture::Play(std::function<bool()> isReady, std::function<void()> opened) {
    float delay = 0;
    for (Object* letter : m_letters->Children()) {
        letter->SetScale(Vec3(0.7f));
        Tween::Scale(*letter, 1, 0.3f).Delay(delay).Ease(Ease::OutBack);
        delay += 0.05f;
    }
    Object& alpaca = m_alpaca->object();
    Tween::MoveY(alpaca, -2.2f, 0.55f).Delay(0.35f).Ease(Ease::OutBack);
    if (const auto animator = alpaca.Get<Animator>()) animator->Play("Alpaka_Idle", -1, 0.3f);  // wide awake
    co_await Seconds(1.9);
    co_await Until(isReady);

    // The hill sinks with all that stands on it, and the sky is that of the farm
    for (Object* sheet : {&*m_letters, &*m_flowers, &*m_hill, &alpaca, &*m_far})
        Tween::MoveY(*sheet, sheet->Position().y - 7, 0.7f).Ease(Ease::InQuad);
    Tween::Of(*m_sky, &SpriteRenderer::Tint, &SpriteRenderer::Tint, Color{1, 1, 1, 0}, 0.7f);
    co_await Seconds(0.7);
    if (opened) opened();
    object().Destroy();
}

}  // namespace tundrel
