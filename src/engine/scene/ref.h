#pragma once

#include <cstdint>
#include <type_traits>

#include "engine/base/none.h"

namespace engine {

/// Whatever a Ref can point at: scene objects and components.
class Referable {
public:
    Referable();
    Referable(const Referable&) = delete;
    Referable& operator=(const Referable&) = delete;
    virtual ~Referable();

    /// False from the moment of the destroy call on.
    bool IsAlive() const;

private:
    template <class>
    friend class Ref;
    friend struct Lifecycle;
    void Die();
    void Revive();  // for the last calls, which may use all that belongs to the object

    std::uint32_t m_slot;
    std::uint32_t m_generation;
};

namespace detail {
/// For each slot the generation that lives in it; 0 is none. Slots are used again, generations are not.
extern std::uint32_t* liveGenerations;
}  // namespace detail

inline bool Referable::IsAlive() const { return detail::liveGenerations[m_slot] == m_generation; }

/// A handle that reads as none from the moment its target is destroyed. Using none throws.
/// T may also be an interface that some components have.
template <class T>
class Ref {
public:
    Ref() = default;
    Ref(std::nullptr_t) {}
    Ref(T* target) {
        if (!target) return;
        const Referable* referable;
        if constexpr (std::is_base_of_v<Referable, T>)
            referable = target;
        else
            referable = dynamic_cast<const Referable*>(target);
        if (!referable || !referable->IsAlive()) return;
        m_target = target;
        m_slot = referable->m_slot;
        m_generation = referable->m_generation;
    }
    template <class U>
        requires std::is_convertible_v<U*, T*> && (!std::is_same_v<U, T>)
    Ref(const Ref<U>& other) : m_target(other.m_target), m_slot(other.m_slot), m_generation(other.m_generation) {}

    T* Get() const { return m_target && detail::liveGenerations[m_slot] == m_generation ? m_target : nullptr; }
    explicit operator bool() const { return Get() != nullptr; }
    T* operator->() const { return &**this; }
    T& operator*() const {
        if (T* target = Get()) return *target;
        detail::ThrowNone(typeid(T));
    }

    friend bool operator==(const Ref& a, const Ref& b) { return a.Get() == b.Get(); }
    friend bool operator==(const Ref& a, const T* b) { return a.Get() == b; }
    friend bool operator==(const Ref& a, std::nullptr_t) { return a.Get() == nullptr; }

private:
    template <class>
    friend class Ref;
    T* m_target = nullptr;
    std::uint32_t m_slot = 0;
    std::uint32_t m_generation = 0;
};

}  // namespace engine
