/*
 * Keeps the family tree of scene objects and works out where each stands. The setters store local
 * values and mark the object and all below it as moved; the world matrix is built from the
 * parent's only when somebody asks, and then kept. A new parent, a switch or a copy is passed on
 * to Lifecycle, and Refresh comes last there, when the object already has its family and pose.
 */
#include "engine/scene/object.h"

#include <algorithm>
#include <stdexcept>

#include "engine/scene/lifecycle.h"
#include "engine/scene/scheduler.h"

namespace engine {

namespace {

/// Saves and templates leave a rotation empty for "not turned".
Quat Turned(Quat rotation) { return rotation == Quat(0, 0, 0, 0) ? Quat(1, 0, 0, 0) : rotation; }

/// What is scaled to nothing, as panels are before they pop up, has no inside that a place in the world could lead to.
bool HasInside(const Object* parent) { return !parent || glm::determinant(glm::mat3(parent->WorldMatrix())) != 0; }

}  // namespace

Object& Object::Make(const std::string& name, Object* parent) {
    Object& object = Lifecycle::New(name, parent);
    Lifecycle::Refresh(object);
    return object;
}

Object::~Object() {
    m_components.clear();
    for (Object* child : m_children) delete child;
}

void Object::SetParent(Object* parent, bool keepWorldPose) {
    if (parent == m_parent || !IsAlive()) return;
    // IsInside() is also true for the object itself, so this stops both kinds of ring. In a ring,
    // walks up the parents such as WorldMatrix() would never end.
    if (parent && parent->IsInside(*this)) throw std::logic_error("'" + m_name + "' can't be put inside itself");
    Lifecycle::CheckAlive(parent);

    // Both must be read before Detach, as they are worked out through the old parent.
    const Mat4 world = WorldMatrix();
    const Quat rotation = WorldRotation();
    Lifecycle::Detach(*this);
    Lifecycle::Attach(*this, parent);
    MarkMoved();
    // Under a parent scaled to nothing there is no inverse matrix, so the local values stay as
    // they are.
    if (keepWorldPose && HasInside(parent)) {
        // This rotation counts only if TakePose() finds the matrix flat and returns early;
        // otherwise it is replaced there.
        m_rotation = parent ? glm::inverse(parent->WorldRotation()) * rotation : rotation;
        TakePose(parent ? glm::inverse(parent->WorldMatrix()) * world : world);
    }
    Lifecycle::Refresh(*this);
}

// Splits a local matrix into position, scale and rotation. It writes the fields directly, so the
// caller must have called MarkMoved().
void Object::TakePose(const Mat4& local) {
    m_position = Vec3(local[3]);
    glm::mat3 axes(local);
    const float volume = glm::determinant(axes);
    // A length has no sign, so each axis keeps the sign it had before.
    for (int axis = 0; axis < 3; ++axis) m_scale[axis] = std::copysign(glm::length(axes[axis]), m_scale[axis]);
    if (volume == 0) return;  // flat: its axes no longer tell how it is turned
    // A mirror above it that it came from or went to becomes its own.
    if (volume < 0 != m_scale.x * m_scale.y * m_scale.z < 0) m_scale.x = -m_scale.x;
    // Dividing by the signed scale leaves a pure rotation, which quat_cast needs. Example: scale
    // (1, 1, 1) leaves a parent mirrored in x. The x axis is (-1, 0, 0) and the volume -1, so
    // scale x becomes -1, the axis (1, 0, 0), and no turn is left over.
    for (int axis = 0; axis < 3; ++axis) axes[axis] /= m_scale[axis];
    m_rotation = glm::quat_cast(axes);
}

int Object::Index() const {
    auto& family = m_parent ? m_parent->m_children : Lifecycle::Roots();
    return int(std::ranges::find(family, this) - family.begin());
}

void Object::SetIndex(int index) {
    if (!IsAlive()) return;
    auto& family = m_parent ? m_parent->m_children : Lifecycle::Roots();
    std::erase(family, this);
    // The limit is taken after the erase: of three siblings two remain, so index 9 becomes 2, the
    // last place.
    family.insert(family.begin() + std::clamp(index, 0, int(family.size())), this);
}

Ref<Object> Object::Find(std::string_view name) const {
    if (auto slash = name.find('/'); slash != name.npos) {
        // The first part may lie at any depth. The rest is sought only below that one match, even
        // if another object has the same name.
        auto first = Find(name.substr(0, slash));
        return first ? first->Find(name.substr(slash + 1)) : nullptr;
    }
    // Direct children go first, so a near match wins over a deeper one in an earlier child.
    for (Object* child : m_children)
        if (child->m_name == name) return child;
    for (Object* child : m_children)
        if (auto found = child->Find(name)) return found;
    return nullptr;
}

bool Object::IsInside(const Object& ancestor) const {
    for (const Object* at = this; at; at = at->m_parent)
        if (at == &ancestor) return true;
    return false;
}

void Object::SetActive(bool on) {
    if (m_activeSelf == on) return;
    m_activeSelf = on;
    Lifecycle::Refresh(*this);
}

Component& Object::Adopt(std::unique_ptr<Component> component, const ComponentType& type) {
    Lifecycle::CheckAlive(this);
    Component& added = Lifecycle::Adopt(*this, std::move(component), type);
    Lifecycle::Wake(added);
    return added;
}

Object& Object::Copy(Object* parent) const {
    Lifecycle::CheckAlive(this);
    Lifecycle::CheckAlive(parent);
    Object& copy = Lifecycle::Copy(*this);
    Lifecycle::Attach(copy, parent);
    Lifecycle::Refresh(copy);
    return copy;
}

Object& Object::Copy(Object* parent, Vec3 worldPosition, Quat worldRotation) const {
    Lifecycle::CheckAlive(this);
    Lifecycle::CheckAlive(parent);
    Object& copy = Lifecycle::Copy(*this);
    Lifecycle::Attach(copy, parent);
    // The world setters convert through the parent, so they must follow Attach; coming before
    // Refresh, they let it meet the copy at its final place.
    copy.SetWorldPosition(worldPosition);
    copy.SetWorldRotation(worldRotation);
    Lifecycle::Refresh(copy);
    return copy;
}

void Object::Destroy(float delay) {
    if (delay > 0)
        Scheduler::DestroyLater(*this, delay);
    else
        Lifecycle::Destroy(*this);
}

void Object::DestroyNow() { Lifecycle::DestroyNow(*this); }

void Object::SurviveSceneChange() {
    SetParent(nullptr);
    m_survives = true;
}

// The place. Whatever has moved has also moved all below it, so marking stops at the first one that is marked.

void Object::MarkMoved() {
    // Stopping here is right only because WorldMatrix() clears the marks from the top down: below
    // a marked object nothing is unmarked.
    if (m_hasMoved) return;
    m_hasMoved = true;
    for (Object* child : m_children) child->MarkMoved();
}

void Object::SetPosition(Vec3 position) {
    m_position = position;
    MarkMoved();
}

void Object::SetRotation(Quat rotation) {
    m_rotation = Turned(rotation);
    MarkMoved();
}

void Object::SetRotationZ(float degrees) { SetRotation(glm::angleAxis(glm::radians(degrees), Vec3(0, 0, 1))); }

void Object::SetScale(Vec3 scale) {
    m_scale = scale;
    MarkMoved();
}

// Scales the columns of the rotation, adds the position and puts the parent's matrix on the left.
// The recursion ends at the first ancestor that has not moved.
const Mat4& Object::WorldMatrix() const {
    if (!m_hasMoved) return m_world;
    glm::mat3 turned = glm::mat3_cast(m_rotation);
    Mat4 local(Vec4(turned[0] * m_scale.x, 0), Vec4(turned[1] * m_scale.y, 0), Vec4(turned[2] * m_scale.z, 0),
               Vec4(m_position, 1));
    m_world = m_parent ? m_parent->WorldMatrix() * local : local;
    m_hasMoved = false;
    ++m_poseVersion;
    return m_world;
}

unsigned Object::PoseVersion() const {
    // Works out a pending move first, so that it is counted. Two moves between two calls raise the
    // version by one.
    WorldMatrix();
    return m_poseVersion;
}

Vec3 Object::WorldPosition() const { return Vec3(WorldMatrix()[3]); }

void Object::SetWorldPosition(Vec3 position) {
    if (!HasInside(m_parent)) return;
    SetPosition(m_parent ? Vec3(glm::inverse(m_parent->WorldMatrix()) * Vec4(position, 1)) : position);
}

// Multiplies rotations only, so scales and mirrors above don't enter into it.
Quat Object::WorldRotation() const { return m_parent ? m_parent->WorldRotation() * m_rotation : m_rotation; }

void Object::SetWorldRotation(Quat rotation) {
    // An empty rotation must be replaced before the product. Zero times the inverse is still zero,
    // and SetRotation() would take it as not turned against the parent instead of against the
    // world.
    SetRotation(m_parent ? glm::inverse(m_parent->WorldRotation()) * Turned(rotation) : rotation);
}

}  // namespace engine
