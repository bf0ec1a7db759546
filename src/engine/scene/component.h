#pragma once

#include <boost/describe/class.hpp>
#include <functional>
#include <string>

#include "engine/scene/ref.h"
#include "engine/scene/routine.h"

namespace engine {

class Object;
struct ComponentType;
class Component;
namespace detail {
int ClassNumber(const Component& component);
}

/// A part of a scene object that does something. Override only the calls you need.
class Component : public Referable {
public:
    ~Component() override;
    Object& object() const { return *m_object; }

    /// Disabled: no start, step and frame calls, and pictures are not seen. All else goes on.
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
    virtual void Created() {}  ///< once, at the first activation, inside the call that activates or copies
    virtual void Shown() {}
    virtual void Started() {}  ///< once, before the first frame call
    virtual void Hidden() {}
    virtual void Switched() {}   ///< SetEnabled has turned it on or off while it is shown
    virtual void Destroyed() {}  ///< at the end of the frame; all that belongs to the object can still be used
    virtual void Paused() {}
    virtual void Resumed() {}  ///< the player is back; also once right after the start

private:
    // Private, so that no override calls up: whoever has none of his own is found out by it and never called again.
    virtual void FixedStep();
    virtual void Frame();
    virtual void LateFrame();
    virtual void DrawInterface();

    friend class Object;
    friend class CallList;
    friend struct Lifecycle;
    friend struct Scheduler;
    friend int detail::ClassNumber(const Component& component);

    Object* m_object = nullptr;
    const ComponentType* m_type = nullptr;
    std::int64_t m_turn = 0;  // its place among all others in every kind of call
    int m_routines = 0;
    int m_delayedCalls = 0;
    unsigned char m_lists = 0;  // the call lists it stands in
    bool m_enabled = true;
    bool m_created = false;
    bool m_started = false;
    bool m_shown = false;

    BOOST_DESCRIBE_CLASS(Component, (), (), (), ())
};

}  // namespace engine
