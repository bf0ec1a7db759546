#include "engine/scene/lifecycle.h"
#include "engine/scene/type.h"

namespace engine {

namespace {

/// What stands for an original in the copy that is being made, by the original's slot.
struct TwinEntry {
    unsigned round = 0;
    Referable* twin = nullptr;
};
std::vector<TwinEntry> s_twins;
unsigned s_round = 0;

}  // namespace

void Lifecycle::SetTwin(const Referable& original, Referable& twin) {
    if (original.m_slot >= s_twins.size()) s_twins.resize(original.m_slot * 2 + 64);
    s_twins[original.m_slot] = {s_round, &twin};
}

Referable* Lifecycle::Twin(Referable& original) {
    if (original.m_slot >= s_twins.size()) return &original;
    const TwinEntry& entry = s_twins[original.m_slot];
    return entry.round == s_round ? entry.twin : &original;
}

Referable* detail::Twin(Referable* original) { return Lifecycle::Twin(*original); }

void Lifecycle::CopyParts(const Object& from, Object& to) {
    SetTwin(from, to);
    to.Tag = from.Tag;
    to.Layer = from.Layer;
    to.m_activeSelf = from.m_activeSelf;
    to.m_position = from.m_position;
    to.m_rotation = from.m_rotation;
    to.m_scale = from.m_scale;
    to.m_components.reserve(from.m_components.size());
    for (auto& component : from.m_components) {
        if (!component->IsAlive()) continue;
        auto twin = component->m_type->make();
        twin->m_enabled = component->m_enabled;
        SetTwin(*component, *twin);
        Adopt(to, std::move(twin), *component->m_type);
    }
    to.m_children.reserve(from.m_children.size());
    for (const Object* child : from.m_children) CopyParts(*child, New(child->m_name, &to));
}

void Lifecycle::CopyFields(const Object& from, Object& to) {
    std::size_t index = 0;
    for (auto& component : from.m_components) {
        if (!component->IsAlive()) continue;
        Component& twin = *to.m_components[index++];
        if (component->m_type->copyFields) component->m_type->copyFields(*component, twin);
    }
    for (std::size_t i = 0; i < from.m_children.size(); ++i) CopyFields(*from.m_children[i], *to.m_children[i]);
}

/// The copy grows below no one, so that nothing is called before all of it is there.
Object& Lifecycle::Copy(const Object& source) {
    auto* copy = new Object;
    copy->m_name = source.m_name;
    copy->m_id = NextId();
    ++s_round;
    CopyParts(source, *copy);
    CopyFields(source, *copy);
    return *copy;
}

}  // namespace engine
