#include "engine/ui/button.h"

#include <utility>

#include "engine/audio/channel.h"
#include "engine/base/clock.h"
#include "engine/scene/feel.h"
#include "engine/scene/type.h"
#include "engine/ui/text.h"

namespace engine {

static const KnownType<Button> known;
static const KnownType<TouchSounds> knownSounds;
static std::vector<Ref<TouchSounds>> s_ears;  // the last one hears

using Kind = PointerEvent::Kind;

Ref<Image> Control::TargetImage() const { return m_target ? m_target : object().Get<Image>(); }

void Control::SetInteractable(bool on) {
    if (on == m_interactable) return;
    m_interactable = on;
    if (!on) m_pressed = false;
    if (!on && ui::Focus() == this) ui::SetFocus(nullptr);  // nobody writes in it any more
    ShowState();
}

void Control::SetNotYet(bool on) {
    if (on == m_notYet) return;
    m_notYet = on;
    ShowState();
}

void Control::Sound() const {
    if (!m_sound.empty()) TouchSounds::Play(m_notYet ? "nope" : m_sound);
}

bool Control::Takes(Kind kind) const {
    return kind == Kind::Down || kind == Kind::Up || kind == Kind::Enter || kind == Kind::Exit;
}

void Control::OnPointer(const PointerEvent& event) {
    const bool wasPressed = m_pressed;
    if (event.kind == Kind::Down) m_pressed = m_interactable;
    if (event.kind == Kind::Up || event.kind == Kind::Exit) m_pressed = false;
    if (m_pressed != wasPressed) ShowState();
}

void Control::Shown() { ShowState(); }

void Control::Hidden() {
    m_pressed = false;
    ShowState();
}

void Control::ShowState() {
    const auto image = TargetImage();
    const std::string& sprite = LooksOff() ? m_disabledSprite : m_pressed ? m_pressedSprite : std::string();
    if (image) {
        image->m_stateSprite = sprite.empty() ? nullptr : sprites::Find(sprite);
        image->m_sunk = m_sink;
        const bool tinted = !image->m_stateSprite;
        image->m_light = tinted && m_pressed ? 0.82f : 1;
        image->m_opacity = tinted && LooksOff() ? 0.5f : 1;
    }
    if (!m_face) return;
    const float sunk = m_pressed || LooksOff() ? m_sink : 0;
    if (sunk != m_sunk) m_face->SetPosition(m_face->Position() + Vec2(0, m_sunk - sunk));
    m_sunk = sunk;
    for (const auto& graphic : m_face->object().GetAllInChildren<Graphic>(true)) {
        const bool isText = dynamic_cast<Text*>(graphic.Get());
        graphic->m_opacity = !LooksOff() || isText ? 1 : 0.6f;
        ShowColor(*graphic, LooksOff() && isText && m_disabledColor.a > 0 ? &m_disabledColor : nullptr);
    }
}

void Control::ShowColor(Graphic& graphic, const Color* color) {
    graphic.m_stateColor = color ? std::optional(*color) : std::nullopt;
}

bool Button::Takes(Kind kind) const { return kind == Kind::Click || Control::Takes(kind); }

void Button::OnPointer(const PointerEvent& event) {
    if (event.kind == Kind::Click) return Click();
    Control::OnPointer(event);
    Give(IsPressed());
}

/// Paper gives under the finger: by so much on each side, however large it is.
void Button::Give(bool on) {
    constexpr float Margin = 3.5f, Widest = 420;
    const auto rect = object().Get<Rect>();
    if (on == m_gives || !rect || rect->Width() > Widest || rect->Width() < 2 * Margin) return;
    if (on && !m_motion.IsPlaying()) {
        feel::Rest(object());
        if (Tween::IsAnyOn(object())) return;  // it is still growing, or turns: that is no size to come back to
        m_size = object().Scale();
    }
    m_gives = on;
    m_motion.Kill();
    const float share = 2 * Margin / rect->Width();
    m_motion = on ? feel::Press(object(), m_size, share) : feel::Release(object(), m_size, share);
    m_motion.RealTime();
}

void Button::Hidden() {
    if (m_gives || m_motion.IsPlaying()) {
        m_motion.Kill();
        object().SetScale(m_size);
    }
    m_gives = false;
    Control::Hidden();
}

void Button::Click() {
    if (!m_interactable) return;
    Sound();
    if (!m_click.empty() && !CallOperation(object(), m_click))
        log::Error(object().Name() + " calls " + m_click + ", which nothing around it knows");
    OnClick.Raise();
}

void TouchSounds::Shown() { s_ears.push_back(this); }
void TouchSounds::Hidden() { std::erase(s_ears, this); }

void TouchSounds::Play(const std::string& sound) {
    if (!s_ears.empty() && s_ears.back()) s_ears.back()->Answer(sound);
}

void TouchSounds::Answer(const std::string& sound) {
    const auto channel = object().Get<AudioChannel>();
    const bool isAnswered = std::exchange(m_answeredIn, clock::Frame()) == clock::Frame();
    if (!channel || (isAnswered && m_answer != "tap")) return;
    if (isAnswered) channel->TakeBack();
    m_answer = sound;
    channel->PlayOnce(FindTake(sound));
}

}  // namespace engine
