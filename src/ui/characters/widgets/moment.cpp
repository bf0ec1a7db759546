#include "ui/characters/widgets/moment.h"

#include "engine/base/clock.h"
#include "engine/input/pointer.h"
#include "engine/scene/type.h"
#include "scenes/audio_manager.h"
#include "ui/framework/panel_navigator.h"

namespace tundrel {

using namespace engine;

static const KnownType<Curtain> knownCurtain("Curtain");

// --- How things behave

Tween Moment::Land(Object& thing) {
    constexpr float Above = 620, Fall = 0.32f;
    const float rest = thing.Position().y;
    thing.SetPosition(thing.Position() + Vec3(0, Above, 0));
    return Tween::Sequence()
        .Append(Tween::MoveY(thing, rest, Fall).Ease(Ease::InQuad))
        .Append(Tween::Scale(thing, {1.16f, 0.8f, 1}, 0.08f))
        .Append(Tween::Scale(thing, 1, 0.3f).Ease(Ease::OutBack));
}

Tween Moment::Hop(Object& thing, float strength) {
    const float height = 10 + 60 * strength, tilt = 2 + 6 * strength, squash = 0.04f + 0.08f * strength;
    const float rest = thing.Position().y;
    return Tween::Sequence()
        .Append(Tween::Scale(thing, {1 + squash, 1 - squash, 1}, 0.09f))
        .Append(Tween::Scale(thing, {1 - squash / 2, 1 + squash, 1}, 0.12f))
        .Join(Tween::MoveY(thing, rest + height, 0.14f))
        .Join(Tween::Turn(thing, tilt, 0.14f))
        .Append(Tween::MoveY(thing, rest, 0.12f).Ease(Ease::InQuad))
        .Join(Tween::Turn(thing, -tilt / 2, 0.12f))
        .Append(Tween::Scale(thing, {1 + squash, 1 - squash, 1}, 0.06f))
        .Append(Tween::Scale(thing, 1, 0.14f).Ease(Ease::OutBack))
        .Join(Tween::Turn(thing, 0, 0.1f));
}

Tween Moment::PopUp(Object& thing, float delay) {
    thing.SetActive(true);
    thing.SetScale(Vec3(0.01f));
    return Tween::Scale(thing, 1, 0.35f).Ease(Ease::OutBack).Delay(delay);
}

Tween Moment::Stamp(Object& thing, float delay) {
    thing.SetActive(true);
    thing.SetScale(Vec3(0.01f));
    return Tween::Sequence()
        .Interval(delay)
        .Append(Tween::Call([thing = Ref<Object>(&thing)] {
            if (thing) thing->SetScale(Vec3(2.2f));
        }))
        .Append(Tween::Scale(thing, 0.92f, 0.14f).Ease(Ease::InQuad))
        .Append(Tween::Scale(thing, 1, 0.12f));
}

Tween Moment::Bounce(Object& thing) {
    return Tween::Sequence()
        .Append(Tween::Scale(thing, 1.25f, 0.08f))
        .Append(Tween::Scale(thing, 1, 0.2f).Ease(Ease::OutBack));
}

// --- Its time

static void SetMusic(float volume) {
    if (AudioManager::Instance) AudioManager::Instance->SetMusicVolume(volume);
}

void Moment::Shown() {
    m_isHurried = false;
    SetMusic(0.2f);
}

void Moment::Hidden() { SetMusic(1); }

void Moment::Frame() {
    if (input::GetPointer().isDown) Hurry();
}

static Routine TapAllTheTime(Moment& moment) {
    constexpr double Long = 1;
    for (const double end = clock::Now() + Long; clock::Now() < end; co_await NextFrame()) moment.Hurry();
}

void Moment::ShowItsEnd(const std::string& layout) {
    auto& moment = dynamic_cast<Moment&>(PanelNavigator::Instance->Find(layout));
    moment.Start(TapAllTheTime(moment));
}

Routine Moment::Wait(float seconds) {
    for (float passed = 0; passed < seconds && !m_isHurried; passed += clock::Delta()) co_await NextFrame();
}

// --- The curtain

void Curtain::Shown() {
    for (const auto& half : {m_left, m_right}) half->SetScale(Vec3(1));
}

void Curtain::Open(float gathered) {
    for (const auto& half : {m_left, m_right})
        Tween::ScaleX(*half, gathered, OpenSeconds).Ease(Ease::InOutQuad).RealTime();
}

void Curtain::Close() {
    for (const auto& half : {m_left, m_right}) {
        half->SetScale({0.01f, 1, 1});
        Tween::ScaleX(*half, 1, CloseSeconds).Ease(Ease::InOutSine).RealTime();
    }
}

}  // namespace tundrel
