#pragma once

#include <functional>
#include <string>

#include "engine/scene/ref.h"
#include "engine/scene/routine.h"

namespace engine {

class Object;

/// A part of a scene object that does something. Override only the calls you need.
class Component : public Referable {
public:
    Object& object() const { return *m_object; }

    /// Disabled: no start, step and frame calls. All else goes on.
    bool IsEnabled() const { return m_enabled; }
    void SetEnabled(bool on);
    bool IsActiveAndEnabled() const;

    /// Removes only this component, at the end of the frame.
    void Destroy();

    /// Runs the routine at once up to its first wait. It ends for good when the object is hidden or destroyed.
    /// On a hidden object this is a logged error and nothing runs.
    RoutineHandle Start(Routine routine);
    void Stop(const RoutineHandle& routine);
    void StopAll();

    /// Calls that run on game time, go on while the object is hidden and end with the component.
    void After(float seconds, std::function<void()> call, const std::string& name = {});
    void Every(float seconds, std::function<void()> call, float first, const std::string& name = {});
    void Cancel(const std::string& name);
    bool IsWaiting(const std::string& name) const;

protected:
    virtual void Created() {}     ///< once, at the first activation, inside the call that activates or copies
    virtual void Shown() {}
    virtual void Started() {}     ///< once, before the first frame call
    virtual void FixedStep() {}
    virtual void Frame() {}
    virtual void LateFrame() {}
    virtual void DrawInterface() {}
    virtual void Hidden() {}
    virtual void Destroyed() {}   ///< at the end of the frame; the object can still read its children
    virtual void Paused() {}
    virtual void Resumed() {}

private:
    friend class Object;
    friend class World;
    friend struct Lifecycle;

    Object* m_object = nullptr;
    const struct ComponentType* m_type = nullptr;
    bool m_enabled = true;
    bool m_created = false;
    bool m_started = false;
    bool m_shown = false;
};

}  // namespace engine
