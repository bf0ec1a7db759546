#pragma once

#include <memory>
#include <string>
#include <vector>

#include "framework/ui_animation.h"

namespace tundrel {

/// Plays one motion on its element: when told to, when the element is shown or hidden, once or again and again.
/// Switching it on or off with SetEnabled is the same to it as showing or hiding the element.
class UIAnimator : public engine::Component {
public:
    /// A motion that still plays jumps to its end first.
    void Animate();
    /// From now on the element has the motion for itself: some remember where they began.
    void InstantiateAnimationCopy();

    void SetAnimation(std::shared_ptr<UIAnimationBase> animation) { m_animation = std::move(animation); }
    void SetAnimationName(const std::string& name);
    void SetDuration(float seconds) { duration = seconds; }
    float GetDuration() const { return duration; }

    bool playOnShow = false;
    bool playOnHide = false;
    bool isLooping = false;

private:
    void Created() override;
    void Shown() override;
    void Hidden() override;
    void Switched() override;
    void LookUp();
    void Begin();
    void End();

    std::shared_ptr<UIAnimationBase> m_animation;
    engine::Ref<engine::Image> m_image;
    engine::Ref<engine::Rect> m_rect;
    float duration = 0;
    float delay = 0;
    engine::Tween m_sequence;

    BOOST_DESCRIBE_CLASS(UIAnimator, (engine::Component), (playOnShow, playOnHide, isLooping), (),
                         (m_animation, duration, delay))
};

/// Starts several animators together; their own delays stagger them.
class UIAnimationSequence : public engine::Component {
public:
    void initSequence();
    void StartSequence();

private:
    void Started() override;

    std::vector<engine::Ref<UIAnimator>> m_animators;
    bool isInit = false;

    BOOST_DESCRIBE_CLASS(UIAnimationSequence, (engine::Component), (), (), (m_animators))
};

}  // namespace tundrel
