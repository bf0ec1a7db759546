#pragma once

#include <boost/describe.hpp>
#include <functional>
#include <memory>
#include <string>

#include "engine/scene/tween.h"
#include "engine/ui/image.h"

/// Small motions of panels and icons, written down with their numbers in assets/motions/motions.xml.
namespace tundrel {

class UIAnimationBase : public std::enable_shared_from_this<UIAnimationBase> {
public:
    virtual ~UIAnimationBase() = default;

    /// Builds the motion of an element; it plays at once. The call runs when all of it is through.
    virtual engine::Tween Animate(engine::Image& image, float duration, float delay,
                                  std::function<void()> onCompleteEvent);
    virtual engine::Tween Animate(engine::Rect& rect, float duration, float delay,
                                  std::function<void()> onCompleteEvent) = 0;
    virtual std::shared_ptr<UIAnimationBase> Copy() const = 0;

    std::string name;
};

/// Slides to another place.
class UIAnimation_ChangeAnchor : public UIAnimationBase {
public:
    using UIAnimationBase::Animate;
    engine::Tween Animate(engine::Rect& rect, float duration, float delay,
                          std::function<void()> onCompleteEvent) override;
    std::shared_ptr<UIAnimationBase> Copy() const override { return std::make_shared<UIAnimation_ChangeAnchor>(*this); }

    engine::Vec2 targetAnchorPosition{0};
    BOOST_DESCRIBE_CLASS(UIAnimation_ChangeAnchor, (), (targetAnchorPosition), (), ())
};

class UIAnimation_Color : public UIAnimationBase {
public:
    engine::Tween Animate(engine::Image& image, float duration, float delay,
                          std::function<void()> onCompleteEvent) override;
    /// Throws: only a picture has a colour.
    engine::Tween Animate(engine::Rect& rect, float duration, float delay,
                          std::function<void()> onCompleteEvent) override;
    std::shared_ptr<UIAnimationBase> Copy() const override { return std::make_shared<UIAnimation_Color>(*this); }

    engine::Color targetColor;
    bool pingPong = false;
    bool onlyAlphaFade = false;
    BOOST_DESCRIBE_CLASS(UIAnimation_Color, (), (targetColor, pingPong, onlyAlphaFade), (), ())
};

/// Swings to one side, back, to the other and back.
class UIAnimation_Rotate : public UIAnimationBase {
public:
    using UIAnimationBase::Animate;
    engine::Tween Animate(engine::Rect& rect, float duration, float delay,
                          std::function<void()> onCompleteEvent) override;
    std::shared_ptr<UIAnimationBase> Copy() const override { return std::make_shared<UIAnimation_Rotate>(*this); }

    float angle = 0;
    BOOST_DESCRIBE_CLASS(UIAnimation_Rotate, (), (angle), (), ())
};

/// Grows and goes back.
class UIAnimation_Scale : public UIAnimationBase {
public:
    using UIAnimationBase::Animate;
    engine::Tween Animate(engine::Rect& rect, float duration, float delay,
                          std::function<void()> onCompleteEvent) override;
    std::shared_ptr<UIAnimationBase> Copy() const override { return std::make_shared<UIAnimation_Scale>(*this); }

    float scaleFactor = 1;
    engine::Ease moveEase = engine::Ease::OutQuad;
    bool useAnimationCurve = false;
    engine::Curve animationCurve;
    BOOST_DESCRIBE_CLASS(UIAnimation_Scale, (), (scaleFactor, moveEase, useAnimationCurve, animationCurve), (), ())
};

/// Slides in real time, also while the game stands still.
class UIAnimation_Translate : public UIAnimationBase {
public:
    using UIAnimationBase::Animate;
    engine::Tween Animate(engine::Rect& rect, float duration, float delay,
                          std::function<void()> onCompleteEvent) override;
    std::shared_ptr<UIAnimationBase> Copy() const override { return std::make_shared<UIAnimation_Translate>(*this); }

    engine::Vec3 targetPosition{0};
    bool isRelativeMovement = false;
    engine::Ease moveEase = engine::Ease::OutQuad;
    BOOST_DESCRIBE_CLASS(UIAnimation_Translate, (), (targetPosition, isRelativeMovement, moveEase), (), ())
};

/// Bobs forth and back without end.
class UI_AnimationHintArrow : public UIAnimationBase {
public:
    ~UI_AnimationHintArrow() override { m_sequence.Kill(); }
    using UIAnimationBase::Animate;
    engine::Tween Animate(engine::Rect& rect, float duration, float delay,
                          std::function<void()> onCompleteEvent) override;
    std::shared_ptr<UIAnimationBase> Copy() const override;

    float scaleFactor = 1.5f;
    engine::Vec3 targetPos{0};
    engine::Ease moveEase = engine::Ease::OutQuad;
    engine::Tween m_sequence;
    BOOST_DESCRIBE_CLASS(UI_AnimationHintArrow, (), (scaleFactor, targetPos, moveEase), (), ())
};

/// Waits a while, then wiggles to be noticed.
class UI_AnimationIndicatorIdle : public UIAnimationBase {
public:
    using UIAnimationBase::Animate;
    engine::Tween Animate(engine::Rect& rect, float duration, float delay,
                          std::function<void()> onCompleteEvent) override;
    std::shared_ptr<UIAnimationBase> Copy() const override {
        return std::make_shared<UI_AnimationIndicatorIdle>(*this);
    }

    float angle = -30;
    float scaleFactor = 1.5f;
    engine::Ease moveEase = engine::Ease::OutQuad;
    float waitTimeBeforeAnimation = 5;
    BOOST_DESCRIBE_CLASS(UI_AnimationIndicatorIdle, (), (angle, scaleFactor, moveEase, waitTimeBeforeAnimation), (), ())
};

/// Slides back to where the element belongs. Interrupted, it still knows where that is.
class UI_Animation_TranslateToOrigin : public UIAnimationBase {
public:
    using UIAnimationBase::Animate;
    engine::Tween Animate(engine::Rect& rect, float duration, float delay,
                          std::function<void()> onCompleteEvent) override;
    std::shared_ptr<UIAnimationBase> Copy() const override;
    void setAnimationOffsetPosition(engine::Vec3 offset) { OffsetPosition = offset; }

    engine::Vec3 OffsetPosition{0};
    engine::Vec3 OriginPos{0};
    bool init = false;
    engine::Curve curve;
    BOOST_DESCRIBE_CLASS(UI_Animation_TranslateToOrigin, (), (OffsetPosition, curve), (), ())
};

/// The motion of this name, shared by all who ask for it; none when there is no such motion.
std::shared_ptr<UIAnimationBase> FindUIAnimation(const std::string& name);

}  // namespace tundrel
