/*
 * Passes what a component asks for on to Lifecycle and Scheduler. The step and frame calls at the
 * end are defaults that take types without an override out of the call lists.
 */
#include "engine/scene/component.h"

#include "engine/scene/lifecycle.h"
#include "engine/scene/scheduler.h"

namespace engine {

/// Others may have given it delayed calls after its own last ones.
Component::~Component() { Scheduler::Cancel(*this, nullptr); }

void Component::SetEnabled(bool on) {
    if (m_enabled == on) return;
    // Set first, so that Lifecycle finds the new state.
    m_enabled = on;
    Lifecycle::Switched(*this);
}

bool Component::IsActiveAndEnabled() const { return m_enabled && m_object->IsActive() && IsAlive(); }

void Component::Destroy() { Lifecycle::Destroy(*this); }

RoutineHandle Component::Start(Routine routine) { return Scheduler::Start(*this, std::move(routine)); }
void Component::Stop(const RoutineHandle& routine) { Scheduler::Stop(routine); }
void Component::StopAll() { Scheduler::StopAll(*this); }

void Component::After(float seconds, std::function<void()> call, const std::string& name) {
    Scheduler::After(*this, seconds, -1, std::move(call), name);
}

void Component::Every(float seconds, std::function<void()> call, float first, const std::string& name) {
    Scheduler::After(*this, first, seconds, std::move(call), name);
}

// The address is passed even for an empty name, since nullptr, as in the destructor, stands for
// all names.
void Component::Cancel(const std::string& name) { Scheduler::Cancel(*this, &name); }
bool Component::IsWaiting(const std::string& name) const { return Scheduler::IsWaiting(*this, name); }

// The mark belongs to the type: after one call CallList::Add refuses every component of it, and
// the next Settle removes those already listed.
void Component::FixedStep() { Lifecycle::fixedSteps.DoNotCallAgain(*this); }
void Component::Frame() { Lifecycle::frames.DoNotCallAgain(*this); }
void Component::LateFrame() { Lifecycle::lateFrames.DoNotCallAgain(*this); }
void Component::DrawInterface() { Lifecycle::interfaces.DoNotCallAgain(*this); }

}  // namespace engine
