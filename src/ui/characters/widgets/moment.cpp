#include "ui/characters/widgets/moment.h"

#include "engine/base/clock.h"
#include "engine/input/pointer.h"
#include "engine/scene/type.h"
#include "framework/panel_navigator.h"
#include "scenes/audio_manager.h"

namespace tundrel {

using namespace engine;

// --- How things behave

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

Tween Moment::Flash(Image& light) {
    light.SetAlpha(0.65f);
    return Tween::Fade(light, 0, 0.35f);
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

engine::Wait Moment::UntilOnTop() const {
    return Until([this] {
        const auto& panels = *PanelNavigator::Instance;
        return panels.currentActivePanel.Get() == this && !panels.IsOnTransmissionCooldown();
    });
}

}  // namespace tundrel
