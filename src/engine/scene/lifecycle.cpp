#include "engine/scene/lifecycle.h"

#include <algorithm>

#include "engine/base/log.h"
#include "engine/scene/scheduler.h"
#include "engine/scene/type.h"

namespace engine {

CallList Lifecycle::fixedSteps(&Component::FixedStep, 1, "FixedStep");
CallList Lifecycle::frames(&Component::Frame, 2, "Frame");
CallList Lifecycle::lateFrames(&Component::LateFrame, 4, "LateFrame");
CallList Lifecycle::interfaces(&Component::DrawInterface, 8, "DrawInterface");

namespace {

std::vector<Component*> s_toStart;
std::vector<Object*> s_goingObjects;
std::vector<Component*> s_goingComponents;
std::vector<Object*> s_goneObjects;  // had their last calls; memory goes at the end of the frame
std::vector<Component*> s_goneComponents;
int s_lastId = 0;
std::int64_t s_lastTurn = 0;

}  // namespace

std::string Describe(const Object& object) {
    return object.Parent() ? Describe(*object.Parent()) + "/" + object.Name() : object.Name();
}

std::string Describe(const Component& component) {
    return ReadableName(typeid(component)) + " of " + Describe(component.object());
}

std::vector<Object*>& Lifecycle::Roots() {
    static std::vector<Object*> roots;
    return roots;
}

Object& Lifecycle::Shelf() {
    static Object& shelf = *[] {
        auto* object = new Object;
        object->m_name = "Templates";
        object->m_activeSelf = false;
        return object;
    }();
    return shelf;
}

template <class Call>
void Lifecycle::Run(Component& component, const char* what, Call call) {
    try {
        call();
    } catch (...) {
        LogThrown(std::string(what) + " of " + Describe(component));
    }
}

/// Those that ask to be first come first and go last.
void Lifecycle::Sort(Components& components, Way way) {
    auto order = [way](Component* component) {
        auto value = component->m_type->options.order;
        return way == Way::Going ? -value : value;
    };
    if (!std::ranges::is_sorted(components, {}, order)) std::ranges::stable_sort(components, {}, order);
}

int Lifecycle::NextId() { return ++s_lastId; }

Object& Lifecycle::New(std::string name, Object* parent) {
    CheckAlive(parent);
    auto* object = new Object;
    object->m_name = std::move(name);
    object->m_id = NextId();
    Attach(*object, parent);
    return *object;
}

void Lifecycle::CheckAlive(const Object* object) {
    if (object && !object->IsAlive()) throw NoneError("'" + object->Name() + "' is destroyed");
}

void Lifecycle::Attach(Object& object, Object* parent) {
    object.m_parent = parent;
    (parent ? parent->m_children : Roots()).push_back(&object);
}

void Lifecycle::Detach(Object& object) { std::erase(object.m_parent ? object.m_parent->m_children : Roots(), &object); }

Component& Lifecycle::Adopt(Object& object, std::unique_ptr<Component> component, const ComponentType& type) {
    component->m_object = &object;
    component->m_type = &type;
    component->m_turn = (std::int64_t(type.options.order) << 40) + ++s_lastTurn;
    return *object.m_components.emplace_back(std::move(component));
}

void Lifecycle::Activate(Object& object, Components& reached) {
    object.m_active = true;
    for (auto& component : object.m_components) reached.push_back(component.get());
    for (Object* child : object.m_children)
        if (child->m_activeSelf) Activate(*child, reached);
}

void Lifecycle::Deactivate(Object& object, Components& reached) {
    object.m_active = false;
    for (auto& component : object.m_components) reached.push_back(component.get());
    for (Object* child : object.m_children)
        if (child->m_active) Deactivate(*child, reached);
}

void Lifecycle::Refresh(Object& top) {
    if (!top.IsAlive()) return;  // it hears that it is hidden in its last calls
    bool active = top.m_activeSelf && !top.m_isGoing && (top.m_parent ? top.m_parent->m_active : &top != &Shelf());
    if (active == top.m_active) return;
    Components reached;
    if (active) {
        Activate(top, reached);
        Sort(reached, Way::Coming);
        Show(reached);
    } else {
        Deactivate(top, reached);
        Sort(reached, Way::Going);
        Hide(reached);
    }
}

/// Each call may hide, show or destroy what comes after it: all is asked again before each.
void Lifecycle::Show(const Components& components) {
    for (Component* component : components) {
        if (component->m_created || !component->IsAlive() || !component->object().m_active) continue;
        component->m_created = true;
        Run(*component, "Created", [&] { component->Created(); });
    }
    for (Component* component : components) {
        if (component->m_shown || !component->IsAlive() || !component->object().m_active) continue;
        component->m_shown = true;
        fixedSteps.Add(*component);
        frames.Add(*component);
        lateFrames.Add(*component);
        interfaces.Add(*component);
        if (!component->m_started) s_toStart.push_back(component);
        Run(*component, "Shown", [&] { component->Shown(); });
    }
}

void Lifecycle::Hide(const Components& components) {
    for (Component* component : components) {
        if (component->object().m_active) continue;
        Scheduler::StopAll(*component);  // also of those that hid themselves while they were created
        if (std::exchange(component->m_shown, false)) Run(*component, "Hidden", [&] { component->Hidden(); });
    }
}

void Lifecycle::Wake(Component& component) {
    if (component.object().m_active) Show({&component});
}

void Lifecycle::Switched(Component& component) {
    if (!component.m_shown || !component.IsAlive()) return;
    if (component.m_enabled && !component.m_started) s_toStart.push_back(&component);
    Run(component, "Switched", [&] { component.Switched(); });
}

void Lifecycle::RunStarts() {
    while (!s_toStart.empty()) {
        Components batch = std::exchange(s_toStart, {});
        std::ranges::sort(batch, {}, &Component::m_turn);
        Components started;
        for (Component* component : batch) {
            if (component->m_started || !component->m_shown || !component->m_enabled || !component->IsAlive()) continue;
            component->m_started = true;
            started.push_back(component);
            Run(*component, "Started", [&] { component->Started(); });
        }
        // Whoever counts the time away would take the first real return for this one.
        for (Component* component : started)
            if (component->m_shown && component->IsAlive()) Run(*component, "Resumed", [&] { component->Resumed(); });
    }
}

void Lifecycle::Pause(bool paused) {
    Components all;
    for (Object* root : Roots()) Gather(*root, all);
    Sort(all, paused ? Way::Going : Way::Coming);
    for (Component* component : all) {
        if (!component->m_shown || !component->IsAlive()) continue;
        if (paused)
            Run(*component, "Paused", [&] { component->Paused(); });
        else
            Run(*component, "Resumed", [&] { component->Resumed(); });
    }
}

void Lifecycle::DestroyScene(bool withSurvivors) {
    // Last calls may make new things, which belong to the old scene as well.
    for (;;) {
        RunLastCalls();  // what was destroyed before belongs to it too
        std::vector<Object*> going;
        for (Object* root : Roots())
            if (withSurvivors || !root->m_survives) going.push_back(root);
        if (going.empty()) return;
        for (Object* root : going) {
            Detach(*root);
            root->m_isGoing = true;
        }
        LastCalls(going);
    }
}

bool Lifecycle::IsGoing(const Object& object) {
    return object.m_isGoing || (object.m_parent && IsGoing(*object.m_parent));
}

void Lifecycle::Gather(Object& object, Components& all) {
    for (auto& component : object.m_components) all.push_back(component.get());
    for (Object* child : object.m_children) Gather(*child, all);
}

void Lifecycle::SetAlive(Object& object, bool alive) {
    auto set = [alive](Referable& thing) { alive ? thing.Revive() : thing.Die(); };
    set(object);
    for (auto& component : object.m_components) set(*component);
    for (Object* child : object.m_children) SetAlive(*child, alive);
}

void Lifecycle::Destroy(Object& object) {
    if (!object.IsAlive() || object.m_isGoing) return;
    Detach(object);
    object.m_isGoing = true;
    SetAlive(object, false);
    s_goingObjects.push_back(&object);
}

void Lifecycle::DestroyNow(Object& object) {
    if (!object.IsAlive() || object.m_isGoing) return;
    Detach(object);
    object.m_isGoing = true;
    LastCalls({&object});
}

void Lifecycle::Destroy(Component& component) {
    if (!component.IsAlive()) return;
    component.Die();
    s_goingComponents.push_back(&component);
}

/// For their last calls objects are wholly themselves again: they may use their children, and handles lead somewhere.
void Lifecycle::LastCalls(const std::vector<Object*>& objects) {
    Components shown, all;
    for (Object* object : objects) {
        SetAlive(*object, true);
        if (object->m_active) Deactivate(*object, shown);
    }
    Sort(shown, Way::Going);
    Hide(shown);
    for (Object* object : objects) Gather(*object, all);
    Sort(all, Way::Going);
    // One call may take others out, who then live on, or destroy them, which gives them a turn of their own.
    for (Component* component : all)
        if (component->IsAlive() && IsGoing(component->object())) LastCalls(*component);
    for (Object* object : objects) {
        SetAlive(*object, false);
        s_goneObjects.push_back(object);
    }
}

void Lifecycle::LastCalls(Component& component) {
    Scheduler::StopAll(component);
    if (std::exchange(component.m_shown, false)) Run(component, "Hidden", [&] { component.Hidden(); });
    if (std::exchange(component.m_created, false)) Run(component, "Destroyed", [&] { component.Destroyed(); });
    Scheduler::StopAll(component);
    Scheduler::Cancel(component, nullptr);
}

void Lifecycle::RunLastCalls() {
    while (!s_goingObjects.empty() || !s_goingComponents.empty()) {
        for (Component* component : std::exchange(s_goingComponents, {})) {
            component->Revive();
            LastCalls(*component);
            component->Die();
            Scheduler::StopAll(*component);  // what its last ones began when they ended
            // Its last calls may have asked for its end once more.
            if (!std::ranges::count(s_goneComponents, component)) s_goneComponents.push_back(component);
        }
        for (Object* object : std::exchange(s_goingObjects, {})) LastCalls({object});
    }
}

void Lifecycle::CleanUp() {
    RunLastCalls();
    if (s_goneObjects.empty() && s_goneComponents.empty()) return;

    fixedSteps.DropDead();
    frames.DropDead();
    lateFrames.DropDead();
    interfaces.DropDead();
    std::erase_if(s_toStart, [](Component* component) { return !component->IsAlive(); });
    for (Component* component : std::exchange(s_goneComponents, {}))
        std::erase_if(component->m_object->m_components, [&](auto& own) { return own.get() == component; });
    for (Object* object : std::exchange(s_goneObjects, {})) delete object;
}

}  // namespace engine
