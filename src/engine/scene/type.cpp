#include "engine/scene/type.h"

#include <cctype>
#include <map>
#include <unordered_map>

#include "engine/base/log.h"
#include "engine/scene/lifecycle.h"

namespace engine {

namespace {

struct Types {
    std::unordered_map<std::type_index, ComponentType> byClass;  // entries keep their place in memory
    std::map<std::string, const ComponentType*, std::less<>> byName;

    ComponentType& Of(std::type_index index) {
        int next = int(byClass.size());
        auto [entry, isNew] = byClass.try_emplace(index);
        if (isNew) entry->second.number = next;
        return entry->second;
    }
};

/// Classes register from statics of many files, in any order.
Types& The() {
    static Types& types = *new Types;
    return types;
}

}  // namespace

ComponentType& ComponentType::Register(ComponentType type, std::type_index index) {
    ComponentType& known = The().Of(index);
    type.number = known.number;
    known = std::move(type);
    if (!The().byName.emplace(known.name, &known).second)
        log::Error("two classes are known to layouts as " + known.name);
    return known;
}

const ComponentType* ComponentType::Find(std::string_view name) {
    auto found = The().byName.find(name);
    return found == The().byName.end() ? nullptr : found->second;
}

const Field* ComponentType::FindField(std::string_view name) const {
    for (auto& field : fields)
        if (field.name == name) return &field;
    return nullptr;
}

/// A class that nobody registered can be added and copied; the copy begins with the class's own defaults.
const ComponentType& TypeOf(const std::type_info& type, std::unique_ptr<Component> (*make)()) {
    ComponentType& known = The().Of(type);
    if (!known.make) {
        known.name = ReadableName(type);
        known.make = make;
    }
    return known;
}

int detail::ClassNumber(const Component& component) { return component.m_type->number; }

std::string detail::FieldName(std::string_view declared) {
    std::string name(declared.starts_with("m_") ? declared.substr(2) : declared);
    if (!name.empty()) name[0] = char(std::toupper(static_cast<unsigned char>(name[0])));
    return name;
}

std::string detail::ClassName(const std::type_info& type) {
    const std::string full = ReadableName(type);
    return full.substr(full.rfind(':') + 1);
}

bool CallOperation(Object& from, Name operation) {
    bool isFound = false;
    for (Object* at = &from; at && !isFound; at = at->Parent()) {
        auto& components = Lifecycle::ComponentsOf(*at);
        for (std::size_t i = 0; i < components.size(); ++i) {
            Component& component = *components[i];
            for (auto& known : Lifecycle::TypeOf(component).operations) {
                if (known.name != operation || !component.IsAlive()) continue;
                isFound = true;
                Guarded("an operation called by its name", [&] { known.call(component); });
            }
        }
    }
    return isFound;
}

}  // namespace engine
