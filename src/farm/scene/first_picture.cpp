/*
 * Plays the title picture and hands over to the farm. OpenWhen starts one routine that pops the
 * letters up, waits for the condition, lets the scenery fall while the sky fades, then calls back
 * and destroys its own object. A tap at any moment of the waiting is remembered and skips the
 * fall, but never the wait for the condition.
 */
#include "farm/scene/first_picture.h"

#include "engine/base/clock.h"
#include "engine/input/pointer.h"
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

/// It lasts as long as the farm needs; a tap skips the rest.
Routine FirstPicture::Play(std::function<bool()> isReady, std::function<void()> opened) {
    float delay = 0;
    for (Object* letter : m_letters->Children()) {
        letter->SetScale(Vec3(0.7f));
        Tween::Scale(*letter, 1, 0.3f).Delay(delay).Ease(Ease::OutBack);
        delay += 0.02f;
    }
    Object& alpaca = m_alpaca->object();
    Tween::MoveY(alpaca, -2.2f, 0.3f).Ease(Ease::OutBack);
    if (const auto animator = alpaca.Get<Animator>()) animator->Play("Alpaka_Idle", -1, 0.3f);  // wide awake
    bool isSkipped = false;
    const auto wasTapped = [&isSkipped] { return isSkipped |= input::GetPointer().isUp; };
    // The comma runs wasTapped for its effect alone; isReady decides when the wait ends.
    co_await Until([&] { return wasTapped(), isReady(); });

    if (!isSkipped) {
        // The hill sinks with all that stands on it, and the sky is that of the farm
        constexpr float Fall = 0.6f;
        // The alpaca's rise may still be running and would pull against the fall.
        Tween::KillAll(alpaca);
        for (Object* sheet : {&*m_letters, &*m_flowers, &*m_hill, &alpaca, &*m_far})
            Tween::MoveY(*sheet, sheet->Position().y - 7, Fall).Ease(Ease::InQuad);
        Tween::Of(*m_sky, &SpriteRenderer::Tint, &SpriteRenderer::Tint, Color{1, 1, 1, 0}, Fall);
        // As long as the tweens take, so the callback comes when they have landed.
        const double landed = clock::Now() + Fall;
        co_await Until([&] { return wasTapped() || clock::Now() >= landed; });
    }
    if (opened) opened();
    object().Destroy();
}

}  // namespace tundrel
