#pragma once

#include <boost/describe.hpp>
#include <boost/mp11.hpp>
#include <functional>
#include <memory>
#include <string>
#include <typeindex>
#include <vector>

#include "engine/scene/component.h"

namespace engine {

/// One field of a component that a layout can fill. Read and write go through text; a Ref is bound by name.
struct Field {
    std::string name;      // as declared, without "m_" and with a capital: m_countText is "CountText"
    std::function<void(Component&, const std::string&)> write;                        // empty for a Ref
    std::function<void(Component&, Object& root)> bind;                               // empty for a value
    std::function<void(const Component& from, Component& to, const std::function<Referable*(const Referable*)>& twin)> copy;
};

/// What the engine knows of a component's class. One line per class makes it known to layouts:
/// `static const engine::KnownType<CustomerQueue> known("CustomerQueue", {.order = -10});`
struct ComponentType {
    struct Options {
        int order = 0;    ///< lower ones are called first, in every kind of call
    };
    std::string name;
    Options options;
    std::function<std::unique_ptr<Component>()> make;
    std::vector<Field> fields;

    static const ComponentType* Find(const std::string& name);
    static const ComponentType& Of(const std::type_info& type);   ///< a plain one for classes nobody registered
    static void Register(ComponentType type, std::type_index index);
};

}  // namespace engine
