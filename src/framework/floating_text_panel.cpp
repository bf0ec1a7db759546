#include "framework/floating_text_panel.h"

#include "core/event_bus.h"
#include "engine/base/clock.h"
#include "engine/scene/type.h"
#include "engine/ui/button.h"
#include "engine/ui/rect.h"

namespace tundrel {

using namespace engine;

static const KnownType<FloatingTextBehavior> knownLine;
static const KnownType<FloatingTextPanel> knownPanel;

void FloatingTextBehavior::SpawnText(const std::string& text) {
    StopAll();
    m_text->SetText(text);
    object().Get<Rect>()->SetPosition({0, 0});
    SetAlpha(1);
    object().SetActive(true);
    Start(RiseAndFade());
}

Routine FloatingTextBehavior::RiseAndFade() {
    const auto rect = object().Get<Rect>();
    for (float time = 0; time < DURATION; time += clock::Delta()) {
        rect->SetPosition({0, FLOAT_SPEED * time});
        co_await NextFrame();
    }
    for (float time = 0; time < ALPHAFADE_DURATION; time += clock::Delta()) {
        SetAlpha(1 - time / ALPHAFADE_DURATION);
        co_await NextFrame();
    }
    object().SetActive(false);
}

void FloatingTextBehavior::SetAlpha(float alpha) {
    for (const auto& graphic : object().GetAllInChildren<Graphic>(true)) graphic->SetAlpha(alpha);
}

void FloatingTextPanel::Created() {
    for (int i = 0; i < POOL_SIZE; ++i)
        m_floatingTextBehaviorPool.push_back(m_line->Copy(m_line->Parent()).Get<FloatingTextBehavior>());
    Bus::StartListeningGeneric(EventName::SpawnFloatingText, this, &FloatingTextPanel::Answer);
    Bus::StartListening(EventName::OfferUI_TriggerSkinUnlockAnim, this, &FloatingTextPanel::PlaySkinUnlock);
    for (const auto talk : {EventName::PopupMessage, EventName::OpenValidationPopupPanel, EventName::OpenDialogUI})
        Bus::StartListeningGeneric(talk, this, &FloatingTextPanel::Hush);
}

void FloatingTextPanel::Hidden() { m_SkinUnlockAnim->SetActive(false); }

void FloatingTextPanel::Answer(const EventArgs& args) {
    if (args.size() == 0) return;
    if (!args[0].valueBool) TouchSounds::Play("nope");
    SpawnText(args[0].valueString);
}

void FloatingTextPanel::SpawnText(const std::string& text) {
    if (clock::Now() - m_lastSpawnTimeStamp < COOLDOWN) return;
    m_lastSpawnTimeStamp = clock::Now();
    const auto line = m_floatingTextBehaviorPool.front();
    m_floatingTextBehaviorPool.pop_front();
    m_floatingTextBehaviorPool.push_back(line);
    line->SpawnText(text);
}

void FloatingTextPanel::Hush(const EventArgs&) {
    for (const auto& line : m_floatingTextBehaviorPool) line->object().SetActive(false);
}

void FloatingTextPanel::PlaySkinUnlock() {
    StopAll();
    Start(ShowSkinUnlock());
}

Routine FloatingTextPanel::ShowSkinUnlock() {
    m_SkinUnlockAnim->SetActive(true);
    co_await Seconds(SkinUnlockDuration);
    m_SkinUnlockAnim->SetActive(false);
}

}  // namespace tundrel
