#pragma once

#include <string>
#include <vector>

#include "engine/scene/object.h"

namespace engine {

std::string Describe(const Object& object);        ///< for the log: "Shop/Counter/Queue"
std::string Describe(const Component& component);  ///< "CustomerQueue of Shop/Counter/Queue"

/// The components that want one kind of call each frame, in the order of their turns.
class CallList {
public:
    CallList(void (Component::*call)(), unsigned char bit, const char* name) : m_call(call), m_bit(bit), m_name(name) {}

    void Add(Component& component);
    void Run();
    void DropDead();  ///< before memory goes
    void DoNotCallAgain(const Component& component) const;

private:
    void Settle();

    void (Component::*m_call)();
    unsigned char m_bit;
    const char* m_name;
    std::vector<Component*> m_components;
    std::vector<Component*> m_coming;
    bool m_hasIdle = false;
};

/// Who lives, who is shown, who goes: the one place that runs the calls of components.
struct Lifecycle {
    static Object& New(std::string name, Object* parent);
    static Component& Adopt(Object& object, std::unique_ptr<Component> component, const ComponentType& type);
    static const std::vector<std::unique_ptr<Component>>& ComponentsOf(const Object& object) {
        return object.m_components;
    }
    static const ComponentType& TypeOf(const Component& component) { return *component.m_type; }
    static Object& Copy(const Object& source);     ///< stands nowhere yet: attach and refresh it
    static Referable* Twin(Referable& original);   ///< what stands for it in the copy being made, or itself
    static void CheckAlive(const Object* object);  ///< throws if it is destroyed; none is fine
    static void Attach(Object& object, Object* parent);
    static void Detach(Object& object);

    /// Brings everything below in line with the switches above it and runs what follows from that.
    static void Refresh(Object& top);
    static void Wake(Component& component);
    static void Switched(Component& component);

    static void Destroy(Object& object);
    static void DestroyNow(Object& object);
    static void Destroy(Component& component);
    static void CleanUp();

    static void RunStarts();
    static void Pause(bool paused);
    static void DestroyScene(bool withSurvivors);
    /// Destroyed itself or with what is above it. Still true in its last calls, when handles lead to it once more.
    static bool IsGoing(const Object& object);

    static std::vector<Object*>& Roots();
    static Object& Shelf();  ///< templates lie below it: never shown, found by nobody

    static CallList fixedSteps, frames, lateFrames, interfaces;

private:
    using Components = std::vector<Component*>;
    enum class Way { Coming, Going };
    static void Sort(Components& components, Way way);
    static int NextId();
    static void SetTwin(const Referable& original, Referable& twin);
    static void CopyParts(const Object& from, Object& to);
    static void CopyFields(const Object& from, Object& to);
    static void Activate(Object& object, Components& reached);
    static void Deactivate(Object& object, Components& reached);
    static void Show(const Components& components);
    static void Hide(const Components& components);
    static void Gather(Object& object, Components& all);
    static void SetAlive(Object& object, bool alive);
    static void RunLastCalls();
    static void LastCalls(const std::vector<Object*>& objects);
    static void LastCalls(Component& component);
    template <class Call>
    static void Run(Component& component, const char* what, Call call);
};

}  // namespace engine
