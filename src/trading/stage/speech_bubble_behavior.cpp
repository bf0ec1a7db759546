#include "trading/stage/speech_bubble_behavior.h"

#include "engine/base/clock.h"
#include "engine/scene/type.h"

namespace tundrel {

static const engine::KnownType<SpeechBubbleBehavior> known;

void SpeechBubbleBehavior::initSpeechBubble(engine::Ref<engine::Object> target, int emotion) {
    activeEmoji->SetSprite(m_emojis.at(std::size_t(emotion)));
    StopAll();
    Start(Follow(target));
}

/// Whoever leaves takes his bubble along.
engine::Routine SpeechBubbleBehavior::Follow(engine::Ref<engine::Object> target) {
    for (float time = 0; time < DURATION && target; time += engine::clock::Delta()) {
        object().SetWorldPosition(target->WorldPosition() + m_offset);
        co_await engine::NextFrame();
    }
    object().SetActive(false);
}

}  // namespace tundrel
