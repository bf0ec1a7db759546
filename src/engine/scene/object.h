#pragma once

#include <cstddef>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/math.h"
#include "engine/scene/component.h"

namespace engine {

/// What the engine knows of a class of components; see type.h.
const ComponentType& TypeOf(const std::type_info& type, std::unique_ptr<Component> (*make)());

namespace detail {

int ClassNumber(const Component& component);

/// The component as a T, if it is one. Each class is asked once, and from then on it is known where its T lies:
/// look-ups are far too common for a dynamic_cast each time.
template <class T>
T* As(Component& component) {
    constexpr std::ptrdiff_t Unknown = -1, None = -2;
    static std::vector<std::ptrdiff_t> places;
    auto number = std::size_t(ClassNumber(component));
    if (number >= places.size()) places.resize(number + 1, Unknown);
    auto* start = reinterpret_cast<char*>(&component);
    if (places[number] == Unknown) {
        T* found = dynamic_cast<T*>(&component);
        places[number] = found ? reinterpret_cast<char*>(found) - start : None;
    }
    return places[number] == None ? nullptr : reinterpret_cast<T*>(start + places[number]);
}

}  // namespace detail

/// A thing in a scene: a name, a place, ordered children and components. Active when it and all its ancestors are.
class Object final : public Referable {
public:
    /// Makes an empty object, active; without a parent it stands in the current scene.
    static Object& Make(const std::string& name, Object* parent = nullptr);

    const std::string& Name() const { return m_name; }
    void SetName(std::string name) { m_name = std::move(name); }
    int InstanceId() const { return m_id; }  ///< never used again while the game runs
    std::string Tag;

    // Family. The order of children is the order of display.
    Object* Parent() const { return m_parent; }
    void SetParent(Object* parent, bool keepWorldPose = true);
    int ChildCount() const { return int(m_children.size()); }
    Object& Child(int index) const { return *m_children.at(std::size_t(index)); }  ///< throws when out of range
    std::vector<Object*> Children() const { return m_children; }  ///< a copy: safe while children come and go
    int Index() const;
    void SetIndex(int index);                       ///< 0 is the first; what is too high is the last
    Ref<Object> Find(std::string_view name) const;  ///< "Name" anywhere below, hidden ones included, or "Child/Name"
    bool IsInside(const Object& ancestor) const;    ///< also true for itself

    // Two switches: the own one, and what comes of it with all ancestors.
    bool IsActiveSelf() const { return m_activeSelf; }
    bool IsActive() const { return m_active; }
    void SetActive(bool on);

    // Components
    template <class T>
    T& Add() {
        static const ComponentType& type = TypeOf(typeid(T), [] { return std::unique_ptr<Component>(new T); });
        return static_cast<T&>(Adopt(std::unique_ptr<Component>(new T), type));
    }
    template <class T>
    Ref<T> Get() const {
        for (auto& component : m_components)
            if (component->IsAlive())
                if (T* found = detail::As<T>(*component)) return found;
        return nullptr;
    }
    template <class T>
    std::vector<Ref<T>> GetAll() const;  ///< only its own, in the order in which they were written or added
    template <class T>
    Ref<T> GetInChildren(bool withHidden = false) const;  ///< itself first, then depth first
    template <class T>
    std::vector<Ref<T>> GetAllInChildren(bool withHidden = false) const {
        std::vector<Ref<T>> found;
        Gather(found, withHidden);
        return found;
    }
    template <class T>
    Ref<T> GetInParents() const;

    // Place. World values are worked out when asked for.
    Vec3 Position() const { return m_position; }
    Quat Rotation() const { return m_rotation; }
    Vec3 Scale() const { return m_scale; }
    void SetPosition(Vec3 position);
    void SetRotation(Quat rotation);
    void SetRotationZ(float degrees);
    void SetScale(Vec3 scale);
    Vec3 WorldPosition() const;
    void SetWorldPosition(Vec3 position);
    Quat WorldRotation() const;
    void SetWorldRotation(Quat rotation);
    Vec3 Up() const { return WorldRotation() * Vec3(0, 1, 0); }
    const Mat4& WorldMatrix() const;
    unsigned PoseVersion() const;  ///< changes whenever the world pose may have changed

    int Layer = 0;  ///< cameras choose what they draw by layer

    /// A copy that keeps its local pose, or stands at the given place of the world. A copy of an inactive object is
    /// inactive. Components take over the fields that their class describes, and what pointed into the original points
    /// into the copy; all else begins anew.
    Object& Copy(Object* parent = nullptr) const;
    Object& Copy(Object* parent, Vec3 worldPosition, Quat worldRotation = Quat(1, 0, 0, 0)) const;
    /// From this call on nobody finds the object any more; callbacks run at the end of the frame.
    void Destroy(float delay = 0);
    void DestroyNow();
    /// Goes on when its scene is left.
    void SurviveSceneChange();

private:
    friend struct Lifecycle;
    Object() = default;
    ~Object() override;
    template <class T>
    void GatherOwn(std::vector<Ref<T>>& found) const;
    template <class T>
    void Gather(std::vector<Ref<T>>& found, bool withHidden) const;
    Component& Adopt(std::unique_ptr<Component> component, const ComponentType& type);
    void MarkMoved();
    void TakePose(const Mat4& local);

    std::string m_name;
    int m_id = 0;
    Object* m_parent = nullptr;
    std::vector<Object*> m_children;
    std::vector<std::unique_ptr<Component>> m_components;
    bool m_activeSelf = true;
    bool m_active = false;
    bool m_survives = false;
    bool m_isGoing = false;
    mutable bool m_hasMoved = true;  // the world matrix is to be worked out anew; then so are all below
    mutable unsigned m_poseVersion = 0;
    Vec3 m_position{0};
    Quat m_rotation{1, 0, 0, 0};
    Vec3 m_scale{1};
    mutable Mat4 m_world{1};
};

template <class T>
std::vector<Ref<T>> Object::GetAll() const {
    std::vector<Ref<T>> found;
    GatherOwn(found);
    return found;
}

template <class T>
void Object::GatherOwn(std::vector<Ref<T>>& found) const {
    for (auto& component : m_components)
        if (component->IsAlive())
            if (T* match = detail::As<T>(*component)) found.emplace_back(match);
}

template <class T>
void Object::Gather(std::vector<Ref<T>>& found, bool withHidden) const {
    if (!withHidden && !IsActive()) return;
    GatherOwn(found);
    for (Object* child : m_children) child->Gather(found, withHidden);
}

template <class T>
Ref<T> Object::GetInChildren(bool withHidden) const {
    if (!withHidden && !IsActive()) return nullptr;
    if (auto own = Get<T>()) return own;
    for (Object* child : m_children)
        if (auto found = child->GetInChildren<T>(withHidden)) return found;
    return nullptr;
}

template <class T>
Ref<T> Object::GetInParents() const {
    for (const Object* at = this; at; at = at->Parent())
        if (auto found = at->Get<T>()) return found;
    return nullptr;
}

}  // namespace engine
