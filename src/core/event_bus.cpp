#include "core/event_bus.h"

#include <algorithm>
#include <utility>

#include "engine/base/log.h"
#include "engine/scene/lifecycle.h"
#include "engine/scene/type.h"
#include "engine/scene/world.h"

namespace tundrel {

namespace {

const engine::KnownType<KVREventManager> known("KVREventManager");

/// The compiler knows how an event is spelled: "... [Name = tundrel::EventName::UpdateUI]".
template <EventName Name>
std::string_view Spelling() {
    const std::string_view function = __PRETTY_FUNCTION__;
    const auto start = function.rfind(':') + 1;
    return function.substr(start, function.rfind(']') - start);
}

std::string ToText(EventName name) {
    constexpr int Count = int(EventName::TriggerDialogStep) + 1;
    static const auto names = []<int... Number>(std::integer_sequence<int, Number...>) {
        return std::array{Spelling<EventName(Number)>()...};
    }(std::make_integer_sequence<int, Count>());
    const auto number = std::size_t(name);
    return number < names.size() ? std::string(names[number]) : std::to_string(int(name));
}

}  // namespace

engine::Ref<KVREventManager> KVREventManager::eventManager;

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

void KVREventManager::Add(Kind kind, EventName name, const Listener& listener) {
    if (engine::world::IsTearingDown()) return;  // it would keep a bus in a scene that is gone
    auto& event = Instance().m_events[kind][name];
    if (!event) event = std::make_shared<Event>();
    auto& listeners = event->listeners;
    if (event->raises == 0) std::erase_if(listeners, [](const Listener& old) { return !old.IsAlive(); });
    const bool isKnown =
        std::ranges::any_of(listeners, [&](const Listener& old) { return old.IsSame(listener) && old.IsAlive(); });
    if (!isKnown) listeners.push_back(listener);
}

void KVREventManager::Remove(Kind kind, EventName name, const Listener& listener) {
    if (!eventManager) return;
    const auto found = eventManager->m_events[kind].find(name);
    if (found == eventManager->m_events[kind].end()) return;
    for (Listener& old : found->second->listeners)
        if (old.IsSame(listener)) old.call = nullptr;  // a running raise still counts its places
    if (found->second->raises == 0)
        std::erase_if(found->second->listeners, [](const Listener& old) { return !old.call; });
}

void KVREventManager::Raise(Kind kind, EventName name, int id, int value, const EventArgs* args) {
    if (engine::world::IsTearingDown()) return;
    const engine::Ref<KVREventManager> bus = &Instance();
    const auto found = bus->m_events[kind].find(name);
    if (found == bus->m_events[kind].end()) return;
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
        engine::LogThrown("event " + ToText(name) + " at " +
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
