#pragma once

#include <boost/describe.hpp>
#include <boost/mp11/algorithm.hpp>
#include <memory>
#include <string>
#include <string_view>
#include <typeindex>
#include <vector>

#include "engine/scene/object.h"
#include "engine/scene/values.h"

namespace engine {

/// One field of a component that a layout can fill. A Ref is bound to an object or a component, all else is text.
struct Field {
    std::string name;   // as declared, without "m_" and with a capital: m_countText is "CountText"
    bool (*write)(Component&, std::string_view text) = nullptr;   // none for a Ref
    bool (*bind)(Component&, Object& target) = nullptr;           // none for a value; false if the target has no such part
};

/// What the engine knows of a component's class. One line per class makes it known to layouts:
/// `static const engine::KnownType<CustomerQueue> known("CustomerQueue", {.order = -10});`
struct ComponentType {
    struct Options {
        int order = 0;    ///< lower ones are called first, in every kind of call; they are the last to go
    };
    std::string name;
    Options options;
    std::unique_ptr<Component> (*make)() = nullptr;
    /// Takes over the described fields; what pointed into the copied tree points into the copy.
    void (*copyFields)(const Component& from, Component& to) = nullptr;
    std::vector<Field> fields;
    mutable unsigned char idleCalls = 0;   // the frame calls that the class does not override

    const Field* FindField(std::string_view name) const;

    static const ComponentType* Find(std::string_view name);
    static void Register(ComponentType type, std::type_index index);
};

namespace detail {

/// While a tree is copied: what stands for `original` in the copy, or the original itself if it lies outside.
Referable* Twin(Referable* original);
std::string FieldName(std::string_view declared);

template <class T>
struct RefTarget {};
template <class T>
struct RefTarget<Ref<T>> {
    using Type = T;
};
template <class T>
concept IsRef = requires { typename RefTarget<T>::Type; };

template <class T>
Ref<T> Remapped(const Ref<T>& ref) {
    T* target = ref.Get();
    if (!target) return nullptr;
    if constexpr (std::is_base_of_v<Referable, T>)
        return static_cast<T*>(Twin(target));
    else
        return dynamic_cast<T*>(Twin(dynamic_cast<Referable*>(target)));
}

template <class T>
void CopyField(const T& from, T& to) {
    if constexpr (IsRef<T>)
        to = Remapped(from);
    else if constexpr (std::is_copy_assignable_v<T>)
        to = from;
}

template <class T>
void CopyField(const std::vector<Ref<T>>& from, std::vector<Ref<T>>& to) {
    to.clear();
    for (auto& ref : from) to.push_back(Remapped(ref));
}

template <class T, class Described>
Field MakeField() {
    using Value = std::remove_reference_t<decltype(std::declval<T&>().*Described::pointer)>;
    Field field{FieldName(Described::name)};
    if constexpr (std::is_same_v<Value, Ref<Object>>) {
        field.bind = [](Component& component, Object& target) {
            static_cast<T&>(component).*Described::pointer = &target;
            return true;
        };
    } else if constexpr (IsRef<Value>) {
        field.bind = [](Component& component, Object& target) {
            auto part = target.Get<typename RefTarget<Value>::Type>();
            static_cast<T&>(component).*Described::pointer = part;
            return bool(part);
        };
    } else if constexpr (requires(Value& value) { FromText(std::string_view(), value); }) {
        field.write = [](Component& component, std::string_view text) {
            return FromText(text, static_cast<T&>(component).*Described::pointer);
        };
    }
    return field;
}

}  // namespace detail

/// Makes a class of components known while the process starts.
template <class T>
class KnownType {
public:
    explicit KnownType(std::string name, ComponentType::Options options = {}) {
        ComponentType type{std::move(name), options, [] { return std::unique_ptr<Component>(new T); }};
        if constexpr (boost::describe::has_describe_members<T>::value) {
            using namespace boost::describe;
            using Members = describe_members<T, mod_any_access | mod_inherited>;
            type.copyFields = [](const Component& from, Component& to) {
                boost::mp11::mp_for_each<Members>([&]<class Member>(Member) {
                    detail::CopyField(static_cast<const T&>(from).*Member::pointer, static_cast<T&>(to).*Member::pointer);
                });
            };
            boost::mp11::mp_for_each<Members>([&]<class Member>(Member) {
                auto field = detail::MakeField<T, Member>();
                if (field.write || field.bind) type.fields.push_back(std::move(field));
            });
        }
        ComponentType::Register(std::move(type), typeid(T));
    }
};

}  // namespace engine
