#pragma once

#include <string>
#include <vector>

#include "engine/render/sprite_renderer.h"
#include "engine/scene/object.h"
#include "engine/scene/routine.h"

namespace tundrel {

/// What a guest feels, over his head. One comes from the pool "SpeechBubble".
class SpeechBubbleBehavior : public engine::Component {
public:
    static constexpr float DURATION = 3;  ///< seconds

    void initSpeechBubble(engine::Ref<engine::Object> target, int emotion);

private:
    engine::Routine Follow(engine::Ref<engine::Object> target);

    engine::Ref<engine::SpriteRenderer> activeEmoji;
    std::vector<std::string> m_emojis;  // the picture of each emotion
    engine::Vec3 m_offset{0, 2, 0};

    BOOST_DESCRIBE_CLASS(SpeechBubbleBehavior, (engine::Component), (), (), (activeEmoji, m_emojis, m_offset))
};

}  // namespace tundrel
