#pragma once

#include <cstdint>
#include <stdexcept>
#include <string>
#include <type_traits>

namespace engine {

/// Thrown where a Ref is used that refers to nothing.
struct NoneError : std::logic_error {
    using std::logic_error::logic_error;
};

/// Whatever a Ref can point at: scene objects and components.
class Referable {
public:
    Referable();
    Referable(const Referable&) = delete;
    Referable& operator=(const Referable&) = delete;
    virtual ~Referable();

    /// False from the moment of the destroy call on.
    bool IsAlive() const { return m_alive; }

protected:
    void Die();

private:
    template <class>
    friend class Ref;
    friend struct RefTable;
    std::uint32_t m_slot;
    std::uint32_t m_generation;
    bool m_alive = true;
};

/// Is the thing that got this slot and generation still alive?
bool IsAlive(std::uint32_t slot, std::uint32_t generation);
[[noreturn]] void ThrowNone(const char* type);

/// A handle that reads as none from the moment its target is destroyed. Using none throws.
template <class T>
class Ref {
public:
    Ref() = default;
    Ref(std::nullptr_t) {}
    Ref(T* target) {
        if (!target || !static_cast<const Referable*>(target)->IsAlive()) return;
        m_target = target;
        m_slot = static_cast<const Referable*>(target)->m_slot;
        m_generation = static_cast<const Referable*>(target)->m_generation;
    }
    template <class U>
        requires std::is_convertible_v<U*, T*> && (!std::is_same_v<U, T>)
    Ref(const Ref<U>& other) : m_target(other.m_target), m_slot(other.m_slot), m_generation(other.m_generation) {}

    T* Get() const { return m_target && engine::IsAlive(m_slot, m_generation) ? m_target : nullptr; }
    explicit operator bool() const { return Get() != nullptr; }
    T* operator->() const { return &**this; }
    T& operator*() const {
        if (T* target = Get()) return *target;
        ThrowNone(typeid(T).name());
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
