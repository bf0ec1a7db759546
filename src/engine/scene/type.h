#pragma once

#include <array>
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

/// One field of a component that a layout can fill. A value is read from text; a Ref, or a list of them, is bound.
struct Field {
    std::string name;  // as declared, without "m_" and with a capital: m_countText is "CountText"
    bool (*write)(Component&, std::string_view text) = nullptr;  // false if the text does not fit
    bool (*bind)(Component&, Object& target) = nullptr;          // false if the target has no such component
    bool (*bindList)(Component&, const std::vector<Object*>& targets) = nullptr;  // a list to these, one by one
    bool (*isEmpty)(const Component&) = nullptr;                                  // for what can be bound
    int numbers = 0;  // how many an animation gives it; 0: none, only text
    void (*setNumbers)(Component&, const float* numbers) = nullptr;
    void (*getNumbers)(const Component&, float* numbers) = nullptr;  // none for what only a setter stands for
};

/// What the engine knows of a component's class. One line per class makes it known to layouts:
/// `static const engine::KnownType<CustomerQueue> known({.order = -10});`
/// Fields, those of base classes too, are known only if the class itself is described (BOOST_DESCRIBE_CLASS).
struct ComponentType {
    struct Options {
        int order = 0;  ///< lower ones are called first, in every kind of call; they are the last to go
    };
    std::string name;
    Options options;
    std::unique_ptr<Component> (*make)() = nullptr;
    /// Takes over the described fields; what pointed into the copied tree points into the copy.
    void (*copyFields)(const Component& from, Component& to) = nullptr;
    std::vector<Field> fields;
    struct Operation {
        Name name;
        void (*call)(Component&);
    };
    std::vector<Operation> operations;    ///< what animations and buttons may call
    int number = 0;                       // counted from 0, for tables by class
    mutable unsigned char idleCalls = 0;  // the frame calls that the class does not override

    const Field* FindField(std::string_view name) const;

    static const ComponentType* Find(std::string_view name);
    static ComponentType& Register(ComponentType type, std::type_index index);
};

/// Calls what the components of an object know by this name, or else those of the nearest object above it that has any.
bool CallOperation(Object& from, Name operation);

namespace detail {

/// While a tree is copied: what stands for `original` in the copy, or the original itself if it lies outside.
Referable* Twin(Referable* original);
std::string FieldName(std::string_view declared);
std::string ClassName(const std::type_info& type);  // without its namespace

/// Clang calls this function "... MethodName() [Method = &tundrel::Shop::Close]".
template <auto Method>
constexpr std::string_view MethodName() {
    const std::string_view text = __PRETTY_FUNCTION__;
    const std::size_t begin = text.rfind(':') + 1;
    return text.substr(begin, text.rfind(']') - begin);
}
struct Example {
    void Method();
};
static_assert(MethodName<&Example::Method>() == "Method", "this compiler writes it in another form: layouts find none");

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
constexpr bool IsList = false;
template <class T>
constexpr bool IsList<std::vector<T>> = std::is_class_v<T>;
template <class T, std::size_t Count>
constexpr bool IsList<std::array<T, Count>> = std::is_class_v<T>;

/// Leads what points into the copied tree into the copy, also from within described records and lists of them.
template <class T>
void Redirect(T& value) {
    using namespace boost::describe;
    if constexpr (requires { Remapped(value); })
        value = Remapped(value);
    else if constexpr (IsList<T>)
        for (auto& entry : value) Redirect(entry);
    else if constexpr (has_describe_members<T>::value)
        boost::mp11::mp_for_each<describe_members<T, mod_any_access | mod_inherited>>(
            [&](auto member) { Redirect(value.*member.pointer); });
}

template <class T>
void CopyField(const T& from, T& to) {
    if constexpr (std::is_copy_assignable_v<T>) {
        to = from;
        Redirect(to);
    }
}

template <class T>
bool Bind(Ref<T>& ref, Object& target) {
    if constexpr (std::is_same_v<T, Object>)
        ref = &target;
    else
        ref = target.Get<T>();
    return bool(ref);
}

template <class T>
bool Bind(std::vector<Ref<T>>& refs, Object& target) {
    refs.clear();
    for (int i = 0; i < target.ChildCount(); ++i)
        if (Ref<T> ref; Bind(ref, target.Child(i))) refs.push_back(ref);
    return !refs.empty();
}

template <class T>
bool BindList(std::vector<Ref<T>>& refs, const std::vector<Object*>& targets) {
    refs.assign(targets.size(), nullptr);
    for (std::size_t i = 0; i < targets.size(); ++i)
        if (!Bind(refs[i], *targets[i])) return false;
    return true;
}

template <class T>
bool IsEmpty(const Ref<T>& ref) {
    return !ref;
}
template <class T>
bool IsEmpty(const std::vector<Ref<T>>& refs) {
    return refs.empty();
}

/// Numbers, vectors and colours can be animated.
template <class Value>
constexpr int NumberCount() {
    if constexpr (std::is_arithmetic_v<Value>)
        return 1;
    else if constexpr (std::is_same_v<Value, Vec2>)
        return 2;
    else if constexpr (std::is_same_v<Value, Vec3>)
        return 3;
    else if constexpr (std::is_same_v<Value, Vec4> || std::is_same_v<Value, Color>)
        return 4;
    else
        return 0;
}

template <class Value>
Value FromNumbers(const float* numbers) {
    if constexpr (NumberCount<Value>() == 1)
        return Value(numbers[0]);
    else if constexpr (NumberCount<Value>() == 2)
        return {numbers[0], numbers[1]};
    else if constexpr (NumberCount<Value>() == 3)
        return {numbers[0], numbers[1], numbers[2]};
    else
        return {numbers[0], numbers[1], numbers[2], numbers[3]};
}

template <class Value>
void ToNumbers(const Value& value, float* numbers) {
    if constexpr (NumberCount<Value>() == 1)
        numbers[0] = float(value);
    else if constexpr (std::is_same_v<Value, Color>)
        numbers[0] = value.r, numbers[1] = value.g, numbers[2] = value.b, numbers[3] = value.a;
    else
        for (int i = 0; i < NumberCount<Value>(); ++i) numbers[i] = value[i];
}

template <class T, class Result, class Value>
Value ArgumentOf(Result (T::*)(Value));  // of a setter

template <class T, class Described>
Field MakeField() {
    using Value = std::remove_reference_t<decltype(std::declval<T&>().*Described::pointer)>;
    Field field{FieldName(Described::name)};
    if constexpr (requires(Value& value, Object& target) { Bind(value, target); }) {
        field.bind = [](Component& component, Object& target) {
            return Bind(static_cast<T&>(component).*Described::pointer, target);
        };
        field.isEmpty = [](const Component& component) {
            return IsEmpty(static_cast<const T&>(component).*Described::pointer);
        };
        if constexpr (requires(Value& value) { BindList(value, {}); })
            field.bindList = [](Component& component, const std::vector<Object*>& targets) {
                return BindList(static_cast<T&>(component).*Described::pointer, targets);
            };
    } else if constexpr (requires(Value& value) { FromText(std::string_view(), value); }) {
        field.write = [](Component& component, std::string_view text) {
            return FromText(text, static_cast<T&>(component).*Described::pointer);
        };
    }
    if constexpr (NumberCount<Value>() > 0) {
        field.numbers = NumberCount<Value>();
        field.setNumbers = [](Component& component, const float* numbers) {
            static_cast<T&>(component).*Described::pointer = FromNumbers<Value>(numbers);
        };
        field.getNumbers = [](const Component& component, float* numbers) {
            ToNumbers<Value>(static_cast<const T&>(component).*Described::pointer, numbers);
        };
    }
    return field;
}

}  // namespace detail

/// Makes a class of components known while the process starts.
template <class T>
class KnownType {
public:
    /// Layouts call it by the class's own name, or by another one.
    explicit KnownType(ComponentType::Options options = {}) : KnownType(detail::ClassName(typeid(T)), options) {}
    explicit KnownType(std::string name, ComponentType::Options options = {}) {
        ComponentType type{std::move(name), options, [] { return std::unique_ptr<Component>(new T); }};
        if constexpr (boost::describe::has_describe_members<T>::value) {
            using namespace boost::describe;
            using Members = describe_members<T, mod_any_access | mod_inherited>;
            type.copyFields = [](const Component& from, Component& to) {
                boost::mp11::mp_for_each<Members>([&]<class Member>(Member) {
                    detail::CopyField(static_cast<const T&>(from).*Member::pointer,
                                      static_cast<T&>(to).*Member::pointer);
                });
            };
            boost::mp11::mp_for_each<Members>([&]<class Member>(Member) {
                auto field = detail::MakeField<T, Member>();
                if (field.write || field.bind) type.fields.push_back(std::move(field));
            });
        }
        m_type = &ComponentType::Register(std::move(type), typeid(T));
    }

    /// One more attribute, which calls a setter: `KnownType<Rect>().With<&Rect::Fill>("margins")`.
    /// It takes the place of a field of that name.
    template <auto Setter>
    KnownType& With(std::string_view attribute) {
        using Value = std::remove_cvref_t<decltype(detail::ArgumentOf(Setter))>;
        Field field{detail::FieldName(attribute)};
        field.write = [](Component& component, std::string_view text) {
            Value value{};
            if (!FromText(text, value)) return false;
            (static_cast<T&>(component).*Setter)(std::move(value));
            return true;
        };
        if constexpr (detail::NumberCount<Value>() > 0) {
            field.numbers = detail::NumberCount<Value>();
            field.setNumbers = [](Component& component, const float* numbers) {
                (static_cast<T&>(component).*Setter)(detail::FromNumbers<Value>(numbers));
            };
        }
        std::erase_if(m_type->fields, [&](auto& other) { return other.name == field.name; });
        m_type->fields.push_back(std::move(field));
        return *this;
    }

    /// An operation that animations and buttons call by the method's name, or by another one.
    template <auto Method>
    KnownType& Call(std::string_view operation = detail::MethodName<Method>()) {
        m_type->operations.push_back({operation, [](Component& component) { (static_cast<T&>(component).*Method)(); }});
        return *this;
    }

private:
    ComponentType* m_type;
};

}  // namespace engine
