#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "engine/scene/tween.h"
#include "engine/ui/image.h"

namespace tundrel {

/// A small motion of an element, described once and played wherever it is named.
class UIAnimationBase {
public:
    virtual ~UIAnimationBase() = default;
    virtual std::shared_ptr<UIAnimationBase> Clone() const = 0;

    /// Builds the motion and starts it. An image moves by its own rectangle.
    virtual engine::Tween Animate(engine::Image& image, float duration, float delay,
                                  std::function<void()> onCompleteEvent);
    virtual engine::Tween Animate(engine::Rect& rect, float duration, float delay,
                                  std::function<void()> onCompleteEvent) = 0;
};

template <class Kind>
struct UIAnimationOf : UIAnimationBase {
    std::shared_ptr<UIAnimationBase> Clone() const override {
        return std::make_shared<Kind>(static_cast<const Kind&>(*this));
    }
    using UIAnimationBase::Animate;
};

struct UIAnimation_ChangeAnchor : UIAnimationOf<UIAnimation_ChangeAnchor> {
    engine::Vec2 targetAnchorPosition{0};
    engine::Tween Animate(engine::Rect&, float, float, std::function<void()>) override;
};

struct UIAnimation_Color : UIAnimationOf<UIAnimation_Color> {
    engine::Color targetColor;
    bool pingPong = false, onlyAlphaFade = false;
    engine::Tween Animate(engine::Image&, float, float, std::function<void()>) override;
    engine::Tween Animate(engine::Rect&, float, float, std::function<void()>) override;  ///< throws: no colour here
};

struct UIAnimation_Rotate : UIAnimationOf<UIAnimation_Rotate> {
    float angle = 0;
    engine::Tween Animate(engine::Rect&, float, float, std::function<void()>) override;
};

struct UIAnimation_Scale : UIAnimationOf<UIAnimation_Scale> {
    float scaleFactor = 1;
    engine::Ease moveEase = engine::Ease::OutQuad;
    bool useAnimationCurve = false;
    engine::Curve animationCurve;
    engine::Tween Animate(engine::Rect&, float, float, std::function<void()>) override;
};

struct UIAnimation_Translate : UIAnimationOf<UIAnimation_Translate> {
    engine::Vec3 targetPosition{0};
    bool isRelativeMovement = false;
    engine::Ease moveEase = engine::Ease::OutQuad;
    engine::Tween Animate(engine::Rect&, float, float, std::function<void()>) override;
};

/// Bobs without end; goes when nobody holds it any more.
struct UI_AnimationHintArrow : UIAnimationOf<UI_AnimationHintArrow> {
    float scaleFactor = 1.5f;
    engine::Vec3 targetPos{0};
    engine::Ease moveEase = engine::Ease::OutQuad;
    engine::Tween m_sequence;

    UI_AnimationHintArrow() = default;
    UI_AnimationHintArrow(const UI_AnimationHintArrow& other);
    ~UI_AnimationHintArrow() override { m_sequence.Kill(); }
    engine::Tween Animate(engine::Rect&, float, float, std::function<void()>) override;
};

/// Wiggles now and then, so that the player looks.
struct UI_AnimationIndicatorIdle : UIAnimationOf<UI_AnimationIndicatorIdle> {
    float angle = -30, scaleFactor = 1.5f, waitTimeBeforeAnimation = 5;
    engine::Ease moveEase = engine::Ease::OutQuad;
    engine::Tween Animate(engine::Rect&, float, float, std::function<void()>) override;
};

/// Slides in from an offset to where the element was laid out.
struct UI_Animation_TranslateToOrigin : UIAnimationOf<UI_Animation_TranslateToOrigin> {
    engine::Vec3 OffsetPosition{0}, OriginPos{0};
    bool init = false;  // on its way: the origin is known
    engine::Curve curve;
    void setAnimationOffsetPosition(engine::Vec3 offset) { OffsetPosition = offset; }
    engine::Tween Animate(engine::Rect&, float, float, std::function<void()>) override;
};

/// The motions that layouts name, each one shared until somebody takes an own copy.
struct UIAnimations {
    static void Add(const std::string& name, std::shared_ptr<UIAnimationBase> animation);
    static std::shared_ptr<UIAnimationBase> Find(const std::string& name);  ///< none for an unknown one
};

/// Plays a motion on its element: on demand, or when the element is shown or hidden.
class UIAnimator : public engine::Component {
public:
    void Animate();
    void InstantiateAnimationCopy();  ///< from now on its motion is its own
    void SetAnimation(std::shared_ptr<UIAnimationBase> animation) { m_animation = std::move(animation); }
    const std::shared_ptr<UIAnimationBase>& GetAnimation();
    void SetDuration(float seconds) { m_duration = seconds; }
    float GetDuration() const { return m_duration; }

private:
    void Shown() override;
    void Hidden() override;
    void EndSequence();

    std::string m_motion;  // its name among UIAnimations
    std::shared_ptr<UIAnimationBase> m_animation;
    float m_duration = 0.3f, m_delay = 0;
    bool m_playOnShow = false, m_playOnHide = false, m_isLooping = false;
    engine::Tween m_sequence;

    BOOST_DESCRIBE_CLASS(UIAnimator, (), (), (),
                         (m_motion, m_animation, m_duration, m_delay, m_playOnShow, m_playOnHide, m_isLooping))
};

/// Starts several animators in one frame; their own delays set them apart.
class UIAnimationSequence : public engine::Component {
public:
    void initSequence();
    void StartSequence();

private:
    void Started() override;

    std::vector<engine::Ref<UIAnimator>> m_animators;
    bool m_isInit = false;

    BOOST_DESCRIBE_CLASS(UIAnimationSequence, (), (), (), (m_animators))
};

}  // namespace tundrel
