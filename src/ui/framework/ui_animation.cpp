#include "ui/framework/ui_animation.h"

#include <stdexcept>

#include "engine/base/log.h"

namespace tundrel {

using namespace engine;
using Call = std::function<void()>;

namespace {

Tween MoveAnchored(Rect& rect, Vec2 to, float seconds) {
    return Tween::Of(rect, &Rect::Position, &Rect::SetPosition, to, seconds);
}

Tween Turned(Rect& rect, float degrees, float seconds) {
    return Tween::Rotate(rect.object(), glm::angleAxis(glm::radians(degrees), Vec3(0, 0, 1)), seconds);
}

Tween After(float delay) {
    auto sequence = Tween::Sequence();
    sequence.Interval(delay);
    return sequence;
}

Tween Ending(Tween sequence, Call onCompleteEvent) {
    if (onCompleteEvent) sequence.OnEnd(std::move(onCompleteEvent));
    return sequence;
}

/// A swing ends upright, whatever rounding has left.
Tween EndingUpright(Tween sequence, Rect& rect, Call onCompleteEvent) {
    sequence.OnEnd([object = Ref<Object>(&rect.object())] { object->SetRotation(Quat(1, 0, 0, 0)); });
    return Ending(sequence, std::move(onCompleteEvent));
}

}  // namespace

Tween UIAnimationBase::Animate(Image& image, float duration, float delay, Call onCompleteEvent) {
    return Animate(image.GetRect(), duration, delay, std::move(onCompleteEvent));
}

Tween UIAnimation_ChangeAnchor::Animate(Rect& rect, float duration, float delay, Call onCompleteEvent) {
    return Ending(After(delay).Append(MoveAnchored(rect, targetAnchorPosition, duration)), std::move(onCompleteEvent));
}

Tween UIAnimation_Color::Animate(Image& image, float duration, float delay, Call onCompleteEvent) {
    auto change = onlyAlphaFade ? Tween::Of(image, &Image::Alpha, &Image::SetAlpha, targetColor.a, duration)
                                : Tween::Of(image, &Image::GetColor, &Image::SetColor, targetColor, duration);
    if (pingPong) change.LoopForthAndBack(2);
    return Ending(After(delay).Append(change), std::move(onCompleteEvent));
}

Tween UIAnimation_Color::Animate(Rect&, float, float, Call) {
    log::Error("Cannot Animate color without image component");
    throw std::logic_error("a rectangle has no colour");
}

Tween UIAnimation_Rotate::Animate(Rect& rect, float duration, float delay, Call onCompleteEvent) {
    const float quarter = duration * 0.25f;
    auto sequence = After(delay)
                        .Append(Turned(rect, angle, quarter).LoopForthAndBack(2))
                        .Append(Turned(rect, -angle, quarter).LoopForthAndBack(2));
    return EndingUpright(sequence, rect, std::move(onCompleteEvent));
}

Tween UIAnimation_Scale::Animate(Rect& rect, float duration, float delay, Call onCompleteEvent) {
    auto grow = Tween::Scale(rect.object(), scaleFactor, duration);
    useAnimationCurve ? grow.Ease(animationCurve) : grow.Ease(moveEase);
    return Ending(After(delay).Append(grow.LoopForthAndBack(2)), std::move(onCompleteEvent));
}

Tween UIAnimation_Translate::Animate(Rect& rect, float duration, float delay, Call onCompleteEvent) {
    auto move = MoveAnchored(rect, Vec2(targetPosition), duration).Ease(moveEase);
    if (isRelativeMovement) move.Relative();
    return Ending(After(delay).Append(move).RealTime(), std::move(onCompleteEvent));
}

UI_AnimationHintArrow::UI_AnimationHintArrow(const UI_AnimationHintArrow& other)
    : UIAnimationOf(other), scaleFactor(other.scaleFactor), targetPos(other.targetPos), moveEase(other.moveEase) {}

Tween UI_AnimationHintArrow::Animate(Rect& rect, float duration, float, Call onCompleteEvent) {
    Object& object = rect.object();
    const Vec3 way(object.WorldMatrix() * Vec4(targetPos, 0));
    m_sequence = Tween::Sequence()
                     .Append(Tween::MoveWorld(object, way, duration).Relative().Ease(moveEase))
                     .Append(Tween::ScaleY(object, scaleFactor, duration))
                     .LoopForthAndBack();
    return Ending(m_sequence, std::move(onCompleteEvent));
}

Tween UI_AnimationIndicatorIdle::Animate(Rect& rect, float duration, float, Call onCompleteEvent) {
    const float quarter = duration * 0.25f, half = duration * 0.5f;
    auto sequence = After(waitTimeBeforeAnimation)
                        .Append(Turned(rect, angle, quarter).Ease(moveEase).LoopForthAndBack(2))
                        .Join(Tween::Scale(rect.object(), scaleFactor, half).Ease(moveEase))
                        .Append(Turned(rect, -angle, quarter).Ease(moveEase).LoopForthAndBack(2))
                        .Join(Tween::Scale(rect.object(), 1, half).Ease(moveEase));
    return EndingUpright(sequence, rect, std::move(onCompleteEvent));
}

Tween UI_Animation_TranslateToOrigin::Animate(Rect& rect, float duration, float delay, Call onCompleteEvent) {
    if (!std::exchange(init, true)) OriginPos = Vec3(rect.Position(), 0);
    rect.SetPosition(Vec2(OriginPos + OffsetPosition));
    auto move = MoveAnchored(rect, Vec2(OriginPos), duration);
    if (!curve.IsEmpty()) move.Ease(curve);
    auto sequence = Tween::Sequence().Append(move).Delay(delay);
    return Ending(Ending(sequence, std::move(onCompleteEvent)), [this, home = Ref<Rect>(&rect)] {
        init = false;
        home->SetPosition(Vec2(OriginPos));
    });
}

}  // namespace tundrel
