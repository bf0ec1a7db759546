#pragma once

#include <array>
#include <concepts>
#include <cstring>
#include <memory>
#include <string>
#include <typeinfo>
#include <unordered_map>
#include <vector>

#include "core/event_name.h"
#include "engine/base/shared.h"
#include "engine/scene/component.h"

namespace tundrel {

/// One argument of an event: the raiser fills what the event needs.
struct EventArg {
    int ID = 0;
    float valueFloat = 0;
    std::string valueString;
    int valueInt = 0;
    bool valueBool = false;
    engine::Ref<engine::Object> valueGameObject;
};

/// An argument that also carries a value of its own type, e.g. EventArgSpec<engine::Shared<Alpaca>>.
template <class T>
struct EventArgSpec : EventArg {
    explicit EventArgSpec(T value, EventArg plain = {}) : EventArg(std::move(plain)), value(std::move(value)) {}
    T value;
};
// What listeners ask for, however it was given: a record, a component or an object, an action.
template <class T>
EventArgSpec(std::shared_ptr<T>, EventArg = {}) -> EventArgSpec<engine::Shared<T>>;
template <std::derived_from<engine::Referable> T>
EventArgSpec(T*, EventArg = {}) -> EventArgSpec<engine::Ref<T>>;
template <class Call>
    requires requires(Call call) { std::function(call); }
EventArgSpec(Call, EventArg = {}) -> EventArgSpec<decltype(std::function(std::declval<Call>()))>;

/// The arguments of one raise: `{EventArg{.valueInt = 3}, EventArgSpec(alpaca)}`. Asking for an argument that is not
/// there, or for a value of another type, throws: that ends the raise.
class EventArgs {
public:
    EventArgs() = default;
    template <std::derived_from<EventArg>... Args>
    EventArgs(Args... args) : m_args{Entry{std::make_shared<Args>(std::move(args)), &typeid(Args)}...} {}

    std::size_t size() const { return m_args.size(); }
    EventArg& operator[](std::size_t index) const { return *m_args.at(index).arg; }

    const std::type_info& Type(std::size_t index) const { return *m_args.at(index).type; }

    /// The typed value; the type must be exactly the one that was raised.
    template <class T>
    T& Value(std::size_t index) const {
        const Entry& entry = m_args.at(index);
        if (*entry.type != typeid(EventArgSpec<T>)) ThrowOtherType(index, *entry.type);
        return static_cast<EventArgSpec<T>&>(*entry.arg).value;
    }
    template <class T>
    bool Holds(std::size_t index) const {
        return index < size() && *m_args[index].type == typeid(EventArgSpec<T>);
    }

private:
    struct Entry {
        std::shared_ptr<EventArg> arg;
        const std::type_info* type;
    };
    [[noreturn]] static void ThrowOtherType(std::size_t index, const std::type_info& type);
    std::vector<Entry> m_args;
};

enum class EventKind { Plain, Id, IdValue, Generic };

/// Lets any part of the game announce something without knowing who reacts.
///
///     Bus::StartListening(EventName::UpdateUI, this, &CoinBar::Refresh);
///     Bus::TriggerEvent(EventName::UpdateUI);
///
/// Listeners are called at once, in the order in which they registered. There are four kinds of events that never mix:
/// plain, with an id, with id and value, with arguments. core/events.inc says what comes with which event: who listens
/// or raises otherwise is told in the log, and fails the test that does it. A registration ends with its component, and
/// all of them end with the scene: whoever outlives a scene registers again. Registering twice is registering once. The
/// first listener that throws ends that raise; the raiser never notices.
class KVREventManager : public engine::Component {
public:
    static KVREventManager& Instance();

    // The owner is a component, or lives as long as the game.
    template <class Owner, class Class>
    static void StartListening(EventName name, Owner* owner, void (Class::*method)()) {
        Add(Plain, name, Listener::Of<>(owner, method));
    }
    template <class Owner, class Class>
    static void StartIDListening(EventName name, Owner* owner, void (Class::*method)(int id)) {
        Add(Id, name, Listener::Of<int>(owner, method));
    }
    template <class Owner, class Class>
    static void StartIdValueListening(EventName name, Owner* owner, void (Class::*method)(int id, int value)) {
        Add(IdValue, name, Listener::Of<int, int>(owner, method));
    }
    template <class Owner, class Class>
    static void StartListeningGeneric(EventName name, Owner* owner, void (Class::*method)(const EventArgs& args)) {
        Add(Generic, name, Listener::Of<const EventArgs&>(owner, method));
    }

    template <class Owner, class Class>
    static void StopListening(EventName name, Owner* owner, void (Class::*method)()) {
        Remove(Plain, name, Listener::Of<>(owner, method));
    }
    template <class Owner, class Class>
    static void StopIDListening(EventName name, Owner* owner, void (Class::*method)(int id)) {
        Remove(Id, name, Listener::Of<int>(owner, method));
    }
    template <class Owner, class Class>
    static void StopIdValueListening(EventName name, Owner* owner, void (Class::*method)(int id, int value)) {
        Remove(IdValue, name, Listener::Of<int, int>(owner, method));
    }
    template <class Owner, class Class>
    static void StopListeningGeneric(EventName name, Owner* owner, void (Class::*method)(const EventArgs& args)) {
        Remove(Generic, name, Listener::Of<const EventArgs&>(owner, method));
    }

    static void TriggerEvent(EventName name);
    static void TriggerEventWithID(EventName name, int id);
    static void TriggerIdValueEvent(EventName name, int id, int value);
    static void TriggerEventGeneric(EventName name, const EventArgs& args = {});

private:
    using enum EventKind;

    /// An object and its method: equal ones are the same registration.
    struct Listener {
        using Call = void (*)(const Listener&, int id, int value, const EventArgs* args);

        void* target = nullptr;
        engine::Ref<engine::Component> owner;  // none if it lives as long as the game
        bool hasOwner = false;
        std::array<char, 2 * sizeof(void*)> method{};
        Call call = nullptr;
        const std::type_info* type = nullptr;

        template <class... Args, class Owner, class Class>
        static Listener Of(Owner* owner, void (Class::*method)(Args...));
        bool IsAlive() const;
        bool IsSame(const Listener& other) const { return target == other.target && method == other.method; }
    };
    struct Event {
        std::vector<Listener> listeners;
        int raises = 0;  // running ones: the list must not shrink under them
    };

    static void Add(EventKind kind, EventName name, const Listener& listener);
    static void Remove(EventKind kind, EventName name, const Listener& listener);
    static void Raise(EventKind kind, EventName name, int id, int value, const EventArgs* args);

    static inline engine::Ref<KVREventManager> eventManager;
    using Events = std::unordered_map<EventName, std::shared_ptr<Event>>;
    Events& Of(EventKind kind) { return m_events[std::size_t(kind)]; }
    std::array<Events, 4> m_events;
};
using Bus = KVREventManager;

template <class... Args, class Owner, class Class>
KVREventManager::Listener KVREventManager::Listener::Of(Owner* owner, void (Class::*method)(Args...)) {
    using Method = void (Class::*)(Args...);
    static_assert(std::derived_from<Owner, Class> && sizeof(Method) == sizeof(Listener::method));
    Listener listener;
    listener.target = static_cast<Class*>(owner);
    if constexpr (std::derived_from<Owner, engine::Component>) {
        listener.owner = owner;
        listener.hasOwner = true;
    }
    std::memcpy(listener.method.data(), &method, sizeof method);
    listener.type = &typeid(Class);
    listener.call = [](const Listener& self, int id, int value, const EventArgs* args) {
        Method method;
        std::memcpy(&method, self.method.data(), sizeof method);
        auto& target = *static_cast<Class*>(self.target);
        if constexpr (sizeof...(Args) == 0)
            (target.*method)();
        else if constexpr (sizeof...(Args) == 2)
            (target.*method)(id, value);
        else if constexpr (std::is_same_v<std::tuple<Args...>, std::tuple<int>>)
            (target.*method)(id);
        else
            (target.*method)(*args);
    };
    return listener;
}

}  // namespace tundrel
