#include "core/event_bus.h"

#include <algorithm>

#include "core/event_forms.h"
#include "engine/base/log.h"
#include "engine/scene/lifecycle.h"
#include "engine/scene/type.h"
#include "engine/scene/world.h"

namespace tundrel {

namespace {

const engine::KnownType<KVREventManager> known;

/// Tests fail when they find such a line.
void Tell(const std::string& mistake) {
    if (!mistake.empty()) engine::log::Error("wrong event: " + mistake);
}

}  // namespace

void EventArgs::ThrowOtherType(std::size_t index, const std::type_info& type) {
    throw std::invalid_argument("argument " + std::to_string(index) + " is " + engine::ReadableName(type));
}

KVREventManager& KVREventManager::Instance() {
    if (!eventManager) eventManager = engine::world::Find<KVREventManager>(true);
    if (!eventManager) eventManager = &engine::Object::Make("KVREventManager").Add<KVREventManager>();
    return *eventManager;
}

bool KVREventManager::Listener::IsAlive() const {
    return call && (!hasOwner || (owner && !engine::Lifecycle::IsGoing(owner->object())));
}

void KVREventManager::Add(EventKind kind, EventName name, const Listener& listener) {
    if (engine::world::IsTearingDown()) return;  // it would keep a bus in a scene that is gone
    Tell(event_forms::WhyNotHeard(name, kind));
    auto& event = Instance().Of(kind)[name];
    if (!event) event = std::make_shared<Event>();
    auto& listeners = event->listeners;
    if (event->raises == 0) std::erase_if(listeners, [](const Listener& old) { return !old.IsAlive(); });
    const bool isKnown =
        std::ranges::any_of(listeners, [&](const Listener& old) { return old.IsSame(listener) && old.IsAlive(); });
    if (!isKnown) listeners.push_back(listener);
}

void KVREventManager::Remove(EventKind kind, EventName name, const Listener& listener) {
    if (!eventManager) return;
    const auto found = eventManager->Of(kind).find(name);
    if (found == eventManager->Of(kind).end()) return;
    for (Listener& old : found->second->listeners)
        if (old.IsSame(listener)) old.call = nullptr;  // a running raise still counts its places
    if (found->second->raises == 0)
        std::erase_if(found->second->listeners, [](const Listener& old) { return !old.call; });
}

void KVREventManager::Raise(EventKind kind, EventName name, int id, int value, const EventArgs* args) {
    if (engine::world::IsTearingDown()) return;
    static const EventArgs none;
    Tell(event_forms::WhyNotRaised(name, kind, args ? *args : none));
    const engine::Ref<KVREventManager> bus = &Instance();
    const auto found = bus->Of(kind).find(name);
    if (found == bus->Of(kind).end()) return;
    const auto event = found->second;  // outlives a bus that goes with its scene
    ++event->raises;
    Listener at;  // a copy: the list may grow under the call
    try {
        const auto count = event->listeners.size();
        for (std::size_t i = 0; i < count && bus; ++i) {
            if (!event->listeners[i].IsAlive()) continue;
            at = event->listeners[i];
            at.call(at, id, value, args);
        }
    } catch (...) {
        engine::LogThrown("event " + event_forms::NameOf(name) + " at " +
                          (at.owner ? engine::Describe(*at.owner) : engine::ReadableName(*at.type)));
    }
    --event->raises;
}

void KVREventManager::TriggerEvent(EventName name) { Raise(Plain, name, 0, 0, nullptr); }
void KVREventManager::TriggerEventWithID(EventName name, int id) { Raise(Id, name, id, 0, nullptr); }
void KVREventManager::TriggerIdValueEvent(EventName name, int id, int value) {
    Raise(IdValue, name, id, value, nullptr);
}
void KVREventManager::TriggerEventGeneric(EventName name, const EventArgs& args) { Raise(Generic, name, 0, 0, &args); }

}  // namespace tundrel
