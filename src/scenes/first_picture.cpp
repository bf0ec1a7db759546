#include "scenes/first_picture.h"

#include <cmath>

#include "engine/base/clock.h"
#include "engine/input/pointer.h"
#include "engine/scene/tween.h"
#include "engine/scene/type.h"
#include "engine/ui/rect.h"

namespace tundrel {

using namespace engine;

static const KnownType<FirstPicture> known;

namespace {

constexpr const char* Asleep = "-asleep";
constexpr float Lifted = 34;  // an awake head above one that sleeps

/// When somebody wakes up and nods off again, in seconds since the picture has come.
constexpr float WakesAt(std::size_t sleeper) { return 0.3f + 0.7f * float(sleeper); }
constexpr float Stays = 11, Naps = 4;

bool ShallBeAwake(std::size_t sleeper, float age) {
    if (sleeper == 0) return true;
    const float since = age - WakesAt(sleeper);
    return since >= 0 && std::fmod(since, Stays + Naps) < Stays;
}

bool Blinks(std::size_t sleeper, float age) {
    return std::fmod(age + 1 + 1.7f * float(sleeper), 3.1f + 0.4f * float(sleeper)) < 0.13f;
}

void MoveTo(Object& element, Vec2 place) { element.Get<Rect>()->SetPosition(place); }

}  // namespace

void FirstPicture::Created() {
    SceneCover::Created();
    m_cover.emplace();
    m_isAwake.assign(m_herd.size(), false);
    m_isAwake[0] = true;
    for (const auto& cloud : m_clouds) m_cloudPlaces.push_back(cloud->Get<Rect>()->Position().x);
}

void FirstPicture::Frame() {
    m_age += clock::UnscaledDelta();
    for (std::size_t i = 0; i < m_herd.size(); ++i) {
        const bool mustBeAwake = i < m_called || ShallBeAwake(i, m_age);
        if (mustBeAwake != m_isAwake[i]) m_isAwake[i] ? NodOff(i) : WakeUp(i);
        m_herd[i]->object().Find("Eyes")->SetActive(m_isAwake[i] && Blinks(i, m_age));
        const float looksAbout = m_isAwake[i] ? 1.6f * std::sin(m_age * 1.2f + float(i) * 2) : 0;
        m_herd[i]->object().SetRotation(glm::angleAxis(glm::radians(looksAbout), Vec3(0, 0, 1)));
    }
    for (std::size_t i = 0; i < m_clouds.size(); ++i) {
        const auto place = m_clouds[i]->Get<Rect>()->Position();
        MoveTo(*m_clouds[i], {m_cloudPlaces[i] + m_age * (10 - 2 * float(i % 2)), place.y});
    }
    m_balloon->SetRotation(glm::angleAxis(0.05f * std::sin(m_age), Vec3(0, 0, 1)));

    // Hen and chicks are on their way, and run when the scarf needs their place
    const bool mustRun = m_bar->IsActiveSelf();
    const auto march = m_march->Get<Rect>();
    MoveTo(*m_march, march->Position() - Vec2((mustRun ? 620 : 60) * clock::UnscaledDelta(), 0));
    float step = 0;
    for (Object* walker : m_march->Children()) {
        const auto place = walker->Get<Rect>()->Position();
        MoveTo(*walker, {place.x, std::abs(std::sin(m_age * (mustRun ? 16 : 8) + step)) * 8});
        step += 1.1f;
    }
}

void FirstPicture::WakeUp(std::size_t sleeper) {
    m_isAwake[sleeper] = true;
    Image& head = *m_herd[sleeper];
    const std::string& name = head.SpriteName();
    if (name.ends_with(Asleep)) head.SetSprite(name.substr(0, name.size() - std::string_view(Asleep).size()));
    Rect& rect = head.GetRect();
    Tween::Move(rect, {rect.Position().x, 0}, 0.3f).Ease(Ease::OutBack).RealTime();
    Rect& letter = *m_letters[sleeper]->Get<Rect>();
    Tween::KillAll(letter);
    const Vec2 place{letter.Position().x, 0};
    Tween::Sequence()
        .Append(Tween::Move(letter, place + Vec2(0, 18), 0.12f))
        .Append(Tween::Move(letter, place, 0.18f).Ease(Ease::OutBack))
        .RealTime();
}

void FirstPicture::NodOff(std::size_t sleeper) {
    m_isAwake[sleeper] = false;
    Image& head = *m_herd[sleeper];
    head.SetSprite(head.SpriteName() + Asleep);
    Tween::Move(head.GetRect(), {head.GetRect().Position().x, -Lifted}, 0.8f).Ease(Ease::InOutSine).RealTime();
}

void FirstPicture::Sink(float seconds) {
    for (const auto& sheet : {m_land, m_bar}) {
        Rect& rect = *sheet->Get<Rect>();
        Tween::Move(rect, rect.Position() - Vec2(0, 1000), seconds).Ease(Ease::InQuad).RealTime();
    }
    Rect& air = *m_air->Get<Rect>();
    Tween::Move(air, air.Position() + Vec2(0, 420), seconds).Ease(Ease::InQuad).RealTime();
    Tween::Fade(*m_sky, 0, seconds).Ease(Ease::InQuad).RealTime();
}

Routine FirstPicture::Leave() {
    while (!device::IsReadyToUncover()) co_await NextFrame();
    m_cover.reset();
    Instance = nullptr;
    m_sky->TakesPresses = false;  // where the land has gone the game answers already
    constexpr float LookUp = 0.1f, Fall = 0.5f;
    const double start = clock::UnscaledNow();
    bool isSinking = false;
    while (clock::UnscaledNow() < start + LookUp + Fall && !input::GetPointer().isUp) {
        ++m_called;  // one after the other: each brings a new picture
        if (!isSinking && clock::UnscaledNow() >= start + LookUp) {
            isSinking = true;
            Sink(Fall);
        }
        co_await NextFrame();
    }
}

Routine FirstPicture::LeaveInTheDark() {
    constexpr float Each = 0.5f;
    m_night->object().SetActive(true);
    Tween::Fade(*m_night, 1, Each).RealTime();
    co_await RealSeconds(Each);
    while (!device::IsReadyToUncover()) co_await NextFrame();
    m_cover.reset();
    for (const auto& part : {m_air, m_land, m_bar}) part->SetActive(false);
    m_sky->object().SetActive(false);
    Instance = nullptr;
    Tween::Fade(*m_night, 0, Each).RealTime();
    co_await RealSeconds(Each);
}

}  // namespace tundrel
