#include <map>

#include "engine/base/log.h"
#include "engine/scene/type.h"
#include "ui/framework/ui_animation.h"

namespace tundrel {

using namespace engine;

namespace {

const KnownType<UIAnimator> knownAnimator("UIAnimator");
const KnownType<UIAnimationSequence> knownSequence("UIAnimationSequence");

template <class Kind, class Set>
std::shared_ptr<UIAnimationBase> Make(Set set) {
    auto animation = std::make_shared<Kind>();
    set(*animation);
    return animation;
}

/// The motions of our panels. One place, so that all of them move alike.
std::map<std::string, std::shared_ptr<UIAnimationBase>>& Known() {
    static std::map<std::string, std::shared_ptr<UIAnimationBase>> known{
        {"pulse", Make<UIAnimation_Scale>([](auto& pulse) { pulse.scaleFactor = 1.12f; })},
        {"wiggle", Make<UIAnimation_Rotate>([](auto& wiggle) { wiggle.angle = 12; })},
        {"rise", Make<UI_Animation_TranslateToOrigin>([](auto& rise) {
             rise.OffsetPosition = {0, -90, 0};
             rise.curve = Curve::Through({{0, 0}, {0.6f, 1.05f}, {1, 1}});
         })},
        {"drop", Make<UI_Animation_TranslateToOrigin>([](auto& drop) {
             drop.OffsetPosition = {0, 90, 0};
             drop.curve = Curve::Through({{0, 0}, {0.6f, 1.05f}, {1, 1}});
         })},
        {"hint",
         Make<UI_AnimationHintArrow>([](auto& hint) { hint.targetPos = {0, 14, 0}, hint.scaleFactor = 1.15f; })},
        {"reminder", Make<UI_AnimationIndicatorIdle>([](auto& reminder) { reminder.scaleFactor = 1.2f; })},
    };
    return known;
}

}  // namespace

void UIAnimations::Add(const std::string& name, std::shared_ptr<UIAnimationBase> animation) {
    Known()[name] = std::move(animation);
}

std::shared_ptr<UIAnimationBase> UIAnimations::Find(const std::string& name) {
    const auto found = Known().find(name);
    return found == Known().end() ? nullptr : found->second;
}

const std::shared_ptr<UIAnimationBase>& UIAnimator::GetAnimation() {
    if (!m_animation && !m_motion.empty()) m_animation = UIAnimations::Find(m_motion);
    return m_animation;
}

void UIAnimator::Animate() {
    if (!GetAnimation()) return log::Error("No Animation assigned");
    EndSequence();
    if (const auto image = object().Get<Image>())
        m_sequence = m_animation->Animate(*image, m_duration, m_delay, {});
    else if (const auto rect = object().Get<Rect>())
        m_sequence = m_animation->Animate(*rect, m_duration, m_delay, {});
    if (m_isLooping && m_sequence) m_sequence.With(*this).OnEnd([this] { Animate(); });
}

void UIAnimator::EndSequence() {
    std::exchange(m_sequence, {}).Complete();
}

void UIAnimator::InstantiateAnimationCopy() {
    if (GetAnimation()) m_animation = m_animation->Clone();
}

void UIAnimator::Shown() {
    if (m_playOnShow) Animate();
}

void UIAnimator::Hidden() {
    m_playOnHide ? Animate() : EndSequence();
}

void UIAnimationSequence::Started() {
    if (!m_isInit) initSequence();
}

void UIAnimationSequence::initSequence() {
    for (const auto& animator : m_animators)
        if (animator) animator->InstantiateAnimationCopy();
    m_isInit = true;
}

void UIAnimationSequence::StartSequence() {
    for (const auto& animator : m_animators)
        if (animator) animator->Animate();
}

}  // namespace tundrel
