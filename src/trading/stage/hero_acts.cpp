#include "trading/stage/hero_acts.h"

#include "engine/render/sprite_renderer.h"
#include "engine/scene/animator.h"
#include "engine/scene/tween.h"
#include "engine/scene/type.h"
#include "items/kinds/alpaca.h"
#include "scenes/audio_manager.h"
#include "scenes/play_sound.h"
#include "trading/trading.h"

namespace tundrel {

using namespace engine;

static const KnownType<HeroActs> known("HeroActs");

namespace {

constexpr Vec3 Above{0, 1.5f, 0};

void Sound(SoundType sound) {
    constexpr float PitchOfSpeed = 0.71428573f;
    if (!AudioManager::Instance) return;
    AudioManager::Instance->PlaySFXLongplay(sound);
    AudioManager::Instance->SetLongPlayPitch(Trading::Instance->TimeScale() * PitchOfSpeed);
}

void Silence() {
    if (AudioManager::Instance) AudioManager::Instance->StopSFXLongplay();
}

/// They wait with the match.
Wait Acted(double seconds) {
    const auto match = Trading::Instance;
    return Until([match, end = match->CharmClock.Now() + seconds] { return match && match->CharmClock.Now() >= end; });
}

}  // namespace

void HeroActs::Started() {
    Trading::Instance->ShowHero = [this](const TradingElementContainer& hero, int ability) { Act(hero, ability); };
}

void HeroActs::Act(const TradingElementContainer& hero, int ability) {
    Trading::Instance->ActingHero = &hero;
    if (ability == int(HeroAbility::Robot)) Start(Robot(hero));
    if (ability == int(HeroAbility::Angel)) Start(Angel(hero));
    if (ability == int(HeroAbility::Devil)) Start(Devil(hero));
    if (ability == int(HeroAbility::Vampire)) Start(Vampire(hero));
}

/// Lightning folds out of it, again and again.
Routine HeroActs::Robot(const TradingElementContainer& hero) {
    Sound(SoundType::HeroRobotAbility);
    co_await Acted(4);
    Trading::Instance->Appear("FX_Ability_Robot", hero.GetEntityWorldPos() + Above, 4);
    co_await Acted(6);
    Trading::Instance->ActingHero = nullptr;
    Silence();
}

/// What it does is seen where a guest meets the angel.
Routine HeroActs::Angel(const TradingElementContainer&) {
    Sound(SoundType::HeroAngelAbility);
    co_await Acted(8);
    Trading::Instance->ActingHero = nullptr;
    Silence();
}

/// A gate stands up from the boards for the guest who goes to the rival.
Routine HeroActs::Devil(const TradingElementContainer&) {
    Sound(SoundType::HeroDevilAbility);
    co_await Acted(0.5f);
    const auto gate = Trading::Instance->Appear("FX_Ability_Devil",
                                                Trading::Instance->places.sides[1].HalfWayPosition_2.position, -1);
    co_await Acted(2);
    Trading::Instance->ActingHero = nullptr;
    co_await Acted(2.2f);
    if (gate) gate->Get<Animator>()->SetTrigger("Out");
    co_await Acted(2);
    if (gate) gate->SetActive(false);
    Silence();
}

/// Four bats fly over to the other booth, darken it and come home.
Routine HeroActs::Vampire(const TradingElementContainer& hero) {
    const auto sound = AudioManager::Instance;
    PlaySound(SoundType::HeroVampireAbility);
    co_await Acted(1.1f);
    if (sound) sound->PlaySFXLoop(SoundType::HeroVampireBats);
    const Vec3 home = hero.GetEntityWorldPos() + Above;
    const Vec3 there = Trading::Instance->places.sides[hero.PlayerIdx() == 0 ? 1 : 0].Booth.position;
    const auto effect = Trading::Instance->Appear("FX_Ability_Vampire", home, 20);
    const Ref<Object> bats = effect ? effect->Find("Bats") : Ref<Object>();
    if (bats) {
        bats->SetPosition({0, 0, 0});
        Tween::MoveWorld(*bats, there + Above, 1);
    }
    co_await Acted(1);
    m_shade->SetPosition({there.x, there.y + Above.y, there.z - 1});
    m_shade->SetActive(true);
    const auto shadow = m_shade->Get<SpriteRenderer>();
    shadow->Tint.a = 0;
    const auto fade = [&](float to, float seconds) {
        Tween::Of(
            *shadow, [](SpriteRenderer& shade) { return shade.Tint.a; },
            [](SpriteRenderer& shade, float alpha) { shade.Tint.a = alpha; }, to, seconds);
    };
    fade(0.65f, 0.5f);
    co_await Acted(10);
    fade(0, 1);
    co_await Acted(1);
    m_shade->SetActive(false);
    if (bats) Tween::MoveWorld(*bats, home, 1);
    co_await Acted(1.5f);
    if (effect)
        for (const char* puff : {"PuffLilac", "PuffPlum"}) effect->Find(puff)->SetActive(true);
    Trading::Instance->ActingHero = nullptr;
    if (sound) sound->StopSFXLoop();
}

}  // namespace tundrel
