#pragma once

#include <functional>
#include <vector>

#include "engine/scene/component.h"
#include "engine/scene/object.h"

namespace engine {
class Material;
}

namespace tundrel {

/// Covers the whole screen with a colour, or with a picture of torn paper, while scenes change.
class TransitionFader : public engine::Component {
public:
    using Actions = std::vector<std::function<void()>>;

    /// Covers the screen in real time, then runs the actions. Without `destroy` it stays until somebody removes it.
    static engine::Object& FadeIn(engine::Color color, float seconds, Actions actions, bool imageMode, bool destroy);
    /// Uncovers it.
    static engine::Object& FadeOut(engine::Color color, float seconds, Actions actions, bool imageMode, bool destroy);
    /// Covers, runs the first actions, uncovers, runs the others; in game time, half of it each way.
    static engine::Object& FadeToAction(engine::Color color, float seconds, Actions blendActions, Actions postActions,
                                        bool imageMode, bool destroy);
    static bool IsFading() { return m_isFading; }
    static engine::Wait WaitForRealSeconds(float seconds) { return engine::RealSeconds(seconds); }

    float BlendValue() const { return m_blendValue; }

private:
    static TransitionFader& Make(engine::Color color, bool imageMode);
    static engine::Object& OneWay(bool covers, engine::Color color, float seconds, Actions actions, bool imageMode,
                                  bool destroy);
    engine::Routine Fade(bool covers, float seconds, Actions actions, bool destroy);
    engine::Routine FadeBothWays(float seconds, Actions blendActions, Actions postActions, bool destroy);
    void SetBlend(float value);
    void Finish(const Actions& actions, bool destroy);
    void DrawInterface() override;

    static inline bool m_isFading = false;
    engine::Color m_blendColor;
    float m_blendValue = 0;
    std::shared_ptr<engine::Material> m_picture;  // of the image mode
};

}  // namespace tundrel
