#pragma once

#include <functional>
#include <memory>
#include <vector>

#include "engine/base/log.h"
#include "engine/scene/component.h"

namespace engine {

/// Names one handler, so that it can be taken off again.
using CallId = int;

/// Ordered handlers of one happening. Handlers may add, remove and destroy anything, also themselves:
/// who is added is called the next time, who is removed or whose owner is gone is not called any more.
template <class... Args>
class Calls {
public:
    using Call = std::function<void(Args...)>;

    CallId Add(Call call) { return Insert(std::move(call), nullptr, false); }
    /// Ends with its owner.
    CallId Add(const Component& owner, Call call) { return Insert(std::move(call), &owner, false); }
    /// Belongs to the element itself: RemoveAll leaves it.
    CallId Wire(Call call) { return Insert(std::move(call), nullptr, true); }
    void Remove(CallId id);
    void RemoveAll();
    bool IsEmpty() const { return m_entries.empty(); }

    /// Calls them in order; what one throws is logged and the next one is called.
    void Raise(Args... args) const;

private:
    struct Entry {
        CallId id;
        Call call;
        Ref<const Component> owner;
        bool hasOwner;
        bool wired;
        bool removed = false;
    };
    CallId Insert(Call call, const Component* owner, bool wired);

    std::vector<std::shared_ptr<Entry>> m_entries;
    CallId m_last = 0;
};

template <class... Args>
CallId Calls<Args...>::Insert(Call call, const Component* owner, bool wired) {
    m_entries.push_back(std::make_shared<Entry>(Entry{++m_last, std::move(call), owner, owner != nullptr, wired}));
    return m_last;
}

template <class... Args>
void Calls<Args...>::Remove(CallId id) {
    std::erase_if(m_entries, [id](const auto& entry) { return entry->id == id && (entry->removed = true); });
}

template <class... Args>
void Calls<Args...>::RemoveAll() {
    std::erase_if(m_entries, [](const auto& entry) { return !entry->wired && (entry->removed = true); });
}

template <class... Args>
void Calls<Args...>::Raise(Args... args) const {
    const auto entries = m_entries;  // the element itself may be gone after any of them
    for (const auto& entry : entries) {
        if (entry->removed || (entry->hasOwner && !entry->owner)) continue;
        Guarded("a handler", [&] { entry->call(args...); });
    }
}

}  // namespace engine
