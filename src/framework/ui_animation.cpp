/*
 * Builds the tweens behind the named motions of the interface and reads their numbers from the
 * "motions" bundle. FindUIAnimation loads the whole file at the first request and keeps its
 * objects until the world is reset. A caller gets the shared object and calls Animate on it, or on
 * a Copy where the motion remembers something about its element. An Animate puts its steps into a
 * sequence and hands it to Finish, which adds the caller's callback.
 */
#include "framework/ui_animation.h"

#include <map>
#include <optional>
#include <stdexcept>

#include "engine/assets/bundles.h"
#include "engine/base/log.h"
#include "engine/scene/world.h"
#include "engine/scene/xml_file.h"

namespace tundrel {

using engine::Image;
using engine::Rect;
using engine::Tween;
using engine::Vec2;
using engine::Vec3;

namespace {

Tween After(float delay) {
    Tween sequence = Tween::Sequence();
    sequence.Interval(delay);
    return sequence;
}

/// Out to an angle about the view's axis and back again.
Tween Swing(Rect& rect, float degrees, float seconds) {
    auto angle = glm::angleAxis(glm::radians(degrees), Vec3(0, 0, 1));
    return Tween::Rotate(rect.object(), angle, seconds).LoopForthAndBack(2);
}

// Sets the unturned rotation (glm takes w first) instead of restoring an earlier one, so an
// element that stood tilted before its swing ends upright.
std::function<void()> Straighten(Rect& rect) {
    return [object = engine::Ref<engine::Object>(&rect.object())] { object->SetRotation({1, 0, 0, 0}); };
}

// An empty callback is not added, so callers may pass nullptr, as UIAnimator does.
Tween Finish(Tween sequence, std::function<void()> onCompleteEvent) {
    if (onCompleteEvent) sequence.OnEnd(std::move(onCompleteEvent));
    return sequence;
}

}  // namespace

// Motions that need no picture override only the Rect version and are reached through here; the
// colour motion overrides both.
Tween UIAnimationBase::Animate(Image& image, float duration, float delay, std::function<void()> onCompleteEvent) {
    return Animate(image.GetRect(), duration, delay, std::move(onCompleteEvent));
}

Tween UIAnimation_ChangeAnchor::Animate(Rect& rect, float duration, float delay,
                                        std::function<void()> onCompleteEvent) {
    return Finish(After(delay).Append(Tween::Move(rect, targetAnchorPosition, duration)), std::move(onCompleteEvent));
}

Tween UIAnimation_Color::Animate(Image& image, float duration, float delay, std::function<void()> onCompleteEvent) {
    // A pure fade takes nothing but the alpha of targetColor and leaves the element's own tint
    // alone.
    Tween fade =
        onlyAlphaFade ? Tween::Fade(image, targetColor.a, duration) : Tween::Tint(image, targetColor, duration);
    if (pingPong) fade.LoopForthAndBack(2);
    return Finish(After(delay).Append(fade), std::move(onCompleteEvent));
}

// The base class demands this version, and an element without an image ends up here. The caller
// gets an exception, not a tween.
Tween UIAnimation_Color::Animate(Rect&, float, float, std::function<void()>) {
    engine::log::Error("Cannot Animate color without image component");
    throw std::logic_error("an element without an image has no colour");
}

Tween UIAnimation_Rotate::Animate(Rect& rect, float duration, float delay, std::function<void()> onCompleteEvent) {
    // Two swings of two legs each share the duration: with 2 seconds, each leg takes 0.5.
    const float quarter = duration * 0.25f;
    Tween sequence = After(delay).Append(Swing(rect, angle, quarter)).Append(Swing(rect, -angle, quarter));
    return Finish(sequence.OnEnd(Straighten(rect)), std::move(onCompleteEvent));
}

Tween UIAnimation_Scale::Animate(Rect& rect, float duration, float delay, std::function<void()> onCompleteEvent) {
    // The duration is that of one leg, so growing and going back take twice as long, unlike the
    // rotation, which fits all its legs into it.
    Tween grow = Tween::Scale(rect.object(), scaleFactor, duration).LoopForthAndBack(2);
    if (useAnimationCurve)
        grow.Ease(animationCurve);
    else
        grow.Ease(moveEase);
    return Finish(After(delay).Append(grow), std::move(onCompleteEvent));
}

Tween UIAnimation_Translate::Animate(Rect& rect, float duration, float delay, std::function<void()> onCompleteEvent) {
    // A relative target is an offset: from (10, 0), a target of (5, 0) leads to (15, 0), otherwise
    // to (5, 0). The z of targetPosition is dropped.
    Tween move = Tween::Move(rect, Vec2(targetPosition), duration).Ease(moveEase);
    if (isRelativeMovement) move.Relative();
    return Finish(After(delay).Append(move).RealTime(), std::move(onCompleteEvent));
}

Tween UI_AnimationHintArrow::Animate(Rect& rect, float duration, float, std::function<void()> onCompleteEvent) {
    engine::Object& arrow = rect.object();
    // targetPos is meant along the arrow's own axes. For an arrow turned by 90 degrees about z,
    // (0, 10, 0) becomes (-10, 0, 0) in the world.
    const Vec3 way = arrow.WorldRotation() * targetPos;
    // The loop has no end of its own, so the handle is kept for the destructor to kill.
    m_sequence = Tween::Sequence()
                     .Append(Tween::MoveWorld(arrow, way, duration).Relative().Ease(moveEase))
                     .Append(Tween::ScaleY(arrow, scaleFactor, duration))
                     .LoopForthAndBack();
    return Finish(m_sequence, std::move(onCompleteEvent));
}

std::shared_ptr<UIAnimationBase> UI_AnimationHintArrow::Copy() const {
    auto copy = std::make_shared<UI_AnimationHintArrow>(*this);
    copy->m_sequence = {};  // each ends what it began itself
    return copy;
}

Tween UI_AnimationIndicatorIdle::Animate(Rect& rect, float duration, float, std::function<void()> onCompleteEvent) {
    const float quarter = duration * 0.25f, half = duration * 0.5f;
    // The motion's own waiting time stands in for the caller's delay. With a duration of 2 and a
    // wait of 5, it swings out and back while growing during the sixth second, then swings the
    // other way while shrinking to scale 1 during the seventh.
    Tween sequence = After(waitTimeBeforeAnimation)
                         .Append(Swing(rect, angle, quarter).Ease(moveEase))
                         .Join(Tween::Scale(rect.object(), scaleFactor, half).Ease(moveEase))
                         .Append(Swing(rect, -angle, quarter).Ease(moveEase))
                         .Join(Tween::Scale(rect.object(), 1, half).Ease(moveEase));
    return Finish(sequence.OnEnd(Straighten(rect)), std::move(onCompleteEvent));
}

Tween UI_Animation_TranslateToOrigin::Animate(Rect& rect, float duration, float delay,
                                              std::function<void()> onCompleteEvent) {
    // The home is measured only when no slide is under way. If a slide to (100, 0) is interrupted
    // at (100, -20), the next call still aims at (100, 0) and does not take the halfway point for
    // home.
    if (!init) {
        init = true;
        OriginPos = Vec3(rect.Position(), 0);
    }
    // The jump to the offset happens at once, before the delay, so the element waits there and not
    // at home.
    rect.SetPosition(Vec2(OriginPos + OffsetPosition));
    Tween slide = Tween::Move(rect, Vec2(OriginPos), duration);
    if (!curve.IsEmpty()) slide.Ease(curve);
    Tween sequence = Finish(Tween::Sequence().Append(slide).Delay(delay), std::move(onCompleteEvent));
    // The motion is held weakly, so a running tween does not keep it alive. The origin is captured
    // by value, so the element still gets home when the motion is gone. Clearing init lets the
    // next slide measure a new home.
    auto arrive = [self = weak_from_this(), element = engine::Ref<Rect>(&rect), origin = Vec2(OriginPos)] {
        if (auto alive = self.lock()) static_cast<UI_Animation_TranslateToOrigin&>(*alive).init = false;
        if (element) element->SetPosition(origin);
    };
    return sequence.OnEnd(arrive);
}

std::shared_ptr<UIAnimationBase> UI_Animation_TranslateToOrigin::Copy() const {
    auto copy = std::make_shared<UI_Animation_TranslateToOrigin>(*this);
    copy->init = false;  // another element has another home
    return copy;
}

namespace {

using Motions = std::map<std::string, std::shared_ptr<UIAnimationBase>>;

// Matches each attribute with a public member that the class lists in BOOST_DESCRIBE_CLASS, and
// the member's type decides how the value is read. Members left out of that list, such as init,
// cannot be set from the file, and an unknown attribute is refused. What the file does not mention
// keeps its default.
template <class Motion>
std::shared_ptr<UIAnimationBase> Read(const engine::XmlFile<std::runtime_error>& file, pugi::xml_node node) {
    auto motion = std::make_shared<Motion>();
    for (auto attribute : node.attributes()) {
        bool isKnown = std::string_view(attribute.name()) == "name";
        using Members = boost::describe::describe_members<Motion, boost::describe::mod_public>;
        boost::mp11::mp_for_each<Members>([&]<class Member>(Member) {
            if (std::string_view(Member::name) != attribute.name()) return;
            isKnown = true;
            auto& field = (*motion).*Member::pointer;
            field = file.Get<std::remove_cvref_t<decltype(field)>>(node, attribute);
        });
        if (!isKnown) file.FailName(node, attribute);
    }
    return motion;
}

Motions ReadAll() {
    using Reader = std::shared_ptr<UIAnimationBase> (*)(const engine::XmlFile<std::runtime_error>&, pugi::xml_node);
    // The element's tag chooses the class. A new motion needs an entry here as well as its
    // described members.
    static const std::map<std::string_view, Reader> kinds = {
        {"ChangeAnchor", Read<UIAnimation_ChangeAnchor>},
        {"Color", Read<UIAnimation_Color>},
        {"Rotate", Read<UIAnimation_Rotate>},
        {"Scale", Read<UIAnimation_Scale>},
        {"Translate", Read<UIAnimation_Translate>},
        {"HintArrow", Read<UI_AnimationHintArrow>},
        {"IndicatorIdle", Read<UI_AnimationIndicatorIdle>},
        {"TranslateToOrigin", Read<UI_Animation_TranslateToOrigin>},
    };
    Motions motions;
    const auto text = engine::bundles::Text("motions");
    // Without the text the result is an empty map, which still counts as read: lookups find
    // nothing until the next reset.
    if (!text) return motions;
    const engine::XmlFile<std::runtime_error> file(*text, "motions.xml");
    for (auto node : file.Top().children()) {
        if (node.type() != pugi::node_element) continue;
        auto kind = kinds.find(node.name());
        if (kind == kinds.end()) file.Fail(node, "there is no motion <" + std::string(node.name()) + ">");
        auto motion = kind->second(file, node);
        motion->name = node.attribute("name").value();
        if (!motions.emplace(motion->name, motion).second) file.Fail(node, "two motions are called " + motion->name);
    }
    return motions;
}

// Empty means not read yet, which differs from read without motions. A reset drops only this map's
// share; whoever holds a motion keeps it.
std::optional<Motions> s_motions;
const engine::world::OnReset s_onReset([] { s_motions.reset(); });

}  // namespace

std::shared_ptr<UIAnimationBase> FindUIAnimation(const std::string& name) {
    // Should ReadAll throw, s_motions stays empty and the next call reads again.
    if (!s_motions) s_motions = ReadAll();
    auto found = s_motions->find(name);
    return found == s_motions->end() ? nullptr : found->second;
}

}  // namespace tundrel
