/*
 * Plays a motion on an element when it is shown, hidden, switched or told to, and starts several
 * such animators together. The events lead to Begin and End, which call Animate or bring the
 * running motion to its end.
 */
#include "framework/ui_animator.h"

#include "engine/base/log.h"
#include "engine/scene/type.h"

namespace tundrel {

namespace {
const auto s_animator = engine::KnownType<UIAnimator>().With<&UIAnimator::SetAnimationName>("animation");
const engine::KnownType<UIAnimationSequence> s_sequence;
}  // namespace

void UIAnimator::SetAnimationName(const std::string& name) {
    m_animation = FindUIAnimation(name);
    if (!m_animation) engine::log::Error("there is no motion '" + name + "'");
}

/// Two elements of a layout may name the same motion and play it at once.
void UIAnimator::Created() {
    LookUp();
    // A playing motion is not swapped for a copy: letting go of it could destroy it, and a hint
    // arrow kills its sequence in its destructor.
    if (!m_sequence.IsPlaying()) InstantiateAnimationCopy();
}

void UIAnimator::LookUp() {
    if (!m_image) m_image = object().Get<engine::Image>();
    if (!m_rect) m_rect = object().Get<engine::Rect>();
}

void UIAnimator::Animate() {
    if (!m_animation) {
        engine::log::Error("No Animation assigned");
        return;
    }
    LookUp();
    // This comes before the new motion is built, because some read the element's position while
    // being built.
    m_sequence.Complete();
    // The image goes first, since a colour motion throws when it gets only a rect.
    m_sequence = m_image ? m_animation->Animate(*m_image, duration, delay, nullptr)
                         : m_animation->Animate(*m_rect, duration, delay, nullptr);
    // Each round builds the motion anew.
    if (isLooping) m_sequence.With(*this).OnEnd([this] { Animate(); });
}

void UIAnimator::InstantiateAnimationCopy() {
    if (m_animation) m_animation = m_animation->Copy();
}

void UIAnimator::Shown() {
    if (IsEnabled()) Begin();
}

void UIAnimator::Hidden() {
    if (IsEnabled()) End();
}

void UIAnimator::Switched() { IsEnabled() ? Begin() : End(); }

void UIAnimator::Begin() {
    if (playOnShow) Animate();
}

void UIAnimator::End() {
    if (playOnHide)
        Animate();
    else
        m_sequence.Complete();
}

void UIAnimationSequence::Started() {
    if (!isInit) initSequence();
}

void UIAnimationSequence::initSequence() {
    for (auto& animator : m_animators)
        if (animator) animator->InstantiateAnimationCopy();
    // Marks the copies as made, so Started does not replace them after an early StartSequence.
    isInit = true;
}

void UIAnimationSequence::StartSequence() {
    if (!isInit) initSequence();  // not later, while they play
    for (auto& animator : m_animators)
        if (animator) animator->Animate();
}

}  // namespace tundrel
